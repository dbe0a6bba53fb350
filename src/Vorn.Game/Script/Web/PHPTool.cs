using System.Text;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Web requests of the scripts. Fields come as a list of name, value, name, value and so on; one named "content" is sent, but
/// takes no part in the sign. A request that fails is logged and calls nobody back.
/// </summary>
public sealed class PHPTool
{
    [ForScripts]
    public PHPTool() { }

    /// <summary>Signs the fields in the order in which they are given. The answer comes over the bus.</summary>
    /// <param name="reqSign">Comes back with the answer.</param>
    [ForScripts]
    public static void SendPhpReq(string? reqSign, string phpAddress, string[] phpFields) => BackEnd.Ask(
        () =>
        {
            var form = new SignedForm();
            foreach (var (name, value) in Pairs(phpFields)) form.AddUnsigned(name, value);
            return form.Post(phpAddress, GetParamsString(phpFields));
        },
        request =>
        {
            if (request.Error != "")
            {
                CustomDebug.Log($"PHP({phpAddress}) 请求错误: {request.Error}");
                return;
            }
            var answer = new PhpReturn(reqSign, phpAddress, request.Text);
            NotificationManager.Instance.PostMessage(ENotificationInfo.PhpResponse, answer);
        });

    [ForScripts]
    public static void PhpRequire(string phpAddress, string[] phpFields, BaseDelegate<string>? callback) => BackEnd.Ask(
        () =>
        {
            var form = MakeForm(phpFields);
            CustomDebug.Log($"PhpRequire:{phpAddress}/?{form}");
            return form.Post(phpAddress);
        },
        request =>
        {
            if (request.Error != "")
            {
                CustomDebug.LogError($"PHP({phpAddress}) 请求错误: {request.Error}");
                return;
            }
            // Answers may hold tokens, so not what it says but how much.
            CustomDebug.Log($"PHP({phpAddress}) content: {request.Bytes.Length} B");
            callback?.Invoke(request.Text);
        });

    /// <summary>Downloads a file into the folder of the resources.</summary>
    /// <param name="callBack">Gets the file's full path and its bytes.</param>
    [ForScripts]
    public static void PhpGetBytesAndSave(
        string phpAddress, string fileName, BaseDelegate<string, ByteArray> callBack) => BackEnd.Run(
        () => App.Current.Web.Get(phpAddress),
        request =>
        {
            if (request.Error != "")
            {
                CustomDebug.LogError($"PHP({phpAddress}) 请求错误: {request.Error}");
                return;
            }
            var path = PathManager.PersistentDataPath + fileName;
            // Names that lead out of the folder are refused there.
            App.Current.Files.Write(path, request.Bytes);
            var bytes = new ByteArray(request.Bytes);
            callBack(path, bytes);
        });

    /// <summary>What is signed of some fields: names and values, in the order of the names.</summary>
    public static string GetSortParamsString(IReadOnlyDictionary<string, string> argDic) => string.Join('&', argDic
        .Where(static field => IsSigned(field.Key)).OrderBy(static field => field.Key, StringComparer.Ordinal)
        .Select(static field => field.Key + field.Value));

    internal static SignedForm MakeForm(string[] fields)
    {
        var form = new SignedForm();
        foreach (var (name, value) in Pairs(fields))
        {
            if (IsSigned(name)) form.Add(name, value);
            else form.AddUnsigned(name, value);
        }
        return form;
    }

    /// <summary>The same in the given order. Only the last pair of all has no "&amp;" behind it, signed or not.</summary>
    static string GetParamsString(string[] fields)
    {
        var text = new StringBuilder();
        foreach (var (i, (name, value)) in Pairs(fields).Index())
        {
            if (!IsSigned(name)) continue;
            text.Append(name).Append(value);
            if ((i + 1) * 2 < fields.Length) text.Append('&');
        }
        return text.ToString();
    }

    static bool IsSigned(string name) => name is not ("content" or "sign");

    /// <summary>A last name without a value has an empty one.</summary>
    static IEnumerable<(string Name, string Value)> Pairs(string[] fields) =>
        fields.Chunk(2).Select(static pair => (pair[0], pair.ElementAtOrDefault(1) ?? ""));
}
