namespace Vorn.Core;

/// <summary>What players read when the server refuses something, by its errCode.</summary>
public static class ErrorTextTable
{
    const uint Number = 3;

    public static uint GetErrorTextUIntByID(int id, string fieldName) => TableManager.Instance.Read<uint>(Number, id, fieldName);

    /// <returns>A text's number in <see cref="TextTable"/>.</returns>
    public static uint GetTextByID(int id) => GetErrorTextUIntByID(id, "text");

    public static string? GetFinalShowTextByID(int id) => TextTable.GetTextByID((int)GetTextByID(id));
}
