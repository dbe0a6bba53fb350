using System.Globalization;

namespace Vorn.Packing;

/// <summary>Checks the ids by which text sources refer to table rows.</summary>
sealed class TableKeys(SourceSet sources)
{
    readonly Dictionary<string, IReadOnlySet<string>?> tables = [];

    /// <returns>Null if there is no such table.</returns>
    public IReadOnlySet<string>? Find(string table)
    {
        if (tables.TryGetValue(table, out var keys)) return keys;
        return tables[table] = sources.Find(Table.Folder + table, Table.Kind) is { } source ? Table.KeysOf(source) : null;
    }

    public int Read(WordReader words, string table)
    {
        var id = words.Integer(min: 1);
        var keys = Find(table) ?? throw words.Error($"There is no table '{table}'.");
        return keys.Contains(id.ToString(CultureInfo.InvariantCulture)) ? id : throw words.Error($"'{table}' has no {id}.");
    }
}
