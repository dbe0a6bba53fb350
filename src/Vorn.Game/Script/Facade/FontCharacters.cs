using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The characters that the game will display. Their glyphs are pre-rendered so that no panel has to wait for them.
/// Characters are never removed.
/// </summary>
sealed class FontCharacters
{
    const string AsciiCharacters =
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789!@#$%^&*()-_+=~`[]{}|\\:;\"'<>,.?/ ";

    /// <summary>The most common font size, in pixels.</summary>
    const int Size = 24;

    readonly StringBuilder sb = new(AsciiCharacters);
    bool isLoadCnText;

    public string AllCharacters { get; private set; } = "";

    public Font? DefaultFont { get; set; }

    public Font? SpecialFont { get; set; }

    public bool IsLogFontDebug { get; set; }

    /// <summary>Adds the characters of the player's language, once.</summary>
    public void LoadCNText()
    {
        if (isLoadCnText) return;
        isLoadCnText = true;
        var row = LangAllTextTable.GetConfigByID(1);
        sb.Append(row?.content);
        Update(row != null, "[Font] call LoadCNText success={0},AllCharactors.length:{1}");
    }

    public void Append(string? text)
    {
        sb.Append(text);
        Update(true, "[Font] call AppendText,,AllCharactors.length:{1}");
    }

    public void UpdateFontTexture()
    {
        if (AllCharacters == "") AllCharacters = sb.ToString();
        Request(DefaultFont, "[error] [Font] default font is null !");
        Request(SpecialFont, "[error] [Font] special font is null !");
    }

    void Update(bool success, string logFormat)
    {
        AllCharacters = sb.ToString();
        UpdateFontTexture();
        if (IsLogFontDebug) CustomDebug.Log2File(CustomDebug.SafeFormat(logFormat, success, AllCharacters.Length), LogLevel.Info);
    }

    void Request(Font? font, string missingMessage)
    {
        if (font.Exists()) font.Request(AllCharacters, Size);
        else CustomDebug.Log2File(missingMessage, LogLevel.Info);
    }
}
