namespace Vorn.Core;

/// <summary>A table file: on its way, or there.</summary>
public sealed class ExlDataElement(string path)
{
    /// <summary>The last load found nothing.</summary>
    bool failed;

    /// <summary>What was loaded last was of no use, so this machine's own file may be damaged.</summary>
    bool isDoubtful;

    public enum Status
    {
        Wait,
        Loading,
        Loaded,
    }

    public Status LoadStatus { get; private set; }

    public byte[]? Content { get; private set; }

    /// <summary>It is there, or the last load found nothing; that stays so until somebody asks for the file again.</summary>
    internal bool IsKnown => LoadStatus == Status.Loaded || failed;

    public bool IsThis(string path1) => !string.IsNullOrEmpty(path1) && path1 == path;

    /// <summary>Instead of a doubtful file it takes the content server's, if that has one.</summary>
    public void BeginLoad()
    {
        LoadStatus = Status.Loading;
        if (isDoubtful) LoadController.Instance.FetchTextFile(path, OnFetched, ResExtType.Excel);
        else Load();
    }

    public void ExlInfoLoaded(string name, object? obj)
    {
        Content = obj as byte[];
        failed = isDoubtful = Content == null;
        LoadStatus = failed ? Status.Wait : Status.Loaded;
        if (failed) CustomDebug.LogError($"[资源]表格为空:{path}");
    }

    internal void TryAgain() => failed = false;

    /// <summary>What was loaded can't be decoded; the next request loads it anew.</summary>
    internal void Forget()
    {
        Content = null;
        LoadStatus = Status.Wait;
        isDoubtful = true;
    }

    void Load() => LoadController.Instance.LoadTextFileAsset(path, ExlInfoLoaded, ResExtType.Excel, false);

    void OnFetched(string name, object? fresh)
    {
        if (fresh != null) ExlInfoLoaded(name, fresh);
        else Load();
    }
}
