namespace Vorn.Server;

/// <summary>Things that are forgotten some time after they were put here. Belongs to the world thread.</summary>
sealed class Expiring<T>(TimeProvider time, TimeSpan life)
{
    readonly Dictionary<string, (T Value, DateTimeOffset End)> things = [];

    public T? Find(string key) => things.TryGetValue(key, out var thing) && thing.End > time.GetUtcNow() ? thing.Value : default;

    public void Put(string key, T value)
    {
        var now = time.GetUtcNow();
        foreach (var (old, (_, end)) in things) if (end <= now) things.Remove(old);
        things[key] = (value, now + life);
    }

    public void Remove(string key) => things.Remove(key);
}
