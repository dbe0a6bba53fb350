using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A tag of the form [LLL#II#...]. LLL is the number of characters between the brackets, so the content may itself contain
/// brackets. II is positive for an emoji and negative for a link.
/// </summary>
public abstract class BaseMulSplitString(SplitStringType type) : BaseSplitString(type)
{
    const int LengthOffset = 1, LengthDigits = 3, IdOffset = 5, IdDigits = 2;

    public int id { get; protected init; }

    public static bool isBaseMulStr(string str, int beginIndex, out int length) =>
        tryGetMulStrLength(str, beginIndex, out length)
        && CompareChar(str, beginIndex, '[')
        && CompareChar(str, beginIndex + LengthOffset + LengthDigits, '#')
        && CompareChar(str, beginIndex + IdOffset + IdDigits, '#')
        && CompareChar(str, beginIndex + length + 1, ']');

    public static bool tryGetMulStrLength(string str, int beginIndex, out int length) =>
        TryReadNumber(str, beginIndex + LengthOffset, LengthDigits, out length) && length > 0;

    public static bool isEmojiId(string str, int beginIndex) =>
        TryReadNumber(str, beginIndex + IdOffset, IdDigits, out var id) && id > 0;

    public static bool isLinkEmojiId(string str, int beginIndex) =>
        TryReadNumber(str, beginIndex + IdOffset, IdDigits, out var id) && id < 0;

    protected static string? CutTag(string str, int beginIndex, bool isTag, int length) =>
        isTag ? str.Substring(beginIndex, length + 2) : null;

    /// <summary>Returns the id and the two fields after it. A missing field is empty.</summary>
    protected static (int Id, string First, string Second) ReadFields(string tagStr)
    {
        _ = TryReadNumber(tagStr, IdOffset, IdDigits, out var id);
        var fields = tagStr[1..^1].Split('#');
        return (id, fields[2], fields.Length > 3 ? fields[3] : "");
    }

    static bool TryReadNumber(string str, int start, int digits, out int number)
    {
        number = 0;
        return start + digits <= str.Length
            && int.TryParse(str.AsSpan(start, digits), NumberStyles.Integer, CultureInfo.InvariantCulture, out number);
    }
}

/// <summary>An inline emoji, such as [012#01#smile]. A run of "X" placeholders reserves its space in the layout.</summary>
public sealed class EmojiSplitString : BaseMulSplitString
{
    /// <summary>Caps the emoji's width, which the author of the text controls.</summary>
    const int MaxPlaceholders = 64;

    const string GiftTag = "rose";
    const int LargeGift = 100000;

    /// <param name="group">Looks up the emoji's sprites by tag; a null result displays nothing.</param>
    /// <param name="emojiSize">Overrides the group's size for tags with a "_" suffix.</param>
    internal EmojiSplitString(string tagStr, Func<string, SpriteInfoGroup?> group, float? emojiSize) : base(SplitStringType.Emoji)
    {
        var (number, name, _) = ReadFields(tagStr);
        id = number;
        tag = name;
        this.group = group(tag);
        var size = SizeOf(tag, this.group, emojiSize);
        height = size.Height;
        length = byteCount = (int)Math.Clamp(MathF.Ceiling(size.Width), 0, MaxPlaceholders);
        content = new string('X', length);
    }

    public string tag { get; }

    /// <summary>As a multiple of the line height.</summary>
    public float height { get; }

    /// <summary>Quad corners in the text's local space, clockwise from the upper left.</summary>
    public Vector3[] pos { get; } = new Vector3[4];

    /// <summary>Corner UVs of the first frame.</summary>
    public Vector2[] uv => group?.listSpriteInfor[0].uv ?? new Vector2[4];

    public bool isAnim => group?.listSpriteInfor.Count > 1;

    internal SpriteInfoGroup? group { get; }

    public static bool isEmojiStr(string str, int beginIndex, out string? tagStr)
    {
        var isTag = isBaseMulStr(str, beginIndex, out var length) && isEmojiId(str, beginIndex);
        return (tagStr = CutTag(str, beginIndex, isTag, length)) != null;
    }

    static (float Width, float Height) SizeOf(string tag, SpriteInfoGroup? group, float? emojiSize)
    {
        if (group == null) return default;
        var parts = tag.Split('_');
        if (parts.Length > 1 && emojiSize is { } size) return (size, size);
        var scale = 1;
        if (parts is [GiftTag, var count, ..] && int.TryParse(count, CultureInfo.InvariantCulture, out var giftCount))
        {
            scale = giftCount > LargeGift ? 3 : 2;
        }
        return (group.width * scale, group.height * scale);
    }
}

/// <summary>A tappable link, such as [014#-1#Shop#42].</summary>
public sealed class LinkSplitString : BaseMulSplitString
{
    internal LinkSplitString(string tagStr, string? lineColorStr) : base(SplitStringType.Link)
    {
        var (number, text, argument) = ReadFields(tagStr);
        id = number;
        name = text;
        arg = argument;
        content = name;
        length = name.Length;
        byteCount = GetStringByteCount(name);
        this.lineColorStr = lineColorStr;
    }

    public string name { get; }

    /// <summary>The link's argument, passed to click listeners.</summary>
    public string arg { get; }

    /// <summary>Whether the link is underlined.</summary>
    public bool showLine => id % 2 == -1;

    /// <summary>Bounds of the link's text, one rectangle per line.</summary>
    public List<Rect> boxes { get; } = [];

    /// <summary>Underline colour; null uses the text colour.</summary>
    internal string? lineColorStr { get; }

    public static bool isLinkStr(string str, int beginIndex, out string? tagStr)
    {
        var isTag = isBaseMulStr(str, beginIndex, out var length) && isLinkEmojiId(str, beginIndex);
        return (tagStr = CutTag(str, beginIndex, isTag, length)) != null;
    }
}
