namespace Vorn.Engine;

/// <summary>
/// Shows each character as a frame: where no typeface is, and in runs that nobody watches. Wide characters advance by their
/// size, others by half of it.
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
