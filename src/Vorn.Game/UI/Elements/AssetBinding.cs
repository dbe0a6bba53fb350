using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// Holds the font or the material that an element shows, until the one requested last has loaded. A superseded request never
/// calls back.
/// </summary>
sealed class AssetBinding<TCache, TAsset> where TCache : AbstractBaseLab, new() where TAsset : class
{
    AssetLeases? pending, loaded;

    /// <summary>The path of the latest request, until it has loaded or failed.</summary>
    public string? PendingPath { get; private set; }

    /// <summary>The path of the asset that is held.</summary>
    public string? LoadedPath { get; private set; }

    public bool IsLoaded => LoadedPath != null;

    /// <summary>Does nothing if the asset is already held or requested.</summary>
    /// <param name="onLoaded">Runs inside this call if the asset is cached.</param>
    public void Request(string path, LoadResFinishDelegate onLoaded)
    {
        if (path == PendingPath) return;
        Cancel();
        if (path == LoadedPath) return;
        PendingPath = path;
        var lease = pending = new AssetLeases(failed: Cancel);
        lease.Request<TAsset>(Shared.Of<TCache>(), path, asset =>
        {
            pending = null;
            Release();
            loaded = lease;
            LoadedPath = path;
            onLoaded(path, asset);
        });
    }

    /// <summary>Releases the held asset and cancels the pending request.</summary>
    public void Release()
    {
        Cancel();
        loaded?.Release();
        loaded = null;
        LoadedPath = null;
    }

    void Cancel()
    {
        pending?.Release();
        pending = null;
        PendingPath = null;
    }
}
