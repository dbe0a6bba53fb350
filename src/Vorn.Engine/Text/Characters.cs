using System.Buffers;
using System.Globalization;
using System.Text;

namespace Vorn.Engine;

/// <summary>Unicode classification for text layout.</summary>
static class Characters
{
    static readonly SearchValues<char> Opening = SearchValues.Create("（［｛〈《「『【〔〖“‘([{");
    static readonly SearchValues<char> Closing = SearchValues.Create("，。、．：；！？…％）］｝〉》」』】〕〗”’,.:;!?%)]}");

    /// <summary>Returns the code point at an index, combining surrogate pairs. A lone surrogate gives U+FFFD.</summary>
    public static int CodePointAt(string text, int index)
    {
        var character = text[index];
        if (!char.IsSurrogate(character)) return character;
        return Rune.TryGetRuneAt(text, index, out var rune) ? rune.Value : Rune.ReplacementChar.Value;
    }

    /// <summary>Whether the index is the low half of a surrogate pair, whose glyph belongs to the high half.</summary>
    public static bool IsLowHalfOfPair(string text, int index) =>
        index > 0 && char.IsSurrogatePair(text[index - 1], text[index]);

    /// <summary>Moves a caret index back by one character, if it can. A surrogate pair counts as one.</summary>
    public static int Previous(string text, int index) =>
        index > 0 ? index - (IsLowHalfOfPair(text, index - 1) ? 2 : 1) : 0;

    /// <summary>Moves a caret index forward by one character, if it can. A surrogate pair counts as one.</summary>
    public static int Next(string text, int index) =>
        index < text.Length ? index + (char.IsSurrogatePair(text, index) ? 2 : 1) : text.Length;

    /// <summary>Full-width CJK characters. A line may break before or after them, except at punctuation.</summary>
    public static bool IsWide(int codePoint) => codePoint is
        >= 0x1100 and <= 0x115F or >= 0x2E80 and <= 0xD7A3 or >= 0xF900 and <= 0xFAFF or >= 0xFE30 and <= 0xFE4F or
        >= 0xFF01 and <= 0xFF60 or >= 0xFFE0 and <= 0xFFE6 or >= 0x20000 and <= 0x3FFFF;

    /// <summary>
    /// False where a line break would start a line with closing punctuation, or end a line with opening punctuation.
    /// </summary>
    public static bool PunctuationAllowsBreak(char before, char after) => !Opening.Contains(before) && !Closing.Contains(after);

    public static bool IsBlank(int codePoint) => codePoint is ' ' or '\t' or 0xA0 or 0x3000 or >= 0x2000 and <= 0x200A;

    /// <summary>Zero-width characters: control characters, joiners and variation selectors.</summary>
    public static bool IsInvisible(int codePoint) =>
        codePoint is not '\t' and (< ' ' or >= 0x7F and < 0xA0 or >= 0xFE00 and <= 0xFE0F)
        || Rune.GetUnicodeCategory(new Rune(codePoint)) == UnicodeCategory.Format;

    /// <summary>Combining marks, which are drawn over the preceding character.</summary>
    public static bool IsMark(int codePoint) => Rune.GetUnicodeCategory(new Rune(codePoint))
        is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;
}
