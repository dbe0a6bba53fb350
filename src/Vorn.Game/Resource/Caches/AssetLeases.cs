using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Holds the cached assets that one owner needs, all or none. Everything in the game that keeps an asset does so through this
/// class, which guarantees that
/// <list type="bullet">
/// <item>each asset stays loaded until <see cref="Release"/>;</item>
/// <item>each request runs its callback once, or the set fails once: then the cause is in the log and nothing is held;</item>
/// <item>no callback runs after a failure or after <see cref="Release"/>, and further requests are ignored;</item>
/// <item>an asset or dependency that failed to load is loaded again by the next request, whoever makes it.</item>
/// </list>
/// To try again after a failure, request the assets through a new instance.
/// </summary>
/// <param name="failed">Runs once if an asset is missing, broken or of another type.</param>
/// <param name="log">Replaces the standard log line; receives the path of the asset or dependency that failed.</param>
sealed class AssetLeases(BaseDelegate? failed, Action<string>? log = null)
{
    // The entries themselves, not their paths: a retry replaces a failed entry, and the new one's references belong to others.
    readonly List<ResLoader> held = [];
    bool isReleased;

    /// <summary>Logs no failure, because the owner reports it or expects the file to arrive later.</summary>
    public bool IsQuiet { get; init; }

    public bool HasFailed => FailedEntry != null;

    /// <summary>The asset or dependency that failed.</summary>
    public ResLoader? FailedEntry { get; private set; }

    /// <typeparam name="T"><see cref="Bundle"/> requests the bundle itself, any other type the asset in it.</typeparam>
    /// <param name="loaded">Runs inside this call if the asset is cached.</param>
    /// <param name="dependencies">Loaded before the asset, and released with it.</param>
    public void Request<T>(AbstractBaseLab lab, string path, Action<T> loaded, DependenceInfo? dependencies = null)
    {
        if (isReleased) return;
        var isBundle = typeof(T) == typeof(Bundle);
        var entry = lab.GetOrLoad(path, isBundle, dependencies);
        held.Add(entry);
        if (entry.LoadState != EDownloadState.finish) entry.Failed += Fail;
        entry.AddDelegate(OnLoaded, isBundle);

        void OnLoaded(string name, object? asset)
        {
            if (isReleased) return;
            if (asset is T expected) loaded(expected);
            else Fail(entry);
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

    void Fail(ResLoader entry)
    {
        if (isReleased) return;
        FailedEntry = entry;
        if (!IsQuiet && !entry.HasLoggedFailure)
        {
            // Several owners may wait for the same asset; the first one logs its failure.
            entry.HasLoggedFailure = true;
            if (log != null) log(entry.ResName);
            else CustomDebug.LogError(AssetBundleLoadHelper.DescribeFailure(entry.ResName));
        }
        Release();
        if (failed != null) App.Current.Guard(failed.Invoke);
    }
}
