using System.Runtime.CompilerServices;

namespace Vorn.Engine;

/// <param name="Quad">In pixels, relative to the pen position on the baseline.</param>
/// <param name="Texels">The glyph's rectangle in the atlas.</param>
readonly record struct GlyphCell(Rect Quad, Rect Texels);

/// <summary>One character of a <see cref="FontFace"/>, rasterized on first use.</summary>
sealed class Glyph
{
    /// <summary>An invisible glyph with zero advance.</summary>
    public static readonly Glyph Nothing = new();

    readonly FontFace? face;
    Cells cells;

    public Glyph(FontFace face, IGlyphSource source, int codePoint, float advance)
    {
        this.face = face;
        Source = source;
        CodePoint = codePoint;
        Advance = advance;
        Wide = Characters.IsWide(codePoint);
        Shown = !Characters.IsBlank(codePoint);
    }

    Glyph() => Source = null!;

    public IGlyphSource Source { get; }
    public int CodePoint { get; }
    public float Advance { get; }
    public bool Wide { get; }
    public bool Shown { get; }

    /// <summary>
    /// Returns the glyph rasterized at a subpixel offset of 0 to 3 quarter pixels. Wide characters always use offset 0: there
    /// are many of them, and they are evenly spaced anyway.
    /// </summary>
    public ref readonly GlyphCell Cell(int quarter)
    {
        ref var cell = ref cells[Wide ? 0 : quarter];
        if (cell.Quad.Width == 0) cell = face!.Draw(this, Wide ? 0 : quarter);
        return ref cell;
    }

    public void ClearCells() => cells = default;

    [InlineArray(4)]
    struct Cells
    {
        GlyphCell first;
    }
}
