namespace Vorn.Server;

/// <summary>
/// The records of one kind. They are replaced, never changed, so that no change can miss the journal. Belongs to the
/// world thread.
/// </summary>
sealed class Table<T>(Journal journal, string name, Dictionary<long, T?> records) where T : class
{
    long last = records.Keys.DefaultIfEmpty().Max();

    public IEnumerable<T> All => records.Values.OfType<T>();

    public T? Find(long id) => records.GetValueOrDefault(id);

    /// <param name="make">Gets the id of the new record, which no record has had before.</param>
    public T Add(Func<long, T> make)
    {
        var record = make(last + 1);
        Put(last + 1, record);
        last++;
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
