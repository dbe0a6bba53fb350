using System.Globalization;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Vorn.Packing;

/// <summary>One row of a table source. A missing cell reads as 0 or as empty text.</summary>
sealed class TableRow(Source source, int line, Dictionary<string, string> cells)
{
    public int Id => (int)Number("id");

    public string Text(string column) => cells.GetValueOrDefault(column, "");

    /// <summary>A cell of the wrong type is reported when the table itself is packed.</summary>
    public float Number(string column) =>
        float.TryParse(Text(column), CultureInfo.InvariantCulture, out var number) ? number : 0;

    public SourceException Error(string text) => new(text, line) { Path = source.Origin };
}

/// <summary>The tables that maps are checked against. A table without a source has no rows.</summary>
sealed class MapTables(SourceSet sources)
{
    public const string MapTable = "dupconfigecontcs";

    public List<TableRow> Maps { get; } = Read(sources, MapTable);

    public List<TableRow> Monsters { get; } = Read(sources, "monsterecontcs");

    public List<TableRow> Snares { get; } = Read(sources, "snareecont");

    /// <summary>In metres per second.</summary>
    public float TopSpeed { get; } =
        Read(sources, "modelinfoecont").Select(static row => row.Number("speed") / 100).DefaultIfEmpty().Max();

    /// <summary>The virtual points that the patrol and grade tables send players to.</summary>
    public List<(TableRow Row, string Point)> PointReferences { get; } =
    [
        .. Read(sources, "patrolecont").Select(static row => (row, row.Text("virtualPointId"))),
        .. Read(sources, "graderangeecont")
            .SelectMany(static row => row.Text("pointId").Trim('[', ']').Split(',').Select(point => (row, point.Trim()))),
    ];

    static List<TableRow> Read(SourceSet sources, string name)
    {
        if (sources.Find($"exlfile/{name}", Table.Kind) is not { } source) return [];
        try
        {
            return Parse(source);
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            sources.Problems.Add(Problem.Describe(source, e));
            return [];
        }
    }

    static List<TableRow> Parse(Source source)
    {
        var text = JsonSource.ToStrictJson(source);
        using var json = JsonDocument.Parse(text);
        var lines = json.RootElement.EnumerateArray();
        var columns = lines.Take(1).SelectMany(static header => header.EnumerateArray())
            .Select(static name => name.ToString().Split(' ')[0]).ToList();
        return [.. lines.Skip(1).Select(row => new TableRow(
            source, LineOf(row), columns.Zip(row.EnumerateArray().Select(static cell => cell.ToString())).ToDictionary()))];

        int LineOf(JsonElement row)
        {
            text.AsSpan().Overlaps(JsonMarshal.GetRawUtf8Value(row), out var offset);
            return text.AsSpan(0, offset).Count((byte)'\n') + 1;
        }
    }
}
