using System.Globalization;

namespace Vorn.Core;

/// <summary>Parses constants as numbers. Returns null for missing, empty or invalid text; invalid text is logged.</summary>
static class ConstText
{
    public static int? Int(int id) => ConstTable.GetContentByID(id) is { Length: > 0 } text ? ToInt(id, text) : null;

    public static float? Float(int id) => ConstTable.GetContentByID(id) is { Length: > 0 } text ? ToFloat(id, text) : null;

    /// <summary>Returns the entries of a list such as "[1,2]"; none if the constant is missing or empty.</summary>
    public static string[] List(int id) =>
        ConstTable.GetContentByID(id)?.Replace("[", "").Replace("]", "") is { Length: > 0 } text ? text.Split(',') : [];

    /// <summary>Returns the entries of a list that are non-negative integers, and skips the others silently.</summary>
    public static List<int> Ids(int id) => [.. List(id)
        .Select(static entry => int.TryParse(entry, NumberStyles.Integer, CultureInfo.InvariantCulture, out var n) ? n : -1)
        .Where(static number => number >= 0)];

    /// <param name="id">The constant that the text came from, for the log.</param>
    public static int? ToInt(int id, string text) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : Reject<int>(id, text);

    /// <inheritdoc cref="ToInt"/>
    public static float? ToFloat(int id, string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : Reject<float>(id, text);

    static T? Reject<T>(int id, string text) where T : struct
    {
        CustomDebug.LogWarning($"Constant {id} contains an invalid number: '{text}'");
        return null;
    }
}
