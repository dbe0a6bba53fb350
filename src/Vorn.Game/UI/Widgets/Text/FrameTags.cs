using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A tag in brackets: [LLL#II#...]. L tells how many characters stand between them, so that these may be brackets too. I is
/// above 0 for an emoji, and below for a link.
/// </summary>
public abstract class BaseMulSplitString(SplitStringType type) : BaseSplitString(type)
{
    const int LengthAt = 1, LengthDigits = 3, IdAt = 5, IdDigits = 2;

    public int id { get; protected init; }

    public static bool isBaseMulStr(string str, int beginIndex, out int length) =>
        tryGetMulStrLength(str, beginIndex, out length)
        && CompareChar(str, beginIndex, '[')
        && CompareChar(str, beginIndex + LengthAt + LengthDigits, '#')
        && CompareChar(str, beginIndex + IdAt + IdDigits, '#')
        && CompareChar(str, beginIndex + length + 1, ']');

    public static bool tryGetMulStrLength(string str, int beginIndex, out int length) =>
        TryReadNumber(str, beginIndex + LengthAt, LengthDigits, out length) && length > 0;

    public static bool isEmojiId(string str, int beginIndex) =>
        TryReadNumber(str, beginIndex + IdAt, IdDigits, out var id) && id > 0;

    public static bool isLinkEmojiId(string str, int beginIndex) =>
        TryReadNumber(str, beginIndex + IdAt, IdDigits, out var id) && id < 0;

    protected static string? CutTag(string str, int beginIndex, bool isTag, int length) =>
        isTag ? str.Substring(beginIndex, length + 2) : null;

    /// <summary>The id and the two fields behind it. A field that the tag lacks is empty.</summary>
    protected static (int Id, string First, string Second) ReadFields(string tagStr)
    {
        _ = TryReadNumber(tagStr, IdAt, IdDigits, out var id);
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

/// <summary>A little picture, such as [012#01#smile]. The text that is laid out has a run of X in its place.</summary>
public sealed class EmojiSplitString : BaseMulSplitString
{
    /// <summary>A size comes from whoever writes the text.</summary>
    const int MostPlaceholders = 64;

    const string GiftTag = "rose";
    const int LargeGift = 100000;

    /// <param name="group">Its pictures. None shows nothing.</param>
    /// <param name="emojiSize">Of tags that say more than their group's name, in place of the group's size.</param>
    internal EmojiSplitString(string tagStr, Func<string, SpriteInfoGroup?> group, float? emojiSize) : base(SplitStringType.Emoji)
    {
        (id, tag, _) = ReadFields(tagStr);
        this.group = group(tag);
        (var width, height) = SizeOf(tag, this.group, emojiSize);
        length = byteCount = (int)Math.Clamp(MathF.Ceiling(width), 0, MostPlaceholders);
        content = new string('X', length);
    }

    public string tag { get; }

    /// <summary>As a multiple of the line's height.</summary>
    public float height { get; }

    /// <summary>Its corners, clockwise from the upper left one, in the space of the text.</summary>
    public Vector3[] pos { get; } = new Vector3[4];

    /// <summary>Of its first picture, corner by corner.</summary>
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
        if (parts is [GiftTag, var count, ..] && int.TryParse(count, CultureInfo.InvariantCulture, out var given))
        {
            scale = given > LargeGift ? 3 : 2;
        }
        return (group.width * scale, group.height * scale);
    }
}

/// <summary>A name that can be tapped, such as [014#-1#Shop#42].</summary>
public sealed class LinkSplitString : BaseMulSplitString
{
    internal LinkSplitString(string tagStr, string? lineColorStr) : base(SplitStringType.Link)
    {
        (id, name, arg) = ReadFields(tagStr);
        (content, length, byteCount) = (name, name.Length, GetStringByteCount(name));
        this.lineColorStr = lineColorStr;
    }

    public string name { get; }

    /// <summary>What it leads to, for whoever hears of the tap.</summary>
    public string arg { get; }

    /// <summary>It is underlined.</summary>
    public bool showLine => id % 2 == -1;

    /// <summary>What the name covers, a rectangle for each line that it stands on.</summary>
    public List<Rect> boxes { get; } = [];

    /// <summary>Of its underline; none for that of the text.</summary>
    internal string? lineColorStr { get; }

    public static bool isLinkStr(string str, int beginIndex, out string? tagStr)
    {
        var isTag = isBaseMulStr(str, beginIndex, out var length) && isLinkEmojiId(str, beginIndex);
        return (tagStr = CutTag(str, beginIndex, isTag, length)) != null;
    }
}
