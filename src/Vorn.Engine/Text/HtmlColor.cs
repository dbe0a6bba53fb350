using System.Collections.Frozen;
using System.Globalization;
using Named = System.Drawing.Color;

namespace Vorn.Engine;

/// <summary>Parses HTML colours: "#" with 3, 4, 6 or 8 hex digits, or a name such as "cyan".</summary>
public static class HtmlColor
{
    static readonly FrozenDictionary<string, Color32>.AlternateLookup<ReadOnlySpan<char>> Names = ListNames();

    public static bool TryParse(ReadOnlySpan<char> text, out Color32 color)
    {
        if (text is not ['#', .. var digits]) return Names.TryGetValue(text, out color);
        color = default;
        if (digits.Length is not (3 or 4 or 6 or 8)) return false;
        if (!uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value)) return false;
        if (digits.Length is 3 or 4) value = DoubleDigits(value << (4 * (4 - digits.Length)));
        else value <<= 4 * (8 - digits.Length);
        var alpha = digits.Length is 3 or 6 ? (byte)255 : (byte)value;
        color = new Color32((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), alpha);
        return true;
    }

    /// <summary>Doubles each of four digits: F80A becomes FF8800AA.</summary>
    static uint DoubleDigits(uint digits) =>
        0x11 * (((digits & 0xF000) << 12) | ((digits & 0xF00) << 8) | ((digits & 0xF0) << 4) | (digits & 0xF));

    static FrozenDictionary<string, Color32>.AlternateLookup<ReadOnlySpan<char>> ListNames()
    {
        var names = new Dictionary<string, Color32>(StringComparer.OrdinalIgnoreCase);
        foreach (var known in Enum.GetValues<System.Drawing.KnownColor>())
        {
            var color = Named.FromKnownColor(known);
            if (color.IsSystemColor) continue;
            names[color.Name] = new Color32(color.R, color.G, color.B, color.A);
            // HTML accepts both spellings.
            names[color.Name.Replace("Gray", "Grey", StringComparison.Ordinal)] = names[color.Name];
        }
        return names.ToFrozenDictionary(StringComparer.OrdinalIgnoreCase).GetAlternateLookup<ReadOnlySpan<char>>();
    }
}
