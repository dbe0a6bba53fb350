using System.Globalization;

namespace Vorn.Core;

/// <summary>Reads constants as numbers. Missing and empty ones have no value, nor have others, which are logged.</summary>
static class ConstText
{
    public static int? Int(int id) => ConstTable.GetContentByID(id) is { Length: > 0 } text ? ToInt(id, text) : null;

    public static float? Float(int id) => ConstTable.GetContentByID(id) is { Length: > 0 } text ? ToFloat(id, text) : null;

    /// <param name="id">The constant that the text is part of.</param>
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
