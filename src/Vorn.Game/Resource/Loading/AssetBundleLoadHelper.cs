using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Opens a bundle. One from the content server is kept and opened from where it's kept.</summary>
public sealed class AssetBundleLoadHelper(string url, LoadResFinishDelegate? loadedFinish) : FileLoadHelper(url, loadedFinish)
{
    string KeptPath => PathManager.PersistentDataPath + StoredName;

    protected override string GetStoredName(string versionKey) => Md5.ChangeFileNameToMd5(Name, versionKey);

    /// <summary>The server is asked only for what it has.</summary>
    protected override EFileSources GetLoadSource(EFileSources policy)
    {
        if (policy != EFileSources.Web && LoadResPolicy.IsResExist(policy, StoredName)) return policy;
        return LoadResPolicy.IsResOpOnServer(StoredName) ? EFileSources.Web : EFileSources.None;
    }

    protected override bool OpenAtOnce(string address)
    {
        End(EDownloadState.finish, Open(address));
        return true;
    }

    protected override WebRequest Send(string address) =>
        App.Current.Web.GetFile(address, KeptPath, proof: Publisher.Instance.ProofOf(StoredName));

    protected override void Take(WebRequest request, EFileSources source)
    {
        var bundle = Open(KeptPath);
        // A broken one isn't noted, so that it's fetched again in the next run.
        if (bundle != null) LoadResPolicy.AddPersistentPathToLocalInfo(StoredName, bOpCount: false);
        End(EDownloadState.finish, bundle);
    }

    protected override bool IsWorthTelling(int failures) => failures > MaxfailCount;

    static Bundle? Open(string address) => App.Current.Bundles.Open(address, AES.BundleStart);
}
