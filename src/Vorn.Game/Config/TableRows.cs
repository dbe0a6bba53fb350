using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Core;

/// <summary>
/// Base class for a table's row storage, with the loading logic that all tables share. A load completes once every
/// requested file has been stored; storing one file may request another.
/// </summary>
abstract class TableRows
{
    /// <summary>Callbacks of the files not yet stored, keyed by path.</summary>
    readonly Dictionary<string, Action<string, object?>> pending = [];
    Action<bool>? onFinish;

    /// <param name="finish">Null for an optional table: a failed load then shows no retry prompt.</param>
    /// <param name="files">
    /// Each name is the row class's name in lower case. Each callback must pass its result to <see cref="Store"/>.
    /// </param>
    public void Load(Action<bool>? finish, params ReadOnlySpan<(string Name, Action<string, object?> Loaded)> files)
    {
        onFinish = finish;
        // A cached file calls back immediately, so register all files first or the load would complete early.
        foreach (var (name, loaded) in files) pending[PathManager.ExcelPath(name, false)] = loaded;
        foreach (var (name, loaded) in files) Request(name, loaded);
    }

    public void Request(string name, Action<string, object?> loaded)
    {
        var path = PathManager.ExcelPath(name, false);
        pending[path] = loaded;
        ExlDataManger.Instance.RequestExlData(new ExlDataRequest(path, loaded));
    }

    /// <summary>Decodes a file and stores its rows, replacing those of an earlier load.</summary>
    /// <param name="missing">The message logged if the file is missing.</param>
    /// <param name="isError">Logs that message as an error.</param>
    /// <returns>False if the file is missing or corrupt. During start-up the player is then offered a retry.</returns>
    public bool Store<T>(string path, object? bytes, Action<T> store, string missing = "text为空", bool isError = false)
        where T : Message, new()
    {
        if (bytes is not byte[] content) (isError ? CustomDebug.LogError : CustomDebug.Log)(missing);
        else if (Decode<T>(path, content) is { } table)
        {
            store(table);
            pending.Remove(path);
            if (pending.Count == 0) Complete();
            return true;
        }
        if (onFinish != null && pending.TryGetValue(path, out var loaded))
        {
            TableManager.Instance.Files.OnFileMissing(new ExlDataRequest(path, loaded));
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
            ExlDataManger.Instance.FindTheSameData(path)?.Invalidate();
            return null;
        }
    }

    void Complete()
    {
        var finish = onFinish;
        onFinish = null;
        finish?.Invoke(true);
    }
}
