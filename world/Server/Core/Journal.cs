using System.Text.Json;

namespace Vorn.Server;

/// <summary>
/// Persistent state: an append-only file with one line per change, where a record's last line wins. Each line is written before
/// the change is applied, so killing the server loses nothing that a client has seen; a power cut may lose the latest changes.
/// The file is compacted on every start.
/// </summary>
sealed class Journal : IDisposable
{
    static readonly JsonSerializerOptions json = new(JsonSerializerDefaults.Web);

    readonly Dictionary<string, Dictionary<long, JsonElement?>> tables = [];
    readonly FileStream lockFile;
    readonly FileStream file;

    /// <exception cref="IOException">Another server is using the folder, or the folder isn't writable.</exception>
    public Journal(string folder, Action<string> log)
    {
        lockFile = new FileStream(Path.Combine(folder, "in-use"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        var path = Path.Combine(folder, "journal");
        if (File.Exists(path)) Read(path, log);
        using (var fresh = File.Create(path + ".new"))
        {
            foreach (var (table, records) in tables)
            {
                // Keep the highest id even if its record was deleted, so that ids are never reused.
                var last = records.Keys.Max();
                foreach (var (id, record) in records)
                    if (record != null || id == last) Write(fresh, new Change(table, id, record));
            }
            fresh.Flush(flushToDisk: true);
        }
        File.Move(path + ".new", path, overwrite: true);
        file = new FileStream(path, FileMode.Append, FileAccess.Write, FileShare.Read, bufferSize: 0);
    }

    /// <summary>Hands a table's loaded records over to the caller. Call once per table.</summary>
    public Table<T> Open<T>(string table) where T : class
    {
        tables.Remove(table, out var records);
        var loaded = (records ?? []).ToDictionary(record => record.Key, record => record.Value?.Deserialize<T>(json));
        return new Table<T>(this, table, loaded);
    }

    public void Write(string table, long id, object? record) =>
        Write(file, new Change(table, id, record == null ? null : JsonSerializer.SerializeToElement(record, json)));

    public void Dispose()
    {
        file.Dispose();
        lockFile.Dispose();
    }

    // The line feed is written first, so that a truncated line can't corrupt the next one.
    static void Write(FileStream to, Change change) =>
        to.Write([(byte)'\n', .. JsonSerializer.SerializeToUtf8Bytes(change, json)]);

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
            if (!tables.TryGetValue(table, out var records)) tables[table] = records = [];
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
