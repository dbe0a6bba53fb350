namespace Vorn.Engine;

[Flags]
public enum FontStyle
{
    Normal = 0,
    Bold = 1,
    Italic = 2,
}

/// <summary>A typeface whose glyphs are drawn into a texture when they are first asked for.</summary>
public sealed class Font : Asset
{
    /// <summary>The built-in typeface; it has Chinese.</summary>
    public static Font BuiltIn => throw new NotImplementedException();

    /// <summary>The texture has moved: all texts of this font must be built anew.</summary>
    public event Action? Rebuilt;

    public Texture2D Atlas => throw new NotImplementedException();

    /// <summary>A typeface from the bytes of its file.</summary>
    public static Font Read(byte[] file) => throw new NotImplementedException(file.Length.ToString());

    public bool Has(char character) => throw new NotImplementedException(character.ToString());

    /// <summary>Sees to it that the glyphs are in the texture.</summary>
    public void Request(string characters, int size, FontStyle style = FontStyle.Normal)
    {
        Rebuilt?.Invoke();
        throw new NotImplementedException($"{characters} {size} {style}");
    }
}
