using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Core;

/// <summary>What all wrappers of tables have in common: how they ask for a file, read it and sort its rows.</summary>
static class TableFile
{
    /// <param name="name">The class of its rows in lower case.</param>
    /// <param name="loaded">Gets the path and the bytes, for <see cref="Read"/>.</param>
    public static void Request(string name, Action<string, object?> loaded) =>
        ExlDataManger.Instance.RequestExlData(new ExlDataRequest(PathManager.ExcelPath(name, false), loaded));

    /// <summary>
    /// Decodes a file. When it is missing or broken, that is logged, and the start-up lets the player ask for it again.
    /// </summary>
    /// <param name="missing">The line for a missing one.</param>
    /// <param name="loaded">The callback that reads it now, and again once there is a better one.</param>
    /// <param name="log">Takes the line, if not the plain log.</param>
    /// <returns>None when the file is of no use.</returns>
    public static T? Read<T>(
        string path, object? bytes, string missing, Action<string, object?> loaded, BaseDelegate<object>? log = null)
        where T : Message, new()
    {
        if (bytes is not byte[] content)
        {
            (log ?? CustomDebug.Log)(missing);
        }
        else
        {
            try
            {
                return ProtobufTool.PDeserialize<T>(content);
            }
            catch (BrokenMessageException e)
            {
                CustomDebug.LogError($"Table {path} is broken: {e.Message}");
                ExlDataManger.Instance.FindTheSameData(path)?.Forget();
            }
        }
        TableManager.Instance.OnFileMissing(new ExlDataRequest(path, loaded));
        return null;
    }

    /// <summary>Rows by a key that should be unique. Of those that share one the first counts; the others are logged.</summary>
    public static Dictionary<TKey, TRow> ByKey<TKey, TRow>(List<TRow> rows, Func<TRow, TKey> key) where TKey : notnull
    {
        var found = new Dictionary<TKey, TRow>(rows.Count);
        foreach (var row in rows)
        {
            if (!found.TryAdd(key(row), row)) CustomDebug.LogError($"{typeof(TRow).Name} {key(row)} is there twice.");
        }
        return found;
    }
}
