using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Reads a table, a text or another plain file.</summary>
/// <param name="url">Without extension.</param>
/// <param name="bDecrypt">The bytes are wanted as they are.</param>
public sealed class TextAssetLoadHelper(string url, LoadResFinishDelegate? loadedFinish, ResExtType resExtType, bool bDecrypt)
    : FileLoadHelper(url, loadedFinish)
{
    const string CodePatch = "Assembly-Code";

    protected override string GetStoredName(string versionKey) =>
        Md5.ChangeFileNameToMd5(Name, versionKey, resExtType, withExtName: true);

    protected override EFileSources GetLoadSource(EFileSources policy) =>
        LoadResPolicy.IsResExist(policy, StoredName) ? policy : EFileSources.None;

    protected override WebRequest Send(string address) =>
        App.Current.Web.Get(address, proof: Publisher.Instance.ProofOf(StoredName));

    protected override void Take(WebRequest request, EFileSources source)
    {
        var text = bDecrypt ? request.Bytes : AES.AESDecrypt(Name, request.Bytes, VersionKey);
        if (text != null && source == EFileSources.Web) SaveTool.WriteFileToLocal(request.Bytes, StoredName);
        End(text != null ? EDownloadState.finish : EDownloadState.fail, text);
    }

    // Most versions have no patch of their code.
    protected override bool IsWorthTelling(int failures) =>
        !Name.Contains(CodePatch) && StoredName != Deployment.Current.QuietFile;
}
