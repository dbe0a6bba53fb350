namespace Vorn.Engine;

/// <param name="Size">In pixels.</param>
/// <param name="Quarter">Horizontal subpixel offset, in quarter pixels (0 to 3).</param>
public readonly record struct GlyphRequest(int CodePoint, int Size, FontStyle Style, int Quarter = 0);

/// <summary>Glyph metrics, in pixels.</summary>
/// <param name="Advance">Distance to the next pen position.</param>
/// <param name="Left">Offset from the pen to the left edge of the glyph's bounding box.</param>
/// <param name="Bottom">Offset from the baseline to the bottom of the box; negative below the baseline.</param>
public readonly record struct GlyphShape(float Advance, int Left, int Bottom, int Width, int Height);

/// <summary>Rasterizes the glyphs of one typeface.</summary>
public interface IGlyphSource : IDisposable
{
    bool Has(int codePoint);

    GlyphShape Measure(in GlyphRequest glyph);

    /// <summary>Writes the coverage, 0 to 255, of each pixel in the glyph's bounding box.</summary>
    /// <param name="pixels">Starts at the lower left pixel; rows run upwards.</param>
    /// <param name="stride">Bytes per row.</param>
    void Draw(in GlyphRequest glyph, in GlyphShape shape, Span<byte> pixels, int stride);
}

/// <summary>Finds system typefaces and loads font files.</summary>
public interface ITypefaces
{
    /// <summary>The best system typeface for Chinese; null if none at all is installed.</summary>
    IGlyphSource? Default { get; }

    /// <summary>Returns null if the data is not a valid font file.</summary>
    IGlyphSource? Read(byte[] file);

    /// <summary>Returns a system typeface that has the character, or null.</summary>
    IGlyphSource? FindFor(int codePoint);
}
