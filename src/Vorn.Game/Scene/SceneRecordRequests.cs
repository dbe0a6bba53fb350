namespace Vorn.Core;

/// <summary>The references to the records of one scene in "scene/info".</summary>
sealed class SceneRecordRequests(string sceneName)
{
    readonly List<MapAsset> requests = [];
    readonly HashSet<string> received = [];

    /// <summary>The path of the first record that is missing, corrupt or of the wrong type; null if there is none.</summary>
    public string? FailedPath => requests.Find(request => request.HasEnded && !received.Contains(request.Path))?.Path;

    /// <param name="loaded">May run inside this call; never runs after <see cref="Release"/>.</param>
    public void Request<T>(string suffix, LoadResFinishDelegate loaded)
    {
        var request = new MapAsset($"scene/info/{sceneName}_{suffix}.bndl");
        requests.Add(request);
        request.Request((path, asset) =>
        {
            if (asset is T) received.Add(path);
            loaded(path, asset);
        });
    }

    public void Release()
    {
        foreach (var request in requests) request.Release();
        requests.Clear();
    }
}
