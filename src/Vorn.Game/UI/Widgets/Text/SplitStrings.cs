namespace Vorn.UI;

public enum SplitStringType
{
    Normal,
    Emoji,
    Link,
    StringAttr,
}

/// <summary>A piece of a text with emoji and links.</summary>
public abstract class BaseSplitString(SplitStringType type)
{
    public SplitStringType type { get; } = type;

    /// <summary>What it puts into the text that is laid out.</summary>
    public string content { get; protected init; } = "";

    /// <summary>Of the content; emoji and links tell it.</summary>
    public int length { get; protected init; }

    /// <summary>Its first vertex: each character of the text that is laid out has four.</summary>
    public int beginIndex { get; internal set; }

    /// <summary>The lower right vertex of its last character, and of a link the lower left one.</summary>
    public int endIndex { get; internal set; }

    /// <summary>How much room it takes on a line, in letters.</summary>
    public int byteCount { get; protected init; }

    /// <summary>In the text that is laid out.</summary>
    internal int FirstCharacter => beginIndex / 4;

    /// <summary>Letters count 1. Characters beyond ASCII count 2, and so does the question mark.</summary>
    public static int GetStringByteCount(string str)
    {
        var count = str.Length;
        foreach (var character in str) count += character == '?' || !char.IsAscii(character) ? 1 : 0;
        return count;
    }

    public static bool CompareChar(string str, int index, char c) => index >= 0 && index < str.Length && str[index] == c;
}

public sealed class NormalSplitString : BaseSplitString
{
    internal NormalSplitString(string text) : base(SplitStringType.Normal) =>
        (content, byteCount) = (text, GetStringByteCount(text));
}

/// <summary>Markup that the text itself understands, such as a colour.</summary>
public sealed class AttrSplitString : BaseSplitString
{
    internal AttrSplitString(string tagStr) : base(SplitStringType.StringAttr) => content = tagStr;

    public static bool isAttrStr(string str, int beginIndex, out string? tagStr)
    {
        var end = CompareChar(str, beginIndex, '<') ? str.IndexOf('>', beginIndex) : -1;
        tagStr = end < 0 ? null : str[beginIndex..(end + 1)];
        return tagStr != null;
    }
}
