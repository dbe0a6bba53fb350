namespace Vorn.Core;

/// <summary>How texts look: gradients and outlines.</summary>
public static class FontInfoTable
{
    const uint Number = 2;

    public static string GetFontInfoStringByID(int id, string fieldName) =>
        TableManager.Instance.Read<string>(Number, id, fieldName) ?? "";

    public static uint GetFontInfoUIntByID(int id, string fieldName) => TableManager.Instance.Read<uint>(Number, id, fieldName);

    /// <summary>The colours of a text's corners: upper left and right, lower left and right.</summary>
    public static string[] GetFontConfigGradient(uint id)
    {
        return [Corner("leftup"), Corner("rightup"), Corner("leftdown"), Corner("rightdown")];

        string Corner(string fieldName) => "#" + GetFontInfoStringByID((int)id, fieldName);
    }
}
