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
/// A typeface whose glyphs are rasterized into an atlas on first use. Missing characters fall back to the system's
/// typefaces.
/// </summary>
public sealed class Font : Asset
{
    const int MaxSize = 256;

    readonly Dictionary<(int Size, FontStyle Style), FontFace> faces = [];
    byte[]? file;
    Fonts? shared;
    IGlyphSource? typeface;
    GlyphAtlas? glyphs;
    int lastClearFrame = -1;
    bool warnedOverflow;

    internal Font(byte[]? file) => this.file = file;

    /// <summary>The default font, which covers Chinese.</summary>
    public static Font BuiltIn => App.Current.Fonts.BuiltIn;

    /// <summary>Raised when a font's atlas texture is replaced. Text components rebuild automatically.</summary>
    public static event Action<Font>? Rebuilt
    {
        add => App.Current.Fonts.Rebuilt += value;
        remove => App.Current.Fonts.Rebuilt -= value;
    }

    /// <summary>The glyph texture. Its lower left pixel is always transparent.</summary>
    public Texture2D Atlas => Glyphs.Texture;

    /// <summary>Changes whenever the atlas texture is replaced.</summary>
    internal int Stamp => Glyphs.Stamp;

    // Lazy: a font may be constructed on any thread, but the members below are main-thread only.
    internal Fonts Shared => shared ??= App.Current.Fonts;

    GlyphAtlas Glyphs => glyphs ??= new GlyphAtlas();

    IGlyphSource Typeface => typeface ??= Open();

    /// <summary>Creates a font from a font file. Invalid data is logged and the built-in typeface is used.</summary>
    public static Font Read(byte[] file) => new(file);

    public bool Has(Rune character) => !Rune.IsControl(character) && Find(character.Value) != null;

    /// <summary>Ensures that the characters' glyphs are in the atlas.</summary>
    public void Request(string characters, int size, FontStyle style = FontStyle.Normal)
    {
        var face = Face(size, style);
        for (var i = 0; i < characters.Length; i++)
        {
            if (Characters.IsLowHalfOfPair(characters, i)) continue;
            var glyph = face.Find(Characters.CodePointAt(characters, i));
            for (var quarter = 0; glyph.Shown && quarter < (glyph.Wide ? 1 : 4); quarter++) glyph.Cell(quarter);
        }
        Shared.NotifyRebuilt();
    }

    /// <summary>Rebuilds all Text components that use this font.</summary>
    public void RebuildTexts() => Shared.RebuildTexts(this);

    internal FontFace Face(int size, FontStyle style)
    {
        // Clamped because sizes can come from untrusted markup.
        var key = (Math.Clamp(size, 1, MaxSize), style);
        if (!faces.TryGetValue(key, out var face)) faces.Add(key, face = new FontFace(this, key.Item1, style));
        return face;
    }

    /// <summary>Returns the typeface for a character. A missing one gets a box, or null if it is a combining mark.</summary>
    internal IGlyphSource? SourceOf(int codePoint) => Find(codePoint) ?? (Characters.IsMark(codePoint) ? null : Shared.Boxes);

    internal bool TryAllocate(int width, int height, out int x, out int y)
    {
        while (!Glyphs.TryAllocate(width, height, out x, out y))
        {
            if (!MakeRoom()) return false;
        }
        return true;
    }

    internal void Draw(IGlyphSource source, in GlyphRequest request, in GlyphShape shape, int x, int y)
    {
        if (shape.Width == 0 || shape.Height == 0) return;
        source.Draw(request, shape, Atlas.Pixels.AsSpan((y * Atlas.Width) + x), Atlas.Width);
        Atlas.MarkChanged(y, y + shape.Height);
    }

    protected override void OnDestroyed()
    {
        faces.Clear();
        glyphs?.Texture.Destroy();
        // The default system typeface is shared with other fonts.
        if (typeface != shared?.Default) typeface?.Dispose();
    }

    IGlyphSource? Find(int codePoint) => Typeface.Has(codePoint) ? Typeface : Shared.FindFor(codePoint);

    IGlyphSource Open()
    {
        var opened = Shared.Open(this, file);
        // The typeface has a copy. A Chinese font takes 16 MB.
        file = null;
        return opened;
    }

    bool MakeRoom()
    {
        var old = Atlas;
        if (Glyphs.CanGrow) Glyphs.Grow();
        else if (!TryClearAtlas()) return false;
        Shared.OnAtlasReplaced(this, old);
        return true;
    }

    bool TryClearAtlas()
    {
        // Clear at most once per frame: if one frame's glyphs overflow an empty atlas, clearing again cannot help.
        if (lastClearFrame == Shared.Frame)
        {
            if (!warnedOverflow) Shared.Warn($"Font '{Name}' shows too many different glyphs at once; some are missing.");
            warnedOverflow = true;
            return false;
        }
        lastClearFrame = Shared.Frame;
        Glyphs.Restart();
        foreach (var face in faces.Values) face.ClearCells();
        return true;
    }
}
