namespace Vorn.Server;

/// <summary>
/// The persistent records of one type. Records are replaced, never mutated, so every change goes through the journal.
/// World thread only.
/// </summary>
sealed class Table<T>(Journal journal, string name, Dictionary<long, T?> records) where T : class
{
    long lastId = records.Keys.DefaultIfEmpty().Max();

    public IEnumerable<T> All => records.Values.OfType<T>();

    public T? Find(long id) => records.GetValueOrDefault(id);

    /// <param name="make">Creates the record from its new id. Ids are never reused.</param>
    public T Add(Func<long, T> make)
    {
        var record = make(lastId + 1);
        Put(lastId + 1, record);
        lastId++;
        return record;
    }

    public void Put(long id, T record)
    {
        journal.Write(name, id, record);
        records[id] = record;
    }

    public void Remove(long id)
    {
        journal.Write(name, id, null);
        records.Remove(id);
    }
}
