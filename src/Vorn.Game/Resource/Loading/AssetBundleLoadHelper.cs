using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Opens a bundle. A bundle from the content server is first saved to disk and opened from there.</summary>
public sealed class AssetBundleLoadHelper(string url, LoadResFinishDelegate? loadedFinish) : FileLoadHelper(url, loadedFinish)
{
    /// <summary>True if the file belongs to this version, so that a damaged copy can be replaced by a download.</summary>
    internal bool CanBeFetchedAgain => LoadResPolicy.IsListed(StoredName);

    string DownloadPath => PathManager.PersistentDataPath + StoredName;

    /// <summary>The start of the one log line for a bundle that fails to load.</summary>
    internal static string DescribeFailure(string path) => $"[资源] 资源加载失败!(resPath:{path})";

    protected override string GetStoredName(string versionKey) => Md5.ChangeFileNameToMd5(Name, versionKey);

    /// <summary>Falls back to the server only for files on its optional list.</summary>
    protected override EFileSources GetLoadSource(EFileSources policy)
    {
        if (policy != EFileSources.Web && LoadResPolicy.IsResExist(policy, StoredName)) return policy;
        return LoadResPolicy.IsResOpOnServer(StoredName) ? EFileSources.Web : EFileSources.None;
    }

    protected override bool TryOpenSync(string path)
    {
        End(EDownloadState.finish, Open(path));
        return true;
    }

    protected override WebRequest Send(string url) =>
        App.Current.Web.GetFile(url, DownloadPath, checksum: Publisher.Instance.ProofOf(StoredName));

    protected override void OnRequestSucceeded(WebRequest request, EFileSources source)
    {
        var bundle = Open(DownloadPath);
        // A corrupt bundle isn't recorded, so that the next run downloads it again.
        if (bundle != null)
        {
            LoadResPolicy.AddPersistentPathToLocalInfo(StoredName, bOpCount: false);
            LoadResPolicy.RecordReplacement(StoredName);
        }
        End(EDownloadState.finish, bundle);
    }

    protected override bool ShouldReportFailure(int failures) => failures > MaxfailCount;

    Bundle? Open(string path)
    {
        var bundle = App.Current.Bundles.TryOpen(path, AES.BundleStart, out var error);
        if (bundle == null) LogFailure($"{DescribeFailure(Name)} '{path}' can't be opened: {error}");
        return bundle;
    }
}
