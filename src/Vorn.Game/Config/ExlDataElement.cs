namespace Vorn.Core;

/// <summary>A table file: on its way, or there.</summary>
public sealed class ExlDataElement(string path)
{
    public enum Status
    {
        Wait,
        Loading,
        Loaded,
    }

    bool failed;

    public Status LoadStatus { get; private set; }

    public byte[]? Content { get; private set; }

    /// <summary>It is there, or the last load found nothing; that stays so until somebody asks for the file again.</summary>
    internal bool IsKnown => LoadStatus == Status.Loaded || failed;

    public bool IsThis(string path1) => !string.IsNullOrEmpty(path1) && path1 == path;

    public void BeginLoad()
    {
        LoadStatus = Status.Loading;
        LoadController.Instance.LoadTextFileAsset(path, ExlInfoLoaded, ResExtType.Excel, false);
    }

    public void ExlInfoLoaded(string name, object? obj)
    {
        Content = obj as byte[];
        failed = Content == null;
        LoadStatus = failed ? Status.Wait : Status.Loaded;
        if (failed) CustomDebug.LogError($"[资源]表格为空:{path}");
    }

    internal void TryAgain() => failed = false;

    /// <summary>What was loaded is of no use; the next request loads it anew.</summary>
    internal void Forget()
    {
        Content = null;
        LoadStatus = Status.Wait;
    }
}
