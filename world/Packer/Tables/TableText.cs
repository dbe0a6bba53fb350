using System.Text.Json;

namespace Vorn.Packing;

/// <summary>A column's header: "NAME", or "NAME -> TARGET" if its cells refer to something.</summary>
readonly record struct ColumnHeader(string Name, string? Target)
{
    public static ColumnHeader Parse(JsonElement cell) =>
        cell.ToString().Split(" -> ", 2) is [var name, var target] ? new(name, target) : new(cell.ToString(), null);
}

/// <summary>A table source with its cells as text, against which other sources are checked.</summary>
sealed class TableText
{
    readonly HashSet<string> keys = [];

    public TableText(Source source)
    {
        Source = source;
        using var json = new LocatedJson(source);
        var lines = Items(json.Root);
        Columns = [.. lines.Take(1).SelectMany(Items).Select(ColumnHeader.Parse)];
        foreach (var line in lines.Skip(1))
        {
            var cells = Items(line).ConvertAll(static cell => cell.ToString());
            if (cells is [var key, ..] && !keys.Add(key)) throw json.Error(line, $"An earlier row has the key {key}.");
            var byColumn = Columns.Select(static column => column.Name).Zip(cells).ToDictionary();
            Rows.Add(new TableRow(source, json.PositionOf(line).Line, byColumn));
        }

        List<JsonElement> Items(JsonElement array) =>
            array.ValueKind == JsonValueKind.Array ? [.. array.EnumerateArray()] : throw json.Error(array, "Expected an array.");
    }

    public Source Source { get; }

    public IReadOnlyList<ColumnHeader> Columns { get; }

    public List<TableRow> Rows { get; } = [];

    /// <summary>The values of the first column.</summary>
    public IReadOnlySet<string> Keys => keys;
}
