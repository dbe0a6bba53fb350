namespace Vorn.Engine;

/// <summary>
/// Draws every character as a hollow box. Used when no typeface is available and in headless runs. Wide characters advance
/// by the font size, others by half of it.
/// </summary>
public sealed class BoxTypefaces : ITypefaces, IGlyphSource
{
    public IGlyphSource Default => this;

    public IGlyphSource Read(byte[] file) => this;

    public IGlyphSource FindFor(int codePoint) => this;

    public bool Has(int codePoint) => true;

    public GlyphShape Measure(in GlyphRequest glyph)
    {
        var advance = Characters.IsWide(glyph.CodePoint) ? glyph.Size : glyph.Size / 2f;
        return Characters.IsBlank(glyph.CodePoint)
            ? new GlyphShape(advance, 0, 0, 0, 0)
            : new GlyphShape(advance, 1, 0, Math.Max(1, (int)advance - 2), Math.Max(1, glyph.Size * 3 / 4));
    }

    public void Draw(in GlyphRequest glyph, in GlyphShape shape, Span<byte> pixels, int stride)
    {
        for (var y = 0; y < shape.Height; y++)
        {
            var row = pixels.Slice(y * stride, shape.Width);
            if (y == 0 || y == shape.Height - 1) row.Fill(255);
            else row[0] = row[^1] = 255;
        }
    }

    public void Dispose() { }
}
