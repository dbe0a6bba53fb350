namespace Vorn.Core;

/// <summary>
/// Rows by their numbers, in the order of the file. Which row counts when several have the same number is up to each table.
/// </summary>
static class RowIndex
{
    /// <summary>For numbers that should be there once: the first row counts, others are logged.</summary>
    public static OrderedDictionary<TKey, TRow> ById<TKey, TRow>(this List<TRow> rows, Func<TRow, TKey> id)
        where TKey : notnull
    {
        var found = new OrderedDictionary<TKey, TRow>(rows.Count);
        foreach (var row in rows)
        {
            if (!found.TryAdd(id(row), row)) CustomDebug.LogError($"{typeof(TRow).Name} {id(row)} is there twice.");
        }
        return found;
    }

    public static OrderedDictionary<TKey, TRow> FirstById<TKey, TRow>(this List<TRow> rows, Func<TRow, TKey> id)
        where TKey : notnull
    {
        var found = new OrderedDictionary<TKey, TRow>(rows.Count);
        foreach (var row in rows) found.TryAdd(id(row), row);
        return found;
    }

    /// <summary>The last row of a number stands in the place of the first.</summary>
    public static OrderedDictionary<TKey, TRow> LastById<TKey, TRow>(this List<TRow> rows, Func<TRow, TKey> id)
        where TKey : notnull
    {
        var found = new OrderedDictionary<TKey, TRow>(rows.Count);
        foreach (var row in rows) found[id(row)] = row;
        return found;
    }

    /// <summary>Each name once, and no empty one.</summary>
    public static List<string> ToNames(this IEnumerable<string> names) =>
        names.Where(static name => name.Length > 0).Distinct().ToList();

    /// <returns>None without such a row, and before the table is loaded.</returns>
    public static TRow? Find<TKey, TRow>(this OrderedDictionary<TKey, TRow>? rows, TKey id)
        where TKey : notnull
        where TRow : class =>
        rows != null && rows.TryGetValue(id, out var row) ? row : null;
}
