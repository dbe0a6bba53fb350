namespace Vorn.Core;

/// <summary>
/// Handlers by key, in the order in which they were added; one that was added twice stands there twice. Whoever calls
/// the handlers of a key walks the list as it is at that moment: changes made meanwhile count from the next call on.
/// </summary>
sealed class HandlerTable<TKey, THandler> where TKey : notnull where THandler : Delegate
{
    readonly Dictionary<TKey, THandler[]> lists = [];

    public IEnumerable<THandler> All => lists.Values.SelectMany(static list => list);

    /// <summary>Never written to again, so it can be walked while handlers come and go.</summary>
    public ReadOnlySpan<THandler> this[TKey key] => lists.GetValueOrDefault(key);

    public void Add(TKey key, THandler handler) => lists[key] = [.. this[key], handler];

    /// <summary>Takes out the last of the handlers that equal this one, if there is any.</summary>
    public void Remove(TKey key, THandler handler)
    {
        if (!lists.TryGetValue(key, out var list)) return;
        var place = Array.FindLastIndex(list, known => Same(known, handler));
        if (place < 0) return;
        if (list.Length == 1) lists.Remove(key);
        else lists[key] = [.. list[..place], .. list[(place + 1)..]];
    }

    public void Clear() => lists.Clear();

    /// <summary>
    /// The same method on the same object. Two wrappings of one script function are two objects that call themselves
    /// equal, so the objects are asked.
    /// </summary>
    static bool Same(Delegate a, Delegate b) =>
        a.Equals(b) || (a.Target != null && a.Target.Equals(b.Target) && a.Method == b.Method);
}
