namespace Vorn.UI;

public enum SplitStringType
{
    Normal,
    Emoji,
    Link,
    StringAttr,
}

/// <summary>A parsed segment of a text with emoji and links.</summary>
public abstract class BaseSplitString(SplitStringType type)
{
    public SplitStringType type { get; } = type;

    /// <summary>The characters that the segment contributes to the laid-out text.</summary>
    public string content { get; protected init; } = "";

    /// <summary>Length of <see cref="content"/>; set only for emoji and links.</summary>
    public int length { get; protected init; }

    /// <summary>Index of the segment's first vertex, at four vertices per laid-out character.</summary>
    public int beginIndex { get; internal set; }

    /// <summary>Index of the last character's lower right vertex (lower left for a link).</summary>
    public int endIndex { get; internal set; }

    /// <summary>Width in half-width characters.</summary>
    public int byteCount { get; protected init; }

    /// <summary>Index in the laid-out text.</summary>
    internal int FirstCharacter => beginIndex / 4;

    /// <summary>ASCII characters count as 1, except "?". That and all other characters count as 2.</summary>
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
    internal NormalSplitString(string text) : base(SplitStringType.Normal)
    {
        content = text;
        byteCount = GetStringByteCount(text);
    }
}

/// <summary>A rich text tag that the base text class handles, such as a colour.</summary>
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
