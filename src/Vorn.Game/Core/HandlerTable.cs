namespace Vorn.Core;

/// <summary>
/// Handler lists by key, in insertion order; duplicates are allowed. The lists are copy-on-write, so changes made during
/// a dispatch take effect from the next dispatch.
/// </summary>
sealed class HandlerTable<TKey, THandler> where TKey : notnull where THandler : Delegate
{
    readonly Dictionary<TKey, THandler[]> lists = [];

    /// <summary>An immutable snapshot, safe to iterate while handlers are added or removed.</summary>
    public ReadOnlySpan<THandler> this[TKey key] => lists.GetValueOrDefault(key);

    public void Add(TKey key, THandler handler) => lists[key] = [.. this[key], handler];

    /// <summary>Removes the last matching handler, if any.</summary>
    public void Remove(TKey key, THandler handler)
    {
        if (!lists.TryGetValue(key, out var list)) return;
        var index = Array.FindLastIndex(list, existing => Same(existing, handler));
        if (index < 0) return;
        if (list.Length == 1) lists.Remove(key);
        else lists[key] = [.. list[..index], .. list[(index + 1)..]];
    }

    public void Clear() => lists.Clear();

    /// <summary>
    /// Whether both call the same method on the same target. Targets are compared with Equals, because two wrappers of one
    /// Lua function are distinct but equal objects.
    /// </summary>
    static bool Same(Delegate a, Delegate b) =>
        a.Equals(b) || (a.Target != null && a.Target.Equals(b.Target) && a.Method == b.Method);
}
