using System.Globalization;

namespace Vorn.Packing;

/// <summary>All table sources by name, each parsed once per pack.</summary>
sealed class TableCatalog
{
    readonly Dictionary<string, TableText> tables = [];

    /// <summary>Of two tables with one name the first counts; the second is reported when the outputs are planned.</summary>
    public void Add(Source source) => tables.TryAdd(source.Name, new TableText(source));

    public TableText? Find(string table) => tables.GetValueOrDefault(table);

    /// <summary>A table without a source has no rows.</summary>
    public List<TableRow> Rows(string table) => Find(table)?.Rows ?? [];

    /// <summary>Reads the id by which a text source refers to a row.</summary>
    public int ReadKey(WordReader words, string table)
    {
        var id = words.Integer(min: 1);
        var keys = Find(table)?.Keys ?? throw words.Error($"There is no table '{table}'.");
        return keys.Contains(id.ToString(CultureInfo.InvariantCulture)) ? id : throw words.Error($"'{table}' has no {id}.");
    }
}
