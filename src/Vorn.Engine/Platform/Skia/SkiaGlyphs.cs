using SkiaSharp;

namespace Vorn.Engine.Platform.Skia;

/// <summary>Draws the characters of one typeface with soft edges.</summary>
/// <param name="bold">A typeface of its own for bold text; without one the strokes are widened.</param>
sealed class SkiaGlyphs(SKTypeface regular, SKTypeface? bold) : IGlyphSource
{
    const float Slant = -0.22f;

    // Hinted upwards only: the bars of small characters are sharp, while all stand where they belong.
    readonly SKFont font = new() { Subpixel = true, Hinting = SKFontHinting.Slight, Edging = SKFontEdging.Antialias };

    // Its brightness tells Skia how heavy the strokes have to be to look right: most texts of a game are bright.
    readonly SKPaint paint = new() { Color = SKColors.White, IsAntialias = true };
    SKBitmap sheet = new();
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
        if (box[0].IsEmpty) return new GlyphShape(Round(advance[0]), 0, 0, 0, 0);
        var (left, right) = (Floor(box[0].Left), Ceiling(box[0].Right + (glyph.Quarter / 4f)));
        var (top, bottom) = (Floor(box[0].Top), Ceiling(box[0].Bottom));
        return new GlyphShape(Round(advance[0]), left, -bottom, right - left, bottom - top);
    }

    public void Draw(in GlyphRequest glyph, in GlyphShape shape, Span<byte> pixels, int stride)
    {
        Prepare(glyph);
        if (sheet.Width < shape.Width || sheet.Height < shape.Height) Enlarge(shape);
        canvas.Save();
        canvas.ClipRect(new SKRect(0, 0, shape.Width, shape.Height));
        var text = char.ConvertFromUtf32(glyph.CodePoint);
        canvas.DrawText(text, (glyph.Quarter / 4f) - shape.Left, shape.Bottom + shape.Height, SKTextAlign.Left, font, paint);
        canvas.Restore();
        var drawn = sheet.GetPixelSpan();
        for (var y = 0; y < shape.Height; y++)
        {
            var row = drawn.Slice((shape.Height - 1 - y) * sheet.RowBytes, shape.Width);
            row.CopyTo(pixels[(y * stride)..]);
            row.Clear();
        }
    }

    public void Dispose()
    {
        font.Dispose();
        paint.Dispose();
        canvas.Dispose();
        sheet.Dispose();
        regular.Dispose();
        bold?.Dispose();
    }

    void Prepare(in GlyphRequest glyph)
    {
        var isBold = glyph.Style.HasFlag(FontStyle.Bold);
        font.Typeface = isBold && bold != null ? bold : regular;
        font.Embolden = isBold && bold == null;
        font.SkewX = glyph.Style.HasFlag(FontStyle.Italic) ? Slant : 0;
        font.Size = glyph.Size;
    }

    void Enlarge(in GlyphShape shape)
    {
        canvas.Dispose();
        sheet.Dispose();
        sheet = new SKBitmap(new SKImageInfo(shape.Width * 2, shape.Height * 2, SKColorType.Alpha8));
        sheet.Erase(SKColors.Transparent);
        canvas = new SKCanvas(sheet);
    }

    static int Floor(float value) => (int)MathF.Floor(value);

    static int Ceiling(float value) => (int)MathF.Ceiling(value);

    // Typefaces answer 16.00003 for 16, which would add up.
    static float Round(float advance) => MathF.Round(advance * 64) / 64;
}
