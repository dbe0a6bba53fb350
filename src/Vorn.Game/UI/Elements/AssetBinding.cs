using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// Holds the cache reference to one font or material. Only the latest request counts: the result of a superseded or cancelled
/// request is released on arrival.
/// </summary>
sealed class AssetBinding<TCache, TAsset> where TCache : AbstractBaseLab, new() where TAsset : class
{
    /// <summary>The path of the latest request, until its result arrives.</summary>
    public string? PendingPath { get; private set; }

    /// <summary>The path of the asset that is held.</summary>
    public string? LoadedPath { get; private set; }

    public bool IsLoaded => LoadedPath != null;

    static TCache Cache => Shared.Of<TCache>();

    /// <summary>Does nothing if the asset is already held or requested.</summary>
    /// <param name="onLoaded">Must pass the result to <see cref="Accept"/>. Runs inside this call if the asset is cached.</param>
    public void Request(string path, LoadResFinishDelegate onLoaded)
    {
        if (path == PendingPath || path == LoadedPath) return;
        PendingPath = path;
        Cache.RequestRes(path, onLoaded);
    }

    /// <summary>Holds and returns a loaded asset. Returns null if the asset is no longer wanted or has the wrong type.</summary>
    public TAsset? Accept(string path, object? loaded)
    {
        var isWanted = path == PendingPath;
        if (isWanted) PendingPath = null;
        if (!isWanted || loaded is not TAsset asset)
        {
            Cache.RemoveResRef(path);
            return null;
        }
        Release();
        LoadedPath = path;
        return asset;
    }

    /// <summary>Releases the held asset and cancels the pending request.</summary>
    public void Release()
    {
        if (LoadedPath != null) Cache.RemoveResRef(LoadedPath);
        (PendingPath, LoadedPath) = (null, null);
    }
}
