using System.Globalization;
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

    /// <summary>An id that is too large reads as -1, which no row has.</summary>
    public List<int> Ids(string column) =>
        [.. IdsIn(Text(column)).Select(static id => int.TryParse(id, CultureInfo.InvariantCulture, out var value) ? value : -1)];

    /// <summary>Returns the ids in a list cell such as "[[1_2],[3]]".</summary>
    public static IEnumerable<string> IdsIn(string cell) => Digits().Matches(cell).Select(static match => match.Value);

    public SourceException Error(string text) => new(text, line) { Path = source.Origin };

    public Problem ToProblem(string text) => Error(text).ToProblem(source);

    [GeneratedRegex(@"\d+")]
    private static partial Regex Digits();
}
