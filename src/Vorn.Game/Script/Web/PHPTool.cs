using System.Text;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Web requests made by the scripts. Fields are passed as a flat list of alternating names and values. The "content" field is
/// sent but not signed. A failed request is logged and its callback is not called.
/// </summary>
public sealed class PHPTool
{
    [ForScripts]
    public PHPTool() { }

    /// <summary>Signs the fields in the given order. The response is posted as a PhpResponse message.</summary>
    /// <param name="reqSign">A tag that is passed back with the response.</param>
    [ForScripts]
    public static void SendPhpReq(string? reqSign, string phpAddress, string[] phpFields) => BackEnd.RunSigned(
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
                CustomDebug.Log($"PHP({BackEnd.Redact(phpAddress)}) 请求错误: {request.Error}");
                return;
            }
            var response = new PhpReturn(reqSign, phpAddress, request.Text);
            NotificationManager.Instance.PostMessage(ENotificationInfo.PhpResponse, response);
        });

    [ForScripts]
    public static void PhpRequire(string phpAddress, string[] phpFields, BaseDelegate<string>? callback) => BackEnd.RunSigned(
        () =>
        {
            var form = MakeForm(phpFields);
            CustomDebug.Log($"PhpRequire:{BackEnd.Redact(phpAddress)}/?{form}");
            return form.Post(phpAddress);
        },
        request =>
        {
            if (request.Error != "")
            {
                CustomDebug.LogError($"PHP({BackEnd.Redact(phpAddress)}) 请求错误: {request.Error}");
                return;
            }
            // Responses may contain tokens, so log only the size.
            CustomDebug.Log($"PHP({BackEnd.Redact(phpAddress)}) content: {request.Bytes.Length} B");
            callback?.Invoke(request.Text);
        });

    /// <summary>Downloads a file into the download folder. The game's own files can't be replaced.</summary>
    /// <param name="callBack">Receives the file's full path and its bytes.</param>
    [ForScripts]
    public static void PhpGetBytesAndSave(
        string phpAddress, string fileName, BaseDelegate<string, ByteArray> callBack) => BackEnd.Run(
        () => BackEnd.Get(phpAddress),
        request =>
        {
            if (request.Error != "")
            {
                CustomDebug.LogError($"PHP({BackEnd.Redact(phpAddress)}) 请求错误: {request.Error}");
                return;
            }
            if (DownloadName.Normalize(fileName) is not { } name || LoadResPolicy.CollidesWithContent(name))
            {
                CustomDebug.LogError($"Scripts can't save a file as '{fileName}'.");
                return;
            }
            var path = PathManager.PersistentDataPath + fileName;
            App.Current.Files.Write(path, request.Bytes);
            var bytes = new ByteArray(request.Bytes);
            callBack(path, bytes);
        });

    /// <summary>Builds the text to sign: names and values, sorted by name.</summary>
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

    /// <summary>Builds the text to sign in the given order. Each signed pair gets a "&amp;" unless it ends the list.</summary>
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

    /// <summary>A trailing name without a value gets an empty value.</summary>
    static IEnumerable<(string Name, string Value)> Pairs(string[] fields) =>
        fields.Chunk(2).Select(static pair => (pair[0], pair.ElementAtOrDefault(1) ?? ""));
}
