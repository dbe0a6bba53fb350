/*
 * Forwards title lookups by row id and field name to one Lua-backed table; the gradient and
 * outline lookups bypass that table and hand their id unchanged to FontInfoTable, which resolves
 * it as a font id.
 */
namespace Vorn.Core;

/// <summary>Titles shown next to players' names. Stored in Lua.</summary>
public static class TitleTable
{
    static readonly LuaConfigTable titles = new(21);

    public static bool IsContainTitleData(int id) => titles.Has(id);

    public static uint GetTitleDataUIntByID(int id, string fieldName) => titles.UInt(id, fieldName);

    public static string GetTitleDataStringByID(int id, string fieldName) => titles.Text(id, fieldName);

    /// <inheritdoc cref="FontInfoTable.GetFontConfigGradient"/>
    public static string[] GetTitleConfigGradient(uint id) => FontInfoTable.GetFontConfigGradient(id);

    /// <inheritdoc cref="FontInfoTable.GetFontConfigOutLine"/>
    public static string[] GetTitleConfigOutLine(uint id) => FontInfoTable.GetFontConfigOutLine(id);
}
