using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Parses table cells that contain lists of numbers as text. Invalid numbers are logged.</summary>
static class CellText
{
    /// <summary>Parses a list such as "[1, 2]". The first and last characters are dropped unchecked.</summary>
    public static List<int> Integers(string? list) => Integers(list.JsonSimpleDecode(), list);

    /// <summary>Parses a list of integers whose brackets are optional.</summary>
    public static List<int> BareIntegers(string list)
    {
        var bare = list.Replace("[", "").Replace("]", "");
        return bare.Length > 0 ? Integers(bare.Split(','), list) : [];
    }

    public static int? Integer(string text, string? cell) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : Reject<int>(text, cell);

    /// <summary>Parses a list such as "[0.5,1]"; invalid numbers become 0.</summary>
    public static float[] Numbers(string? list) => Numbers(list.JsonSimpleDecode() ?? [], list);

    /// <summary>Parses "x,y,z" (no brackets). Missing or invalid components become 0.</summary>
    public static Vector3 Vector(string cell)
    {
        if (cell.Length == 0) return Vector3.Zero;
        var numbers = Numbers(cell.Split(','), cell);
        return new Vector3(numbers[0], numbers.ElementAtOrDefault(1), numbers.ElementAtOrDefault(2));
    }

    /// <summary>Parses "[x,y,z]". A shorter list gives the zero vector.</summary>
    public static Vector3 BracketedVector(string? cell) =>
        Numbers(cell) is [var x, var y, var z, ..] ? new Vector3(x, y, z) : Vector3.Zero;

    /// <summary>Builds a colour from four channels in the range 0 to 255.</summary>
    public static Color ColorFromBytes(uint red, uint green, uint blue, uint alpha) =>
        new(red / 255f, green / 255f, blue / 255f, alpha / 255f);

    static List<int> Integers(string[]? parts, string? cell)
    {
        var numbers = new List<int>();
        foreach (var part in parts ?? [])
        {
            if (Integer(part, cell) is { } number) numbers.Add(number);
        }
        return numbers;
    }

    static float[] Numbers(string[] parts, string? cell) => Array.ConvertAll(parts, part => Number(part, cell) ?? 0);

    static float? Number(string text, string? cell) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : Reject<float>(text, cell);

    static T? Reject<T>(string text, string? cell) where T : struct
    {
        CustomDebug.LogWarning($"Invalid number '{text}' in the cell '{cell}'.");
        return null;
    }
}
