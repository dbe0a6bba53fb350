using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The cache references of one owner that needs several assets, all or none. After the first failure, or after
/// <see cref="Release"/>, no callback runs and further requests are ignored.
/// </summary>
/// <param name="failed">Called once, after the cause has been logged and the references have been released.</param>
/// <param name="log">Replaces the standard log line; receives the failed path. Skipped if the load job has logged it.</param>
sealed class AssetLeases(BaseDelegate? failed, Action<string>? log = null)
{
    // The entries themselves, not their paths: a retry replaces a failed entry, and the new one's references belong to others.
    readonly List<ResLoader> held = [];
    bool isReleased;

    public bool HasFailed { get; private set; }

    /// <param name="loaded">Runs inside this call if the asset is cached.</param>
    public void Request<T>(AbstractBaseLab lab, string path, Action<T> loaded, DependenceInfo? dependencies = null)
    {
        if (isReleased) return;
        // Dependencies are never retried, and the cache would log a second line for a request that cannot succeed.
        if (dependencies?.FailedEntry is { } brokenDependency)
        {
            Fail(brokenDependency.ResName);
            return;
        }
        lab.RequestWithRetry(path, OnLoaded, dependencies);
        if (lab.GetResLoader(path) is not { } entry) return;
        if (isReleased) entry.MinusRefCount();
        else held.Add(entry);
        if (entry.LoadState == EDownloadState.fail) OnEntryFailed(entry);
        else if (entry.LoadState != EDownloadState.finish) entry.Failed += OnEntryFailed;

        void OnLoaded(string name, object? asset)
        {
            // The cache has logged a bundle without assets itself.
            if (asset == null) Abort();
            else if (asset is not T expected) Fail(name);
            else if (!isReleased) loaded(expected);
        }
    }

    public void Release()
    {
        isReleased = true;
        foreach (var entry in held)
        {
            entry.Failed -= OnEntryFailed;
            entry.MinusRefCount();
        }
        held.Clear();
    }

    void OnEntryFailed(ResLoader entry)
    {
        if (entry.HasLoggedFailure) Abort();
        else Fail(entry.ResName);
    }

    void Fail(string path)
    {
        if (isReleased) return;
        if (log != null) log(path);
        else CustomDebug.LogError(AssetBundleLoadHelper.DescribeFailure(path));
        Abort();
    }

    void Abort()
    {
        if (isReleased) return;
        HasFailed = true;
        Release();
        if (failed != null) App.Current.Guard(failed.Invoke);
    }
}
