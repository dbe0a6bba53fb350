/*
 * Measures glyphs and draws them as 8-bit coverage. Measure gives the pixel box of a glyph, and
 * Draw needs that same shape to place the glyph in a scratch bitmap, from which it copies the rows
 * bottom first. Font, scratch bitmap and canvas are shared and changed by the calls, so an
 * instance must not be used by two threads at once.
 */
using SkiaSharp;

namespace Vorn.Engine.Platform.Skia;

/// <summary>Rasterizes antialiased glyphs of one typeface.</summary>
/// <param name="bold">The typeface for bold text; if null, bold is synthesized.</param>
sealed class SkiaGlyphs(SKTypeface regular, SKTypeface? bold) : IGlyphSource
{
    /// <summary>
    /// Skia's y axis points down, so a negative skew leans the glyph to the right: ink 10 pixels
    /// above the baseline moves by 2.2.
    /// </summary>
    const float Slant = -0.22f;

    // Vertical hinting only: horizontal strokes of small glyphs stay sharp, and spacing stays accurate.
    readonly SKFont font = new() { Subpixel = true, Hinting = SKFontHinting.Slight, Edging = SKFontEdging.Antialias };

    // Skia adjusts stroke weight to the paint's brightness, and most game text is bright.
    readonly SKPaint paint = new() { Color = SKColors.White, IsAntialias = true };
    SKBitmap scratch = new();
    /// <summary>
    /// Only a placeholder: the scratch bitmap starts empty, so the first glyph with any ink
    /// replaces both.
    /// </summary>
    SKCanvas canvas = new(new SKBitmap());

    public bool Has(int codePoint)
    {
        font.Typeface = regular;
        return font.ContainsGlyph(codePoint);
    }

    public GlyphShape Measure(in GlyphRequest glyph)
    {
        Prepare(glyph);
        Span<float> advance = [0];
        Span<SKRect> box = [default];
        font.GetGlyphWidths([font.GetGlyph(glyph.CodePoint)], advance, box, paint);
        // A glyph without ink, such as a space, still moves the pen.
        if (box[0].IsEmpty) return new GlyphShape(Round(advance[0]), 0, 0, 0, 0);
        // Draw shifts the glyph by a quarter-pixel step, which needs room on the right: an edge at
        // 7.9 with Quarter 2 becomes 8.4, so the box ends at 9.
        var (left, right) = (Floor(box[0].Left), Ceiling(box[0].Right + (glyph.Quarter / 4f)));
        var (top, bottom) = (Floor(box[0].Top), Ceiling(box[0].Bottom));
        // The shape counts upwards from the baseline, Skia downwards. A box from -10.2 to 2.1
        // widens to -11 and 3, giving a bottom of -3 and a height of 14.
        return new GlyphShape(Round(advance[0]), left, -bottom, right - left, bottom - top);
    }

    public void Draw(in GlyphRequest glyph, in GlyphShape shape, Span<byte> pixels, int stride)
    {
        Prepare(glyph);
        if (scratch.Width < shape.Width || scratch.Height < shape.Height) GrowScratch(shape);
        canvas.Save();
        // Ink outside the shape would not be cleared below and would show up in a later, larger
        // glyph.
        canvas.ClipRect(new SKRect(0, 0, shape.Width, shape.Height));
        var text = char.ConvertFromUtf32(glyph.CodePoint);
        // Bottom plus height is the baseline's distance from the top of the scratch bitmap: -3 +
        // 14 = 11.
        canvas.DrawText(text, (glyph.Quarter / 4f) - shape.Left, shape.Bottom + shape.Height, SKTextAlign.Left, font, paint);
        canvas.Restore();
        var drawn = scratch.GetPixelSpan();
        for (var y = 0; y < shape.Height; y++)
        {
            var row = drawn.Slice((shape.Height - 1 - y) * scratch.RowBytes, shape.Width);
            row.CopyTo(pixels[(y * stride)..]);
            // The next glyph is drawn over this area without erasing it first.
            row.Clear();
        }
    }

    /// <summary>
    /// The typefaces passed to the constructor are owned here, so they must not be shared with
    /// another instance.
    /// </summary>
    public void Dispose()
    {
        font.Dispose();
        paint.Dispose();
        canvas.Dispose();
        scratch.Dispose();
        regular.Dispose();
        bold?.Dispose();
    }

    void Prepare(in GlyphRequest glyph)
    {
        var isBold = glyph.Style.HasFlag(FontStyle.Bold);
        font.Typeface = isBold && bold != null ? bold : regular;
        // Synthesize bold only without a real bold typeface, or the strokes would be thickened
        // twice.
        font.Embolden = isBold && bold == null;
        font.SkewX = glyph.Style.HasFlag(FontStyle.Italic) ? Slant : 0;
        font.Size = glyph.Size;
    }

    void GrowScratch(in GlyphShape shape)
    {
        canvas.Dispose();
        scratch.Dispose();
        // Twice the needed size, so that slightly larger glyphs don't each cause a new allocation.
        scratch = new SKBitmap(new SKImageInfo(shape.Width * 2, shape.Height * 2, SKColorType.Alpha8));
        scratch.Erase(SKColors.Transparent);
        canvas = new SKCanvas(scratch);
    }

    static int Floor(float value) => (int)MathF.Floor(value);

    static int Ceiling(float value) => (int)MathF.Ceiling(value);

    // Typefaces report advances like 16.00003 for 16, and the error would accumulate along a line.
    static float Round(float advance) => MathF.Round(advance * 64) / 64;
}
