using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text.Json;
using System.Text.RegularExpressions;
using Vorn.Engine;
using Vorn.Protocol;

namespace Vorn.Packing;

/// <summary>
/// A configuration table, in a file named after its row class in lower case. The file is an array of rows; the first row
/// names the columns and the first column is the key. A column named "model -> modelinfoecont" holds keys of that table,
/// one named "nameid -> texts" the keys of texts, and one named "name -> fx/go" the names of assets in that folder.
/// </summary>
sealed partial class Table : Output
{
    public const string Kind = "table.json", Folder = "exlfile/";

    const string Arrow = " -> ", TextsTarget = "texts";

    readonly Source source;
    readonly IReadOnlyDictionary<string, Table> tables;
    readonly TextCatalog texts;
    readonly Lazy<Outline> outline;

    /// <param name="tables">All tables by name. Must be complete before the first table is built.</param>
    public Table(Source source, IReadOnlyDictionary<string, Table> tables, TextCatalog texts)
        : base($"{source.Id}.bytes", [source])
    {
        this.source = source;
        this.tables = tables;
        this.texts = texts;
        outline = new Lazy<Outline>(() => Outline.Read(source));
    }

    public override IEnumerable<Source> Dependencies =>
        outline.Value.Targets.Select(name => tables.GetValueOrDefault(name)?.source).OfType<Source>()
            .Concat(outline.Value.Targets.Contains(TextsTarget) ? texts.Sources : []);

    public override bool HasReferences => outline.Value.Targets.Any(IsFolder);

    /// <summary>Returns the values of a table's first column, as text.</summary>
    public static IReadOnlySet<string> KeysOf(Source source) => Outline.Read(source).Keys;

    public override byte[] Build(PackContext context)
    {
        var type = typeof(Message).Assembly.GetType($"CusProtobuf.{source.Name}_Assemble", throwOnError: false, ignoreCase: true);
        if (type == null) throw new SourceException($"There is no table '{source.Name}'.");
        var table = (Message)Activator.CreateInstance(type)!;
        var rows = (IList)type.GetProperties().Single(static member => member.PropertyType.IsGenericType).GetValue(table)!;
        context.ReadJson(source, (input, root) => ReadRows(input, root, rows));
        return MessageCodec.Encode(table);
    }

    [GeneratedRegex(@"\d+")]
    private static partial Regex Numbers();

    static bool IsFolder(string target) => target.Contains('/');

    void ReadRows(AssetInput input, JsonElement root, IList rows)
    {
        var type = rows.GetType().GetGenericArguments()[0];
        var columns = new List<Column>();
        foreach (var name in root.EnumerateArray().Take(1).SelectMany(static names => names.EnumerateArray()))
        {
            input.Try(name, () => columns.Add(FindColumn(type, name.GetString() ?? "")));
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

    Column FindColumn(Type type, string text)
    {
        var parts = text.Split(Arrow);
        var member = type.GetProperty(parts[0]) ?? throw new SourceException($"A {type.Name} has no '{parts[0]}'.");
        if (parts.Length == 1) return new Column(member, null);
        if (parts[1] == TextsTarget) return new Column(member, null, IsText: true);
        if (IsFolder(parts[1])) return new Column(member, null, Folder: parts[1]);
        var target = tables.GetValueOrDefault(parts[1]) ?? throw new SourceException($"There is no table '{parts[1]}'.");
        return new Column(member, target);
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
        column.Target?.CheckKeysExist(cell.ToString());
        if (column.Folder != null && value is not "") input.Find($"{column.Folder}/{value}", typeof(EngineObject));
    }

    /// <param name="numbers">Text in which every number must be a key of this table, or 0 for no reference.</param>
    void CheckKeysExist(string numbers)
    {
        foreach (var number in Numbers().Matches(numbers).Select(static match => match.Value))
        {
            if (number == "0" || outline.Value.Keys.Contains(number)) continue;
            throw new SourceException($"'{source.Name}' has no {number}.");
        }
    }

    /// <param name="Target">The table that the column references, if any.</param>
    /// <param name="Folder">The folder of the assets that the column names, if any.</param>
    sealed record Column(PropertyInfo Member, Table? Target, bool IsText = false, string? Folder = null);

    /// <summary>The parts of a table needed to check references between tables.</summary>
    /// <param name="Targets">The names of the tables that this table references.</param>
    /// <param name="Keys">The values of the first column.</param>
    sealed record Outline(HashSet<string> Targets, HashSet<string> Keys)
    {
        public static Outline Read(Source source)
        {
            try
            {
                using var json = JsonDocument.Parse(JsonSource.ToStrictJson(source));
                var lines = json.RootElement.EnumerateArray().Select(static line => line.EnumerateArray().ToList()).ToList();
                var names = lines.Take(1).SelectMany(static names => names).Select(static name => name.ToString().Split(Arrow));
                return new Outline(
                    [.. names.Where(static parts => parts.Length > 1).Select(static parts => parts[1])],
                    [.. lines.Skip(1).Where(static row => row.Count > 0).Select(static row => row[0].ToString())]);
            }
            catch (Exception e) when (e is JsonException or InvalidOperationException)
            {
                // The error is reported when the table itself is built.
                return new Outline([], []);
            }
        }
    }
}
