namespace Vorn.Core;

/// <summary>Retries failed loads. The caches never retry on their own, but a content update may have added the file.</summary>
static class LabRetryExtensions
{
    public static bool HasFailed(this AbstractBaseLab lab, string path) => lab.FindFailure(path) != null;

    /// <summary>Returns the entry of the asset or dependency that has failed to load; null if none has.</summary>
    public static ResLoader? FindFailure(this AbstractBaseLab lab, string path) => lab.GetResLoader(path) switch
    {
        { LoadState: EDownloadState.fail } failed => failed,
        { LoadState: EDownloadState.downloading, DepInfo: { } dependencies } => dependencies.FailedEntry,
        _ => null,
    };

    /// <inheritdoc cref="AbstractBaseLab.RequestRes(string, LoadResFinishDelegate?, bool, DependenceInfo?)"/>
    public static void RequestWithRetry(
        this AbstractBaseLab lab, string path, LoadResFinishDelegate callBack, DependenceInfo? depInfo = null)
    {
        if (lab.HasFailed(path)) lab.RemoveResRefDirectly(path);
        lab.RequestRes(path, callBack, isDep: false, depInfo);
    }
}
