using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Core;

/// <summary>
/// What the wrapper of a table keeps, and the way in which all wrappers load their files. A load is over when every file that
/// it has asked for is taken; taking one may ask for the next.
/// </summary>
abstract class TableRows
{
    /// <summary>By path: the callbacks of files that are not taken yet.</summary>
    readonly Dictionary<string, Action<string, object?>> awaited = [];
    Action<bool>? onFinish;

    /// <param name="finish">None when nobody waits for the table; the game then does without it.</param>
    /// <param name="files">
    /// Each is named like the class of its rows in lower case. Its callback hands what it gets to <see cref="Take"/>.
    /// </param>
    public void Load(Action<bool>? finish, params ReadOnlySpan<(string Name, Action<string, object?> Loaded)> files)
    {
        onFinish = finish;
        // A file that is there already is answered at once, so all have to be known before.
        foreach (var (name, loaded) in files) awaited[PathManager.ExcelPath(name, false)] = loaded;
        foreach (var (name, loaded) in files) Request(name, loaded);
    }

    public void Request(string name, Action<string, object?> loaded)
    {
        var path = PathManager.ExcelPath(name, false);
        awaited[path] = loaded;
        ExlDataManger.Instance.RequestExlData(new ExlDataRequest(path, loaded));
    }

    /// <summary>Decodes a file and has its rows stored, in place of those from an earlier load.</summary>
    /// <param name="missing">The line for a file that can't be had.</param>
    /// <param name="isError">That line is an error.</param>
    /// <returns>False when the file is missing or broken. The start-up then lets the player ask for it again.</returns>
    public bool Take<T>(string path, object? bytes, Action<T> store, string missing = "text为空", bool isError = false)
        where T : Message, new()
    {
        if (bytes is not byte[] content) (isError ? CustomDebug.LogError : CustomDebug.Log)(missing);
        else if (Decode<T>(path, content) is { } table)
        {
            store(table);
            awaited.Remove(path);
            if (awaited.Count == 0) Report();
            return true;
        }
        if (onFinish != null && awaited.TryGetValue(path, out var loaded))
        {
            TableManager.Instance.OnFileMissing(new ExlDataRequest(path, loaded));
        }
        return false;
    }

    static T? Decode<T>(string path, byte[] content) where T : Message, new()
    {
        try
        {
            return ProtobufTool.PDeserialize<T>(content);
        }
        catch (BrokenMessageException e)
        {
            CustomDebug.LogError($"Table {path} is broken: {e.Message}");
            ExlDataManger.Instance.FindTheSameData(path)?.Forget();
            return null;
        }
    }

    void Report()
    {
        var finish = onFinish;
        onFinish = null;
        finish?.Invoke(true);
    }
}
