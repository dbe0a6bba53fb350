namespace Vorn.Core;

/// <summary>
/// One request for a record that a map needs. Load factories are polled, so the owner checks <see cref="HasEnded"/>: a request
/// that has ended without giving the owner a usable record has failed, and the owner reports that.
/// </summary>
sealed class MapAsset(string path)
{
    readonly AssetLeases lease = new(failed: null) { IsQuiet = true };
    bool hasArrived;

    public string Path => path;

    /// <summary>True once the callback has run or will never run.</summary>
    public bool HasEnded => hasArrived || lease.HasFailed;

    /// <param name="loaded">May run inside this call; never runs after <see cref="Release"/>.</param>
    public void Request(LoadResFinishDelegate loaded) => lease.Request<object>(ScriptableObjLab.Instance, path, asset =>
    {
        hasArrived = true;
        loaded(path, asset);
    });

    public void Release() => lease.Release();
}
