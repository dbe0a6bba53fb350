using System.Globalization;

namespace Vorn.Engine;

enum TagKind
{
    Bold,
    Italic,
    Size,
    Color,
}

/// <summary>A rich-text tag.</summary>
/// <param name="End">Index after the tag's last character.</param>
readonly record struct Tag(TagKind Kind, bool Opens, int Start, int End, int Size, Color32 Color)
{
    public bool Matched { get; init; }
}

/// <summary>Parses the rich-text tags b, i, size= and color=. Unmatched or malformed tags stay plain text.</summary>
sealed class Markup
{
    static readonly (string Name, TagKind Kind)[] Names =
        [("b", TagKind.Bold), ("i", TagKind.Italic), ("size", TagKind.Size), ("color", TagKind.Color)];

    readonly List<Tag> tags = [];
    readonly List<int> open = [];

    public List<Tag> Tags => tags;

    public void Read(string text)
    {
        tags.Clear();
        open.Clear();
        for (var at = text.IndexOf('<'); at >= 0; at = text.IndexOf('<', at + 1))
        {
            var length = text.AsSpan(at).IndexOf('>') + 1;
            if (length == 0) break;
            if (!TryRead(text.AsSpan(at + 1, length - 2), out var tag)) continue;
            tag = tag with { Start = at, End = at + length };
            if (tag.Opens) Open(tag);
            else Close(tag);
        }
        tags.RemoveAll(static tag => !tag.Matched);
    }

    void Open(Tag tag)
    {
        open.Add(tags.Count);
        tags.Add(tag);
    }

    void Close(Tag tag)
    {
        var level = open.Count - 1;
        while (level >= 0 && tags[open[level]].Kind != tag.Kind) level--;
        if (level < 0) return;
        tags[open[level]] = tags[open[level]] with { Matched = true };
        tags.Add(tag with { Matched = true });
        // Inner tags that are still open can no longer be matched.
        open.RemoveRange(level, open.Count - level);
    }

    static bool TryRead(ReadOnlySpan<char> inside, out Tag tag)
    {
        tag = default;
        var closes = inside is ['/', ..];
        if (closes) inside = inside[1..];
        var equalsIndex = inside.IndexOf('=');
        var name = equalsIndex < 0 ? inside : inside[..equalsIndex];
        foreach (var known in Names)
        {
            if (!name.SequenceEqual(known.Name)) continue;
            tag = new Tag { Kind = known.Kind, Opens = !closes };
            var hasValue = !closes && known.Kind is TagKind.Size or TagKind.Color;
            if (!hasValue) return equalsIndex < 0;
            return equalsIndex > 0 && TryReadValue(inside[(equalsIndex + 1)..], ref tag);
        }
        return false;
    }

    static bool TryReadValue(ReadOnlySpan<char> value, ref Tag tag)
    {
        if (value is ['\'', .. var quoted, '\'']) value = quoted;
        if (tag.Kind == TagKind.Size)
        {
            var read = int.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out var size);
            tag = tag with { Size = size };
            return read;
        }
        var parsed = HtmlColor.TryParse(value, out var color);
        tag = tag with { Color = color };
        return parsed;
    }
}
