/*
 * Sends HTTP requests for the scripts and passes the text of a response to their callback.
 * RequestURL builds a form from alternating names and values and posts it through
 * BackEnd.RunSigned; RequestGetURL sends a plain GET. Both end in HandleResponse, which decides
 * between callback and log.
 */
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

// Web requests made by the scripts; see also PHPTool.
public sealed partial class NativeInterfaceHelp
{
    /// <summary>The community page's data for this edition; null until the back end has responded.</summary>
    [ForScripts]
    public static string? GetCommunityData() => InfoCollectionManager.Instance.communityData;

    [ForScripts]
    public static string GetSignature(Dictionary<string, string> argDic) =>
        Md5.GetResInfoMd5(PHPTool.GetSortParamsString(argDic));

    [ForScripts]
    public static void RequestURL(string address, string[] param, BaseDelegate<string>? callback)
    {
        // The response lambda captures this variable, not its value, so it logs the text that the
        // request lambda assigned.
        var description = "";
        BackEnd.RunSigned(
            () =>
            {
                if (param.Length % 2 != 0) CustomDebug.LogError($"RequestURL:参数{param[^1]}错误");
                var form = PHPTool.MakeForm(param);
                description = $"RequestURL:{BackEnd.Redact(address)}/?{form}";
                CustomDebug.Log(description);
                return form.Post(address);
            },
            request => HandleResponse(request, description, callback));
    }

    [ForScripts]
    public static void RequestGetURL(string address, BaseDelegate<string>? callback) => BackEnd.Run(
        () => BackEnd.Get(address),
        request => HandleResponse(request, $"RequestURL:{BackEnd.Redact(address)}", callback));

    /// <summary>
    /// An empty Error means success. On failure the callback isn't invoked, so a script gets no
    /// signal; the error is only logged.
    /// </summary>
    static void HandleResponse(WebRequest request, string description, BaseDelegate<string>? callback)
    {
        if (request.Error == "") callback?.Invoke(request.Text);
        else CustomDebug.LogError($"{description} 请求错误: {request.Error}");
    }
}
