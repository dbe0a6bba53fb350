using System.Globalization;
using System.Runtime.InteropServices;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Vorn.Packing;

/// <summary>One row of a table source. A missing cell reads as 0 or as empty text.</summary>
sealed partial class TableRow(Source source, int line, Dictionary<string, string> cells)
{
    public int Id => (int)Number("id");

    public string Text(string column) => cells.GetValueOrDefault(column, "");

    /// <summary>A cell of the wrong type is reported when the table itself is packed.</summary>
    public float Number(string column) =>
        float.TryParse(Text(column), CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>Returns the ids in a list cell such as "[[1_2],[3]]".</summary>
    public List<int> Ids(string column) =>
        [.. Digits().Matches(Text(column)).Select(static match => int.Parse(match.Value, CultureInfo.InvariantCulture))];

    public SourceException Error(string text) => new(text, line) { Path = source.Origin };

    public Problem ToProblem(string text) => Error(text).ToProblem(source);

    /// <summary>A table without a source has no rows.</summary>
    public static List<TableRow> ReadAll(SourceSet sources, string name)
    {
        if (sources.Find(Table.Folder + name, Table.Kind) is not { } source) return [];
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

    [GeneratedRegex(@"\d{1,9}")]
    private static partial Regex Digits();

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
