namespace Vorn.Server;

/// <summary>A dictionary whose entries expire a fixed time after they are stored. World thread only.</summary>
sealed class ExpiringMap<T>(TimeProvider time, TimeSpan lifetime)
{
    readonly Dictionary<string, (T Value, DateTimeOffset End)> entries = [];

    public T? Find(string key) => entries.TryGetValue(key, out var entry) && entry.End > time.GetUtcNow() ? entry.Value : default;

    public void Put(string key, T value)
    {
        var now = time.GetUtcNow();
        foreach (var (old, (_, end)) in entries) if (end <= now) entries.Remove(old);
        entries[key] = (value, now + lifetime);
    }

    public void Remove(string key) => entries.Remove(key);
}
