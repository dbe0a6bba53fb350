using System.Globalization;

namespace Vorn.Core;

/// <summary>Parses constants as numbers. Returns null for missing, empty or invalid text; invalid text is logged.</summary>
static class ConstText
{
    public static int? Int(int id) => ConstTable.GetContentByID(id) is { Length: > 0 } text ? ToInt(id, text) : null;

    public static float? Float(int id) => ConstTable.GetContentByID(id) is { Length: > 0 } text ? ToFloat(id, text) : null;

    /// <param name="id">The constant that the text came from, for the log.</param>
    public static int? ToInt(int id, string text) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : Reject<int>(id, text);

    /// <inheritdoc cref="ToInt"/>
    public static float? ToFloat(int id, string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : Reject<float>(id, text);

    static T? Reject<T>(int id, string text) where T : struct
    {
        CustomDebug.LogWarning($"Constant {id} has no number where it should: '{text}'");
        return null;
    }
}
