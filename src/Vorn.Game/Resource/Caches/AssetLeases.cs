using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The cache references of one owner that needs several assets, all or none. After the first failure, or after
/// <see cref="Release"/>, no callback runs and further requests are ignored.
/// </summary>
/// <param name="failed">Called once, after the cause has been logged and the references have been released.</param>
sealed class AssetLeases(BaseDelegate? failed)
{
    // The entries themselves, not their paths: a retry replaces a failed entry, and the new one's references belong to others.
    readonly List<ResLoader> held = [];
    bool isReleased;

    public bool HasFailed { get; private set; }

    /// <param name="loaded">Runs inside this call if the asset is cached.</param>
    public void Request<T>(AbstractBaseLab lab, string path, Action<T> loaded, DependenceInfo? dependencies = null)
    {
        if (isReleased) return;
        lab.RequestWithRetry(path, OnLoaded, dependencies);
        if (lab.GetResLoader(path) is not { } entry) return;
        if (isReleased) entry.MinusRefCount();
        else held.Add(entry);
        if (entry.LoadState == EDownloadState.fail) Fail(path);
        else if (entry.LoadState != EDownloadState.finish) entry.Failed += Fail;

        void OnLoaded(string name, object? asset)
        {
            if (asset is not T expected) Fail(name);
            else if (!isReleased) loaded(expected);
        }
    }

    public void Release()
    {
        isReleased = true;
        foreach (var entry in held)
        {
            entry.Failed -= Fail;
            entry.MinusRefCount();
        }
        held.Clear();
    }

    void Fail(string path)
    {
        if (isReleased) return;
        CustomDebug.LogError($"[资源] 资源加载失败!(resPath:{path})");
        HasFailed = true;
        Release();
        if (failed != null) App.Current.Guard(failed.Invoke);
    }
}
