namespace Vorn.Core;

/// <summary>
/// One request for a record that a map needs. A cache never calls back for a bundle that fails to open, so the owner polls
/// <see cref="HasEnded"/>: a request that has ended without giving the owner a usable record has failed.
/// </summary>
sealed class MapAsset(string path)
{
    bool isReleased;

    public string Path => path;

    /// <summary>True once the callback has run or will never run.</summary>
    public bool HasEnded => State is not (EDownloadState.wait or EDownloadState.downloading or EDownloadState.loaded);

    static ScriptableObjLab Cache => ScriptableObjLab.Instance;

    EDownloadState? State => Cache.GetResLoader(path)?.LoadState;

    /// <param name="loaded">May run inside this call; never runs after <see cref="Release"/>.</param>
    public void Request(LoadResFinishDelegate loaded) => Cache.RequestWithRetry(path, (name, asset) =>
    {
        if (!isReleased) loaded(name, asset);
    });

    public void Release()
    {
        if (!isReleased) Cache.RemoveResRef(path);
        isReleased = true;
    }
}
