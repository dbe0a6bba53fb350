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

    /// <summary>How many open tags there are of each <see cref="TagKind"/>.</summary>
    readonly int[] openCounts = new int[Names.Length];

    public List<Tag> Tags => tags;

    /// <summary>Takes linear time for any text, since texts may come from other players.</summary>
    public void Read(string text)
    {
        tags.Clear();
        open.Clear();
        Array.Clear(openCounts);
        var start = 0;
        for (var end = text.IndexOf('>'); end >= 0; end = text.IndexOf('>', start))
        {
            // No valid tag contains a "<", so only the last one can open it.
            var at = text.LastIndexOf('<', end, end - start + 1);
            start = end + 1;
            if (at < 0 || !TryRead(text.AsSpan(at + 1, end - at - 1), out var tag)) continue;
            tag = tag with { Start = at, End = start };
            if (tag.Opens) Open(tag);
            else Close(tag);
        }
        tags.RemoveAll(static tag => !tag.Matched);
    }

    void Open(Tag tag)
    {
        openCounts[(int)tag.Kind]++;
        open.Add(tags.Count);
        tags.Add(tag);
    }

    void Close(Tag tag)
    {
        if (openCounts[(int)tag.Kind] == 0) return;
        // Inner tags that are still open can no longer be matched.
        while (tags[open[^1]].Kind != tag.Kind) TakeInnermost();
        var opening = TakeInnermost();
        tags[opening] = tags[opening] with { Matched = true };
        tags.Add(tag with { Matched = true });
    }

    /// <returns>The index of the innermost open tag, which no longer counts as open.</returns>
    int TakeInnermost()
    {
        var index = open[^1];
        open.RemoveAt(open.Count - 1);
        openCounts[(int)tags[index].Kind]--;
        return index;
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
