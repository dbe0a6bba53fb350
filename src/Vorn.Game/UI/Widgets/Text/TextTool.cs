using System.Globalization;
using System.Text;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Texts that must be short: typed ones are cut off, and large numbers written with a word.</summary>
public static class TextTool
{
    const int TenThousandTextId = 612014, HundredMillionTextId = 612015;

    /// <summary>Cuts a text off that is wider than some Chinese characters; one of them is as wide as two letters.</summary>
    /// <param name="length">In Chinese characters.</param>
    /// <param name="nameLimitState">Characters of names have widths of their own, in a table.</param>
    /// <returns>
    /// The text and its width in letters. Of one that is cut off, the first character that didn't fit in counts too; of a text
    /// that is short in any case, all characters count as wide.
    /// </returns>
    public static (string? Text, int Weight) ClampString(string? inpuString, int length, bool nameLimitState) // sic
    {
        if (string.IsNullOrEmpty(inpuString)) return (inpuString, 0);
        if (inpuString.Length <= length) return (inpuString, inpuString.Length * 2);
        var (weight, end) = (0, 0);
        while (end < inpuString.Length)
        {
            // Characters such as 😀 are two in memory, and worth nothing without each other.
            var next = end + (char.IsSurrogatePair(inpuString, end) ? 2 : 1);
            weight += WeightOf(inpuString[end..next], nameLimitState);
            if (weight > length * 2) break;
            end = next;
        }
        return (inpuString[..end], weight);
    }

    public static bool IsMultiBytesText(string inpuString) => Encoding.UTF8.GetByteCount(inpuString) != 1;

    /// <summary>From 100000 on in units of ten thousand, and above a hundred million in those: 12.3万.</summary>
    /// <param name="Decimal">How many digits behind the point.</param>
    public static string ConvertToBigCount(double count, int Decimal)
    {
        if (count < 100000) return Math.Floor(count).ToString(CultureInfo.InvariantCulture);
        var (digits, unit) = count <= 100000000 ? (4, TenThousandTextId) : (8, HundredMillionTextId);
        var share = (double)MathF.Pow(10, Decimal);
        var shown = Math.Floor(count / MathF.Pow(10, digits - Decimal));
        var format = shown % share == 0 ? "" : $"N{Decimal}";
        return (shown / share).ToString(format, CultureInfo.InvariantCulture) + TextTable.GetTextByID(unit);
    }

    static int WeightOf(string character, bool ofName)
    {
        var known = ofName ? (int)NameByteTable.GetWordNumByString(character) : 0;
        return known != 0 ? known : IsMultiBytesText(character) ? 2 : 1;
    }
}
