using System.Text;

namespace Vorn.UI;

/// <summary>
/// Cuts a text into plain pieces, markup, emoji and links, and makes of them the text that is laid out. Texts come from other
/// players, too: whatever isn't a proper tag is plain text.
/// </summary>
/// <param name="groupOf">Finds the pictures of an emoji by its tag.</param>
sealed class InlineMarkup(Func<string, SpriteInfoGroup?> groupOf)
{
    readonly StringBuilder output = new();

    public List<BaseSplitString> splitList { get; } = [];

    /// <summary>It has emoji or links.</summary>
    public bool isSupportImageText { get; private set; }

    /// <summary>It has emoji that move.</summary>
    public bool isSupportEmoji { get; private set; }

    /// <summary>How wide a line is, in letters; 0 for no limit. An emoji that wouldn't fit in begins a new one.</summary>
    public int charNumInLine { get; set; }

    /// <inheritdoc cref="EmojiSplitString(string, Func{string, SpriteInfoGroup?}, float?)"/>
    public float? emojiSize { get; set; }

    /// <summary>Of the underlines to come: the last markup value right before a link. Later texts begin with it.</summary>
    public string? lineColorStr { get; private set; }

    public void SplitString2StrType(string content)
    {
        splitList.Clear();
        isSupportImageText = isSupportEmoji = false;
        var (start, value) = (0, "");
        // Without it, a text of many "<" would be searched to its end for each of them.
        var lastTagEnd = content.LastIndexOf('>');
        for (var at = NextMark(content, 0); at >= 0; at = NextMark(content, at))
        {
            if (FindTag(content, at, lastTagEnd) is not { } tag)
            {
                at++;
                continue;
            }
            if (at > start) AddSplitString(content[start..at], SplitStringType.Normal);
            if (tag.Type == SplitStringType.Link && at > 0 && content[at - 1] == '>') lineColorStr = value;
            if (tag.Type == SplitStringType.StringAttr && tag.Text.Contains('=')) value = tag.Text[(tag.Text.IndexOf('=') + 1)..^1];
            AddSplitString(tag.Text, tag.Type);
            start = at += tag.Text.Length;
        }
        if (start < content.Length) AddSplitString(content[start..], SplitStringType.Normal);
    }

    public void AddSplitString(string tagStr, SplitStringType type)
    {
        BaseSplitString piece = type switch
        {
            SplitStringType.Emoji => new EmojiSplitString(tagStr, groupOf, emojiSize),
            SplitStringType.Link => new LinkSplitString(tagStr, lineColorStr),
            SplitStringType.StringAttr => new AttrSplitString(tagStr),
            _ => new NormalSplitString(tagStr),
        };
        isSupportImageText |= piece is BaseMulSplitString;
        isSupportEmoji |= piece is EmojiSplitString { isAnim: true };
        splitList.Add(piece);
    }

    /// <summary>The text that is laid out. The pieces learn where they stand in it.</summary>
    public string CovertStrType2Str() // sic
    {
        output.Clear();
        var lineWidth = 0;
        foreach (var piece in splitList)
        {
            lineWidth += piece.byteCount;
            if (charNumInLine > 0 && lineWidth >= charNumInLine)
            {
                if (piece is EmojiSplitString)
                {
                    output.Append('\n');
                    lineWidth = piece.byteCount;
                }
                else
                {
                    lineWidth %= charNumInLine;
                }
            }
            piece.beginIndex = output.Length * 4;
            output.Append(piece.content);
            piece.endIndex = (output.Length * 4) - (piece is LinkSplitString ? 1 : 2);
        }
        return output.ToString();
    }

    /// <summary>The characters before which a line may break: those at either end of an emoji. None without emoji.</summary>
    public int[]? FindBreaks()
    {
        var breaks = new List<int>();
        foreach (var emoji in splitList.OfType<EmojiSplitString>())
        {
            breaks.Add(emoji.FirstCharacter);
            breaks.Add(emoji.FirstCharacter + emoji.length);
        }
        return breaks.Count > 0 ? [.. breaks] : null;
    }

    static int NextMark(string content, int start) => start < content.Length ? content.IndexOfAny(['[', '<'], start) : -1;

    static (SplitStringType Type, string Text)? FindTag(string content, int at, int lastTagEnd)
    {
        if (EmojiSplitString.isEmojiStr(content, at, out var tag)) return (SplitStringType.Emoji, tag!);
        if (LinkSplitString.isLinkStr(content, at, out tag)) return (SplitStringType.Link, tag!);
        return at < lastTagEnd && AttrSplitString.isAttrStr(content, at, out tag) ? (SplitStringType.StringAttr, tag!) : null;
    }
}
