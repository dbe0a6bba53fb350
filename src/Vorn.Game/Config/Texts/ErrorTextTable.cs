namespace Vorn.Core;

/// <summary>What players read when the server refuses something, by its errCode.</summary>
public static class ErrorTextTable
{
    static readonly HeldTable errors = new(3);

    public static uint GetErrorTextUIntByID(int id, string fieldName) => errors.UInt(id, fieldName);

    /// <returns>A text's number in <see cref="TextTable"/>.</returns>
    public static uint GetTextByID(int id) => GetErrorTextUIntByID(id, "text");

    public static string? GetFinalShowTextByID(int id) => TextTable.GetTextByID((int)GetTextByID(id));
}
