using System.Globalization;

namespace Vorn.Core;

/// <summary>Text styles: gradients and outlines.</summary>
public static class FontInfoTable
{
    static readonly LuaConfigTable styles = new(2);

    public static string GetFontInfoStringByID(int id, string fieldName) => styles.Text(id, fieldName);

    public static uint GetFontInfoUIntByID(int id, string fieldName) => styles.UInt(id, fieldName);

    /// <summary>The corner colours: top left, top right, bottom left, bottom right.</summary>
    public static string[] GetFontConfigGradient(uint id)
    {
        return [Corner("leftup"), Corner("rightup"), Corner("leftdown"), Corner("rightdown")];

        string Corner(string fieldName) => "#" + GetFontInfoStringByID((int)id, fieldName);
    }

    /// <summary>The outline's colour id, width and alpha.</summary>
    internal static string[] GetFontConfigOutLine(uint id) =>
    [
        GetFontInfoUIntByID((int)id, "outlineColor").ToString(CultureInfo.InvariantCulture),
        GetFontInfoStringByID((int)id, "outlineOffset"), GetFontInfoStringByID((int)id, "outlineAlpha"),
    ];
}
