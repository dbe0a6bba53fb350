using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

public static class MethodExtensions
{
    public static Vector3 Add(this Vector3 place, Vector2 step) => place + new Vector3(step, 0);

    public static Vector3 Dec(this Vector3 place, Vector2 step) => place - new Vector3(step, 0);

    public static Vector3 Mul(this Vector3 a, Vector3 b) => a * b;

    /// <summary>Reads "red,green,blue", each from 0 to 1. One that is missing or no number is 0.</summary>
    /// <returns>False for an empty text, which gives white.</returns>
    public static bool TryPraseColor(this string? colorStr, out Color color) // sic
    {
        color = Color.White;
        if (string.IsNullOrEmpty(colorStr)) return false;
        var parts = colorStr.Split(',');
        color = new Color(Channel(0), Channel(1), Channel(2));
        return true;

        float Channel(int place) =>
            float.TryParse(parts.ElementAtOrDefault(place), CultureInfo.InvariantCulture, out var value) ? value : 0;
    }

    /// <summary>Cuts off the last "@" and the version behind it.</summary>
    public static string GetNameWithoutVersionSign(this string? name)
    {
        if (string.IsNullOrEmpty(name)) return "";
        var sign = name.LastIndexOf('@');
        return sign > 0 ? name[..sign] : name;
    }

    /// <summary>The parts of a text such as "[1,2,3]", as they stand; null when there are none.</summary>
    public static string[]? JsonSimpleDecode(this string? json) => json is { Length: > 2 } ? json[1..^1].Split(',') : null;
}
