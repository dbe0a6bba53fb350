using System.Text;

namespace Vorn.UI;

/// <summary>
/// Splits a text into plain, markup, emoji and link segments, and builds the string to lay out. The input may come from other
/// players, so any malformed tag is treated as plain text.
/// </summary>
/// <param name="groupOf">Looks up an emoji's sprites by tag.</param>
sealed class InlineMarkup(Func<string, SpriteInfoGroup?> groupOf)
{
    readonly StringBuilder output = new();

    public List<BaseSplitString> splitList { get; } = [];

    /// <summary>True if the text contains emoji or links.</summary>
    public bool isSupportImageText { get; private set; }

    /// <summary>True if the text contains animated emoji.</summary>
    public bool isSupportEmoji { get; private set; }

    /// <summary>Line width in half-width characters; 0 for no limit. An emoji that does not fit starts a new line.</summary>
    public int charNumInLine { get; set; }

    /// <inheritdoc cref="EmojiSplitString(string, Func{string, SpriteInfoGroup?}, float?)"/>
    public float? emojiSize { get; set; }

    /// <summary>Underline colour: the last markup value directly before a link. Carries over to later texts.</summary>
    public string? lineColorStr { get; private set; }

    public void SplitString2StrType(string content)
    {
        splitList.Clear();
        isSupportImageText = isSupportEmoji = false;
        var (start, value) = (0, "");
        // Avoids quadratic time on a text with many unclosed "<".
        var lastTagEnd = content.LastIndexOf('>');
        for (var at = NextTagStart(content, 0); at >= 0; at = NextTagStart(content, at))
        {
            if (FindTag(content, at, lastTagEnd) is not { } tag)
            {
                at++;
                continue;
            }
            if (at > start) AddSplitString(content[start..at], SplitStringType.Normal);
            if (tag.Type == SplitStringType.Link && at > 0 && content[at - 1] == '>') lineColorStr = value;
            if (tag.Type == SplitStringType.StringAttr && tag.Text.Contains('='))
            {
                value = tag.Text[(tag.Text.IndexOf('=') + 1)..^1];
            }
            AddSplitString(tag.Text, tag.Type);
            start = at += tag.Text.Length;
        }
        if (start < content.Length) AddSplitString(content[start..], SplitStringType.Normal);
    }

    public void AddSplitString(string tagStr, SplitStringType type)
    {
        BaseSplitString segment = type switch
        {
            SplitStringType.Emoji => new EmojiSplitString(tagStr, groupOf, emojiSize),
            SplitStringType.Link => new LinkSplitString(tagStr, lineColorStr),
            SplitStringType.StringAttr => new AttrSplitString(tagStr),
            _ => new NormalSplitString(tagStr),
        };
        isSupportImageText |= segment is BaseMulSplitString;
        isSupportEmoji |= segment is EmojiSplitString { isAnim: true };
        splitList.Add(segment);
    }

    /// <summary>Returns the string to lay out, and sets each segment's vertex indices.</summary>
    public string CovertStrType2Str() // sic
    {
        output.Clear();
        var lineWidth = 0;
        foreach (var segment in splitList)
        {
            lineWidth += segment.byteCount;
            if (charNumInLine > 0 && lineWidth >= charNumInLine)
            {
                if (segment is EmojiSplitString)
                {
                    output.Append('\n');
                    lineWidth = segment.byteCount;
                }
                else
                {
                    lineWidth %= charNumInLine;
                }
            }
            segment.beginIndex = output.Length * 4;
            output.Append(segment.content);
            segment.endIndex = (output.Length * 4) - (segment is LinkSplitString ? 1 : 2);
        }
        return output.ToString();
    }

    /// <summary>Returns the indices at both ends of each emoji, where a line may break; null if there are no emoji.</summary>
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

    static int NextTagStart(string content, int start) => start < content.Length ? content.IndexOfAny(['[', '<'], start) : -1;

    static (SplitStringType Type, string Text)? FindTag(string content, int at, int lastTagEnd)
    {
        if (EmojiSplitString.isEmojiStr(content, at, out var tag)) return (SplitStringType.Emoji, tag!);
        if (LinkSplitString.isLinkStr(content, at, out tag)) return (SplitStringType.Link, tag!);
        return at < lastTagEnd && AttrSplitString.isAttrStr(content, at, out tag) ? (SplitStringType.StringAttr, tag!) : null;
    }
}
