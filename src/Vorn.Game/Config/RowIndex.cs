namespace Vorn.Core;

/// <summary>
/// Indexes rows by id, preserving file order. Each table chooses how duplicate ids are resolved.
/// </summary>
static class RowIndex
{
    /// <summary>For ids that should be unique: the first row wins and duplicates are logged.</summary>
    public static OrderedDictionary<TKey, TRow> ById<TKey, TRow>(this List<TRow> rows, Func<TRow, TKey> id)
        where TKey : notnull
    {
        var index = new OrderedDictionary<TKey, TRow>(rows.Count);
        foreach (var row in rows)
        {
            if (!index.TryAdd(id(row), row)) CustomDebug.LogError($"Duplicate {typeof(TRow).Name} id {id(row)}.");
        }
        return index;
    }

    public static OrderedDictionary<TKey, TRow> FirstById<TKey, TRow>(this List<TRow> rows, Func<TRow, TKey> id)
        where TKey : notnull
    {
        var index = new OrderedDictionary<TKey, TRow>(rows.Count);
        foreach (var row in rows) index.TryAdd(id(row), row);
        return index;
    }

    /// <summary>The last row with an id wins, but keeps the first row's position in the order.</summary>
    public static OrderedDictionary<TKey, TRow> LastById<TKey, TRow>(this List<TRow> rows, Func<TRow, TKey> id)
        where TKey : notnull
    {
        var index = new OrderedDictionary<TKey, TRow>(rows.Count);
        foreach (var row in rows) index[id(row)] = row;
        return index;
    }

    /// <summary>Returns the distinct, non-empty names.</summary>
    public static List<string> ToNames(this IEnumerable<string> names) =>
        names.Where(static name => name.Length > 0).Distinct().ToList();

    /// <returns>Null if there is no such row or the table is not loaded.</returns>
    public static TRow? Find<TKey, TRow>(this OrderedDictionary<TKey, TRow>? rows, TKey id)
        where TKey : notnull
        where TRow : class =>
        rows != null && rows.TryGetValue(id, out var row) ? row : null;
}
