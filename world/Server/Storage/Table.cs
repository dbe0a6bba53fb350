using System.Text.Json;

namespace Vorn.Server;

/// <summary>
/// The persistent records of one type: a database table of JSON documents by id, cached in full. Records are replaced, never
/// mutated, so every change reaches the database. World thread only.
/// </summary>
sealed class Table<T> where T : class
{
    readonly Database database;
    readonly string name;
    readonly Dictionary<long, T> records;

    /// <param name="name">Becomes part of the SQL text, so it must be a constant.</param>
    /// <exception cref="IOException">A record is damaged.</exception>
    public Table(Database database, string name)
    {
        this.database = database;
        this.name = name;
        // AUTOINCREMENT remembers the highest id even after its record is deleted.
        database.Execute($"CREATE TABLE IF NOT EXISTS {name} (id INTEGER PRIMARY KEY AUTOINCREMENT, record TEXT NOT NULL)");
        records = database.Query($"SELECT id, record FROM {name}", row => (row.GetInt64(0), Parse(row.GetString(1))))
            .ToDictionary();
    }

    public IEnumerable<T> All => records.Values;

    public T? Find(long id) => records.GetValueOrDefault(id);

    /// <param name="make">Creates the record from its new id. Ids are never reused.</param>
    public T Add(Func<long, T> make)
    {
        var used = database.Query("SELECT seq FROM sqlite_sequence WHERE name = $1", static row => row.GetInt64(0), name);
        var id = used.SingleOrDefault() + 1;
        var record = make(id);
        Put(id, record);
        return record;
    }

    public void Put(long id, T record)
    {
        database.Execute($"REPLACE INTO {name} VALUES ($1, $2)", id, JsonSerializer.Serialize(record, JsonSerializerOptions.Web));
        Cache(id, record);
    }

    public void Remove(long id)
    {
        database.Execute($"DELETE FROM {name} WHERE id = $1", id);
        Cache(id, null);
    }

    void Cache(long id, T? record)
    {
        var before = Find(id);
        database.OnRollback(() => Set(before));
        Set(record);

        void Set(T? value)
        {
            if (value is null) records.Remove(id);
            else records[id] = value;
        }
    }

    T Parse(string json)
    {
        try
        {
            return JsonSerializer.Deserialize<T>(json, JsonSerializerOptions.Web) ?? throw new JsonException("It is null.");
        }
        catch (JsonException e)
        {
            throw new IOException($"A record in the table '{name}' is damaged: {e.Message}", e);
        }
    }
}
