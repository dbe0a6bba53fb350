using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text.Json;
using Vorn.Engine;
using Vorn.Protocol;

namespace Vorn.Packing;

/// <summary>
/// A configuration table, in a file named after its row class in lower case. The file is an array of rows; the first row
/// names the columns and the first column is the key. A column named "model -> modelinfoecont" holds keys of that table,
/// one named "nameid -> texts" the keys of texts, and one named "name -> fx/go" the names of assets in that folder.
/// </summary>
sealed class Table(Source source, TableCatalog tables, TextCatalog texts) : Output($"{source.Id}.bytes", [source])
{
    public const string Kind = "table.json", Folder = "exlfile/";

    const string TextsTarget = "texts";

    public override IEnumerable<Source> Dependencies =>
        Targets.Select(target => tables.Find(target)?.Source).OfType<Source>()
            .Concat(Targets.Contains(TextsTarget) ? texts.Sources : []);

    public override bool HasReferences => Targets.Any(IsFolder);

    IEnumerable<string> Targets =>
        (tables.Find(Name)?.Columns ?? []).Select(static column => column.Target).OfType<string>().Distinct();

    string Name => Sources[0].Name;

    public override byte[] Build(PackContext context)
    {
        var type = typeof(Message).Assembly.GetType($"CusProtobuf.{Name}_Assemble", throwOnError: false, ignoreCase: true);
        if (type == null) throw new SourceException($"There is no table '{Name}'.");
        var table = (Message)Activator.CreateInstance(type)!;
        var rows = (IList)type.GetProperties().Single(static member => member.PropertyType.IsGenericType).GetValue(table)!;
        context.ReadJson(Sources[0], (input, root) => ReadRows(input, root, rows));
        return MessageCodec.Encode(table);
    }

    static bool IsFolder(string target) => target.Contains('/');

    void ReadRows(AssetInput input, JsonElement root, IList rows)
    {
        var type = rows.GetType().GetGenericArguments()[0];
        var columns = new List<Column>();
        foreach (var name in root.EnumerateArray().Take(1).SelectMany(static names => names.EnumerateArray()))
        {
            input.Try(name, () => columns.Add(FindColumn(type, ColumnHeader.Parse(name))));
        }
        // With an invalid header, errors in the rows would only be noise.
        if (input.Problems.Count > 0) return;
        foreach (var line in root.EnumerateArray().Skip(1))
        {
            var row = Activator.CreateInstance(type)!;
            rows.Add(row);
            foreach (var (index, cell) in line.EnumerateArray().Index())
            {
                input.Try(cell, () => ReadCell(input, cell, row, columns.ElementAtOrDefault(index)));
            }
        }
    }

    Column FindColumn(Type type, ColumnHeader header)
    {
        var member = type.GetProperty(header.Name) ?? throw new SourceException($"A {type.Name} has no '{header.Name}'.");
        return header.Target switch
        {
            null => new Column(member),
            TextsTarget => new Column(member, IsText: true),
            var folder when IsFolder(folder) => new Column(member, Folder: folder),
            var table => new Column(member, tables.Find(table) ?? throw new SourceException($"There is no table '{table}'.")),
        };
    }

    void ReadCell(AssetInput input, JsonElement cell, object row, Column? column)
    {
        if (column == null) throw new SourceException("There is no column for it.");
        if (cell.ValueKind == JsonValueKind.Null) return;
        var type = column.Member.PropertyType;
        var value = column.IsText
            ? Convert.ChangeType(texts.Require(cell.ToString()), type, CultureInfo.InvariantCulture)
            : input.Get(cell, type);
        column.Member.SetValue(row, value);
        if (column.Target != null) RequireKeys(column.Target, cell.ToString());
        if (column.Folder != null && value is not "") input.Find($"{column.Folder}/{value}", typeof(EngineObject));
    }

    /// <param name="cell">Every number in it must be a key of the table, or 0 for no reference.</param>
    static void RequireKeys(TableText table, string cell)
    {
        if (TableRow.IdsIn(cell).FirstOrDefault(id => id != "0" && !table.Keys.Contains(id)) is { } missing)
        {
            throw new SourceException($"'{table.Source.Name}' has no {missing}.");
        }
    }

    /// <param name="Target">The table that the column references, if any.</param>
    /// <param name="Folder">The folder of the assets that the column names, if any.</param>
    sealed record Column(PropertyInfo Member, TableText? Target = null, bool IsText = false, string? Folder = null);
}
