namespace Vorn.Server;

/// <summary>A dictionary whose entries expire a fixed time after they are stored. World thread only.</summary>
sealed class ExpiringMap<T>(TimeProvider time, TimeSpan lifetime)
{
    readonly Dictionary<string, (T Value, DateTimeOffset End)> entries = [];

    /// <summary>One for each call of <see cref="Put"/>. In order, so that no call has to search all entries.</summary>
    readonly Queue<(string Key, DateTimeOffset End)> ends = [];

    public T? Find(string key) => entries.TryGetValue(key, out var entry) && entry.End > time.GetUtcNow() ? entry.Value : default;

    public void Put(string key, T value)
    {
        var now = time.GetUtcNow();
        while (ends.TryPeek(out var oldest) && oldest.End <= now)
        {
            ends.Dequeue();
            if (entries.TryGetValue(oldest.Key, out var entry) && entry.End <= now) entries.Remove(oldest.Key);
        }
        entries[key] = (value, now + lifetime);
        ends.Enqueue((key, now + lifetime));
    }

    public void Remove(string key) => entries.Remove(key);
}
