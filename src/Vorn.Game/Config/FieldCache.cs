/*
 * Keeps values in three nested dictionaries, so a lookup walks table id, row key and field name in
 * turn and fails at the first level that is missing. Set creates missing levels on the way down,
 * while the lookups leave the store unchanged. The static TryGet does the walk for the others and
 * accepts null tables.
 */
using System.Diagnostics.CodeAnalysis;

namespace Vorn.Core;

/// <summary>Caches table fields of one type by table id, row key and field name.</summary>
sealed class FieldCache<T>
{
    /// <summary>Null until the first field is cached.</summary>
    public Dictionary<uint, Dictionary<int, Dictionary<string, T>>>? Tables { get; private set; }

    public static bool TryGet(
        Dictionary<uint, Dictionary<int, Dictionary<string, T>>>? tables, uint table, int key, string name,
        [MaybeNullWhen(false)] out T value)
    {
        value = default;
        return tables != null && tables.TryGetValue(table, out var rows) && rows.TryGetValue(key, out var fields)
            && fields.TryGetValue(name, out value);
    }

    public bool TryGet(uint table, int key, string name, [MaybeNullWhen(false)] out T value) =>
        TryGet(Tables, table, key, name, out value);

    /// <summary>
    /// A missing field and a stored default look the same here, such as 0 for uint; TryGet tells
    /// them apart.
    /// </summary>
    public T? Get(uint table, int key, string name) => TryGet(table, key, name, out var value) ? value : default;

    public void Set(uint table, int key, string name, T value)
    {
        Tables ??= [];
        if (!Tables.TryGetValue(table, out var rows)) Tables[table] = rows = [];
        if (!rows.TryGetValue(key, out var fields)) rows[key] = fields = [];
        fields[name] = value;
    }
}
