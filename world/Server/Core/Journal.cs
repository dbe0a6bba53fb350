using System.Text.Json;

namespace Vorn.Server;

/// <summary>
/// All that outlives the server: one file with a line for each change, of which the last about a record counts. A line is
/// written before the change is made, so a server that is killed has lost nothing that anyone has seen; after a power cut
/// the last moments may be missing. Each start writes the file anew, without what is out of date.
/// </summary>
sealed class Journal : IDisposable
{
    static readonly JsonSerializerOptions json = new(JsonSerializerDefaults.Web);

    readonly Dictionary<string, Dictionary<long, JsonElement?>> kept = [];
    readonly FileStream claim;
    readonly FileStream file;

    /// <exception cref="IOException">Another server works in the folder, or it can't be written to.</exception>
    public Journal(string folder, Action<string> log)
    {
        claim = new FileStream(Path.Combine(folder, "in-use"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        var path = Path.Combine(folder, "journal");
        if (File.Exists(path)) Read(path, log);
        using (var fresh = File.Create(path + ".new"))
        {
            foreach (var (table, records) in kept)
            {
                // The highest id stays, with or without its record, so that nobody gets it a second time.
                var last = records.Keys.Max();
                foreach (var (id, record) in records)
                    if (record != null || id == last) Write(fresh, new Change(table, id, record));
            }
            fresh.Flush(flushToDisk: true);
        }
        File.Move(path + ".new", path, overwrite: true);
        file = new FileStream(path, FileMode.Append, FileAccess.Write, FileShare.Read, bufferSize: 0);
    }

    /// <summary>The records of one kind, from now on in the hands of the caller.</summary>
    public Table<T> Open<T>(string table) where T : class
    {
        kept.Remove(table, out var records);
        return new Table<T>(this, table, (records ?? []).ToDictionary(record => record.Key, record => record.Value?.Deserialize<T>(json)));
    }

    public void Write(string table, long id, object? record) =>
        Write(file, new Change(table, id, record == null ? null : JsonSerializer.SerializeToElement(record, json)));

    public void Dispose()
    {
        file.Dispose();
        claim.Dispose();
    }

    // A line begins with its line feed, so that one that was cut short spoils none after it.
    static void Write(FileStream to, Change change) => to.Write([(byte)'\n', .. JsonSerializer.SerializeToUtf8Bytes(change, json)]);

    void Read(string path, Action<string> log)
    {
        var broken = 0;
        foreach (var line in File.ReadLines(path).Where(line => line != ""))
        {
            if (Parse(line) is not { Table: { } table } change)
            {
                broken++;
                continue;
            }
            if (!kept.TryGetValue(table, out var records)) kept[table] = records = [];
            records[change.Id] = change.Record;
        }
        if (broken == 0) return;
        File.Copy(path, path + ".broken", overwrite: true);
        log($"Left out what can't be read of {path}, lines: {broken}. They still stand in {path}.broken.");
    }

    static Change? Parse(string line)
    {
        try
        {
            return JsonSerializer.Deserialize<Change>(line, json);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    sealed record Change(string? Table, long Id, JsonElement? Record);
}
