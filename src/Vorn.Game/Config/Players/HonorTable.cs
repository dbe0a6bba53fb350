/*
 * Reads badge fields by row id through a LuaConfigTable, but takes gradients and outlines from
 * FontInfoTable, so the ids passed for those are rows of that table.
 */
namespace Vorn.Core;

/// <summary>Badges shown above players' heads. Stored in Lua.</summary>
public static class HonorTable
{
    static readonly LuaConfigTable honors = new(23);

    public static bool IsContainHonorData(int id) => honors.Has(id);

    public static uint GetHonorUIntByID(int id, string fieldName) => honors.UInt(id, fieldName);

    public static string GetHonorStringByID(int id, string fieldName) => honors.Text(id, fieldName);

    /// <summary>
    /// The getter must fit the type that Lua supplied: a field cached as uint isn't found here and
    /// reads as 0.
    /// </summary>
    public static int GetHonorIntByID(int id, string fieldName) => honors.Int(id, fieldName);

    /// <inheritdoc cref="FontInfoTable.GetFontConfigGradient"/>
    public static string[] GetHonorConfigGradient(uint id) => FontInfoTable.GetFontConfigGradient(id);

    /// <inheritdoc cref="FontInfoTable.GetFontConfigOutLine"/>
    public static string[] GetHonorConfigOutLine(uint id) => FontInfoTable.GetFontConfigOutLine(id);
}
