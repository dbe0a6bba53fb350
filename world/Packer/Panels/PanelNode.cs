using System.Numerics;
using System.Text.Json.Nodes;

namespace Vorn.Packing;

/// <summary>An element in the hierarchy of its panel. Places the copies of a repeated element, and derives their ids.</summary>
sealed class PanelNode
{
    readonly string name;
    readonly PanelElement element;
    readonly PanelNode? parent;
    readonly int order;

    /// <summary>What the copies' ids add to the name, such as "_titles" or "_2", and their offsets.</summary>
    readonly List<(string Suffix, Vector2 Offset)> copies;

    int childCount;
    float growth;

    public PanelNode(string name, PanelElement element, PanelNode? parent)
    {
        this.name = name;
        this.element = element;
        this.parent = parent;
        copies = element.Positions == null
            ? PlaceInGrid()
            : [.. element.Positions.Select(static copy => ($"_{copy.Key}", new Vector2(copy.Value)))];
        if (parent == null) return;
        order = parent.childCount;
        parent.childCount += copies.Count;
        if (parent.element.Grows && element.Rows != null) parent.growth += (element.Rows.Count * Pitch.Y) - element.Gap;
    }

    /// <summary>The suffixes of all copies: an element is repeated in each copy of its parent.</summary>
    IEnumerable<string> Suffixes =>
        parent == null ? [""] : parent.Suffixes.SelectMany(_ => copies, static (outer, copy) => outer + copy.Suffix);

    /// <summary>The distance from one column and row to the next.</summary>
    Vector2 Pitch => (new Vector2(element.Size) * element.Scale) + new Vector2(element.Gap);

    /// <summary>Creates the parent of the elements that have none.</summary>
    public static PanelNode CreateScreen() => new("", new PanelElement { Type = "" }, parent: null);

    /// <summary>Describes all copies. Call it once all children exist, because their rows may add to the height.</summary>
    public IEnumerable<JsonObject> Describe()
    {
        foreach (var outer in parent!.Suffixes)
        {
            foreach (var (index, (suffix, offset)) in copies.Index())
            {
                var position = new Vector2(element.At) + offset;
                yield return element.Describe(name + outer + suffix, parent.name + outer, order + index, position, growth);
            }
        }
    }

    /// <summary>Places the copies row by row. Their common bounds are aligned as those of a single element would be.</summary>
    List<(string Suffix, Vector2 Offset)> PlaceInGrid()
    {
        var rows = element.Rows?.Count ?? 1;
        var columns = element.Columns?.Count ?? 1;
        var pivot = new Vector2(element.Anchors.Pivot);
        var first = new Vector2((1 - columns) * pivot.X, (rows - 1) * (1 - pivot.Y));
        return
        [
            .. SuffixesInGrid(rows * columns)
                .Select((suffix, i) => (suffix, (first + new Vector2(i % columns, -(i / columns))) * Pitch)),
        ];
    }

    IEnumerable<string> SuffixesInGrid(int count)
    {
        if (element is { Rows: null, Columns: null }) return [""];
        var names = element.Rows?.Names ?? element.Columns?.Names;
        if (names == null) return Enumerable.Range(1, count).Select(static number => $"_{number}");
        if (names.Length != count) throw new SourceException("A grid can't have names.");
        return names.Select(static name => $"_{name}");
    }
}
