namespace Vorn.Core;

/// <summary>Player-facing messages for the server's error codes.</summary>
public static class ErrorTextTable
{
    static readonly LuaConfigTable errors = new(3);

    public static uint GetErrorTextUIntByID(int id, string fieldName) => errors.UInt(id, fieldName);

    /// <returns>A text id in <see cref="TextTable"/>.</returns>
    public static uint GetTextByID(int id) => GetErrorTextUIntByID(id, "text");

    public static string? GetFinalShowTextByID(int id) => TextTable.GetTextByID((int)GetTextByID(id));
}
