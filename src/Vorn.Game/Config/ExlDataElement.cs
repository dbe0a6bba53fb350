namespace Vorn.Core;

/// <summary>The load state and content of one table file.</summary>
public sealed class ExlDataElement(string path)
{
    /// <summary>The last load returned no data.</summary>
    bool failed;

    /// <summary>The last load was missing or undecodable, so the local file may be corrupt.</summary>
    bool mayBeCorrupt;

    public enum Status
    {
        Wait,
        Loading,
        Loaded,
    }

    public Status LoadStatus { get; private set; }

    public byte[]? Content { get; private set; }

    /// <summary>The file has loaded or failed to load. A failure stands until the file is requested again.</summary>
    internal bool HasResult => LoadStatus == Status.Loaded || failed;

    public bool IsThis(string path1) => !string.IsNullOrEmpty(path1) && path1 == path;

    /// <summary>If the local file may be corrupt, tries the content server first.</summary>
    public void BeginLoad()
    {
        LoadStatus = Status.Loading;
        if (mayBeCorrupt) LoadController.Instance.FetchTextFile(path, OnFetched, ResExtType.Excel);
        else Load();
    }

    public void ExlInfoLoaded(string name, object? obj)
    {
        Content = obj as byte[];
        failed = mayBeCorrupt = Content == null;
        LoadStatus = failed ? Status.Wait : Status.Loaded;
        if (failed) CustomDebug.LogError($"[资源]表格为空:{path}");
    }

    internal void ClearFailure() => failed = false;

    /// <summary>Discards content that could not be decoded, so that the next request reloads the file.</summary>
    internal void Invalidate()
    {
        Content = null;
        LoadStatus = Status.Wait;
        mayBeCorrupt = true;
    }

    void Load() => LoadController.Instance.LoadTextFileAsset(path, ExlInfoLoaded, ResExtType.Excel, false);

    void OnFetched(string name, object? fresh)
    {
        if (fresh != null) ExlInfoLoaded(name, fresh);
        else Load();
    }
}
