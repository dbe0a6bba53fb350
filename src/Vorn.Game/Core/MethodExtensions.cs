using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

public static class MethodExtensions
{
    public static Vector3 Add(this Vector3 position, Vector2 offset) => position + new Vector3(offset, 0);

    public static Vector3 Dec(this Vector3 position, Vector2 offset) => position - new Vector3(offset, 0);

    public static Vector3 Mul(this Vector3 a, Vector3 b) => a * b;

    /// <summary>Parses "red,green,blue", each from 0 to 1. Missing or invalid channels become 0.</summary>
    /// <returns>False for a null or empty string; the colour is then white.</returns>
    public static bool TryPraseColor(this string? colorStr, out Color color) // sic
    {
        color = Color.White;
        if (string.IsNullOrEmpty(colorStr)) return false;
        var parts = colorStr.Split(',');
        color = new Color(Channel(0), Channel(1), Channel(2));
        return true;

        float Channel(int index) =>
            float.TryParse(parts.ElementAtOrDefault(index), CultureInfo.InvariantCulture, out var value) ? value : 0;
    }

    /// <summary>Removes the trailing "@version" suffix.</summary>
    public static string GetNameWithoutVersionSign(this string? name)
    {
        if (string.IsNullOrEmpty(name)) return "";
        var separator = name.LastIndexOf('@');
        return separator > 0 ? name[..separator] : name;
    }

    /// <summary>Splits a list such as "[1,2,3]" into untrimmed parts; null if it is empty.</summary>
    public static string[]? JsonSimpleDecode(this string? json) => json is { Length: > 2 } ? json[1..^1].Split(',') : null;
}
