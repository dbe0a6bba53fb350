using Vorn.Core;

namespace Vorn.UI;

/// <summary>A cache never tries again what it couldn't load, though an update may have brought it since.</summary>
static class Retries
{
    public static bool HasFailed(this AbstractBaseLab lab, string path) =>
        lab.GetResLoader(path) is { LoadState: EDownloadState.fail };

    /// <inheritdoc cref="AbstractBaseLab.RequestRes(string, LoadResFinishDelegate?, bool, DependenceInfo?)"/>
    public static void RequestAnew(
        this AbstractBaseLab lab, string path, LoadResFinishDelegate callBack, DependenceInfo? depInfo = null)
    {
        if (lab.HasFailed(path)) lab.RemoveResRefDirectly(path);
        lab.RequestRes(path, callBack, isDep: false, depInfo);
    }
}
