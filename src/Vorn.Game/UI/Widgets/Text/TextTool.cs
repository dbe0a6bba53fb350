using System.Globalization;
using System.Text;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Truncates typed text and abbreviates large numbers.</summary>
public static class TextTool
{
    const int TenThousandTextId = 612014, HundredMillionTextId = 612015;

    /// <summary>Truncates a text to a maximum width. A full-width (Chinese) character counts as two ASCII characters.</summary>
    /// <param name="length">Maximum width in full-width characters.</param>
    /// <param name="nameLimitState">If true, character widths come from <see cref="NameByteTable"/>.</param>
    /// <returns>
    /// The text and its width in half-width characters. For a truncated text, the width includes the first dropped character.
    /// For a text of at most <paramref name="length"/> characters, every character counts as full-width.
    /// </returns>
    public static (string? Text, int Weight) ClampString(string? inputString, int length, bool nameLimitState)
    {
        if (string.IsNullOrEmpty(inputString)) return (inputString, 0);
        if (inputString.Length <= length) return (inputString, inputString.Length * 2);
        var (weight, end) = (0, 0);
        while (end < inputString.Length)
        {
            // Never split a surrogate pair, such as 😀.
            var next = end + (char.IsSurrogatePair(inputString, end) ? 2 : 1);
            weight += WeightOf(inputString[end..next], nameLimitState);
            if (weight > length * 2) break;
            end = next;
        }
        return (inputString[..end], weight);
    }

    public static bool IsMultiBytesText(string inputString) => Encoding.UTF8.GetByteCount(inputString) != 1;

    /// <summary>Formats values from 100,000 in units of 10,000 (12.3万), and values above 100 million in that unit.</summary>
    /// <param name="Decimal">Number of decimal places.</param>
    public static string ConvertToBigCount(double count, int Decimal)
    {
        if (count < 100000) return Math.Floor(count).ToString(CultureInfo.InvariantCulture);
        var (digits, unit) = count <= 100000000 ? (4, TenThousandTextId) : (8, HundredMillionTextId);
        var divisor = (double)MathF.Pow(10, Decimal);
        var shown = Math.Floor(count / MathF.Pow(10, digits - Decimal));
        var format = shown % divisor == 0 ? "" : $"N{Decimal}";
        return (shown / divisor).ToString(format, CultureInfo.InvariantCulture) + TextTable.GetTextByID(unit);
    }

    /// <summary>Makes a player's text safe for a line of rich text: it can neither open a tag nor break the line.</summary>
    internal static string WithoutMarkup(string? text) => text?.Replace('<', '‹').ReplaceLineEndings(" ") ?? "";

    static int WeightOf(string character, bool useNameTable)
    {
        var tableWeight = useNameTable ? (int)NameByteTable.GetWordNumByString(character) : 0;
        return tableWeight != 0 ? tableWeight : IsMultiBytesText(character) ? 2 : 1;
    }
}
