/*
 * Gives scripts web requests with signed fields. Each request method passes BackEnd one delegate
 * that builds the request and one that hands its result to Answer, which calls the callback on
 * success and otherwise only logs.
 */
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

// Web requests of the scripts, like those of PHPTool.
public sealed partial class NativeInterfaceHelp
{
    /// <summary>The answer to what the web back end shows to players of this edition; null until it is there.</summary>
    [ForScripts]
    public static string? GetCommunityData() => InfoCollectionManager.Instance.communityData;

    [ForScripts]
    public static string GetSignature(Dictionary<string, string> argDic) =>
        Md5.GetResInfoMd5(PHPTool.GetSortParamsString(argDic));

    [ForScripts]
    public static void RequestURL(string address, string[] param, BaseDelegate<string>? callback)
    {
        // Shared by both delegates: the first fills it once the form exists, the second puts it in
        // the error message.
        var asked = "";
        BackEnd.Ask(
            () =>
            {
                // An odd count is logged but still sent: ["a", "1", "b"] posts b with an empty
                // value, supplied by MakeForm.
                if (param.Length % 2 != 0) CustomDebug.LogError($"RequestURL:参数{param[^1]}错误");
                var form = PHPTool.MakeForm(param);
                asked = $"RequestURL:{address}/?{form}";
                CustomDebug.Log(asked);
                return form.Post(address);
            },
            request => Answer(request, asked, callback));
    }

    [ForScripts]
    public static void RequestGetURL(string address, BaseDelegate<string>? callback) =>
        BackEnd.Run(() => App.Current.Web.Get(address), request => Answer(request, $"RequestURL:{address}", callback));

    static void Answer(WebRequest request, string asked, BaseDelegate<string>? callback)
    {
        if (request.Error == "") callback?.Invoke(request.Text);
        else CustomDebug.LogError($"{asked} 请求错误: {request.Error}");
    }
}
