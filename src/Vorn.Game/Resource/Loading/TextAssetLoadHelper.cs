using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Reads a table, a text or another plain file.</summary>
/// <param name="url">Without extension.</param>
/// <param name="bDecrypt">Despite the name, true returns the raw bytes without decrypting.</param>
public sealed class TextAssetLoadHelper(string url, LoadResFinishDelegate? loadedFinish, ResExtType resExtType, bool bDecrypt)
    : FileLoadHelper(url, loadedFinish)
{
    const string CodePatchName = "Assembly-Code";

    protected override string GetStoredName(string versionKey) =>
        Md5.ChangeFileNameToMd5(Name, versionKey, resExtType, withExtName: true);

    protected override EFileSources GetLoadSource(EFileSources policy) =>
        LoadResPolicy.IsResExist(policy, StoredName) ? policy : EFileSources.None;

    protected override WebRequest Send(string url) =>
        App.Current.Web.Get(url, checksum: Publisher.Instance.ProofOf(StoredName));

    protected override void OnRequestSucceeded(WebRequest request, EFileSources source)
    {
        var text = bDecrypt ? request.Bytes : AES.AESDecrypt(Name, request.Bytes, VersionKey);
        if (text != null && source == EFileSources.Web)
        {
            SaveTool.WriteFileToLocal(request.Bytes, StoredName);
            LoadResPolicy.RecordReplacement(StoredName);
        }
        End(text != null ? EDownloadState.finish : EDownloadState.fail, text);
    }

    // A missing code patch is normal: most versions have none.
    protected override bool ShouldReportFailure(int failures) =>
        !Name.Contains(CodePatchName) && StoredName != Deployment.Current.QuietFile;
}
