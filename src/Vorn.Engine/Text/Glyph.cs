using System.Runtime.CompilerServices;

namespace Vorn.Engine;

/// <param name="Quad">Where it is shown, from the pen on the baseline.</param>
/// <param name="Texels">Where it lies in the atlas.</param>
readonly record struct GlyphCell(Rect Quad, Rect Texels);

/// <summary>One character of a <see cref="FontFace"/>. It is drawn when it is first shown.</summary>
sealed class Glyph
{
    /// <summary>Takes no room and shows nothing.</summary>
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
    /// The glyph as it looks when the pen stands some quarters of a pixel right of a whole one. Wide characters keep to
    /// whole pixels: they are many, and evenly spaced already.
    /// </summary>
    public ref readonly GlyphCell Cell(int quarter)
    {
        ref var cell = ref cells[Wide ? 0 : quarter];
        if (cell.Quad.Width == 0) cell = face!.Draw(this, Wide ? 0 : quarter);
        return ref cell;
    }

    public void ForgetCells() => cells = default;

    [InlineArray(4)]
    struct Cells
    {
        GlyphCell first;
    }
}
