using System.Text;

namespace Vorn.Engine;

[Flags]
public enum FontStyle
{
    Normal = 0,
    Bold = 1,
    Italic = 2,
}

/// <summary>
/// A typeface whose glyphs are drawn into a texture when they are first asked for. Characters that it lacks come from the
/// typefaces of the machine.
/// </summary>
public sealed class Font : Asset
{
    const int GreatestSize = 256;

    readonly byte[]? file;
    readonly Dictionary<(int Size, FontStyle Style), FontFace> faces = [];
    Fonts? shared;
    IGlyphSource? typeface;
    GlyphAtlas? glyphs;
    int emptiedInFrame = -1;
    bool overfull;

    internal Font(byte[]? file) => this.file = file;

    /// <summary>The built-in typeface; it has Chinese.</summary>
    public static Font BuiltIn => App.Current.Fonts.BuiltIn;

    /// <summary>The glyphs of a font have moved into another texture. Its texts are built anew by themselves.</summary>
    public static event Action<Font>? Rebuilt
    {
        add => App.Current.Fonts.Rebuilt += value;
        remove => App.Current.Fonts.Rebuilt -= value;
    }

    /// <summary>Its lower left pixel is always clear.</summary>
    public Texture2D Atlas => Glyphs.Texture;

    /// <summary>Changes whenever glyphs have moved.</summary>
    internal int Stamp => Glyphs.Stamp;

    // Files are read on any thread; all that follows belongs to the main one.
    internal Fonts Shared => shared ??= App.Current.Fonts;

    GlyphAtlas Glyphs => glyphs ??= new GlyphAtlas();

    IGlyphSource Typeface => typeface ??= Shared.Open(this, file);

    /// <summary>A typeface from the bytes of its file. When they are none, the log tells and the built-in one stands in.</summary>
    public static Font Read(byte[] file) => new(file);

    /// <summary>Half of a surrogate pair is no character.</summary>
    public bool Has(char character) => Rune.TryCreate(character, out var whole) && Has(whole);

    public bool Has(Rune character) => !Rune.IsControl(character) && Find(character.Value) != null;

    /// <summary>Sees to it that the glyphs are in the texture.</summary>
    public void Request(string characters, int size, FontStyle style = FontStyle.Normal)
    {
        var face = Face(size, style);
        for (var i = 0; i < characters.Length; i++)
        {
            if (Characters.IsSecondHalf(characters, i)) continue;
            var glyph = face.Find(Characters.CodePointAt(characters, i));
            for (var quarter = 0; glyph.Shown && quarter < (glyph.Wide ? 1 : 4); quarter++) glyph.Cell(quarter);
        }
        Shared.TellMoves();
    }

    /// <summary>Builds all texts of this font anew.</summary>
    public void RebuildTexts() => Shared.RebuildTexts(this);

    internal FontFace Face(int size, FontStyle style)
    {
        // Markup asks for sizes too, and may come from anyone.
        var key = (Math.Clamp(size, 1, GreatestSize), style);
        if (!faces.TryGetValue(key, out var face)) faces.Add(key, face = new FontFace(this, key.Item1, style));
        return face;
    }

    /// <summary>What draws the character; null when none can, and a box would only disturb.</summary>
    internal IGlyphSource? SourceOf(int codePoint) => Find(codePoint) ?? (Characters.IsMark(codePoint) ? null : Shared.Boxes);

    internal bool TryPlace(int width, int height, out int x, out int y)
    {
        while (!Glyphs.TryPlace(width, height, out x, out y))
        {
            if (!MakeRoom()) return false;
        }
        return true;
    }

    internal void Draw(IGlyphSource source, in GlyphRequest request, in GlyphShape shape, int x, int y)
    {
        if (shape.Width == 0 || shape.Height == 0) return;
        source.Draw(request, shape, Atlas.Pixels.AsSpan((y * Atlas.Width) + x), Atlas.Width);
        Atlas.Changed(y, y + shape.Height);
    }

    protected override void OnDestroyed()
    {
        faces.Clear();
        glyphs?.Texture.Destroy();
        // The machine's own typefaces go on serving others.
        if (typeface != shared?.Default) typeface?.Dispose();
    }

    IGlyphSource? Find(int codePoint) => Typeface.Has(codePoint) ? Typeface : Shared.FindFor(codePoint);

    bool MakeRoom()
    {
        var old = Atlas;
        if (Glyphs.CanGrow) Glyphs.Grow();
        else if (!Empty()) return false;
        Shared.Note(this, old);
        return true;
    }

    bool Empty()
    {
        // What is on the screen has to fit into an empty texture; if it does not, emptying it again helps nobody.
        if (emptiedInFrame == Shared.Frame)
        {
            if (!overfull) Shared.Warn($"Font '{Name}' shows too many different glyphs at once; some are missing.");
            overfull = true;
            return false;
        }
        emptiedInFrame = Shared.Frame;
        Glyphs.Restart();
        foreach (var face in faces.Values) face.ForgetCells();
        return true;
    }
}
