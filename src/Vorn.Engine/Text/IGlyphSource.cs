namespace Vorn.Engine;

/// <param name="Size">In pixels.</param>
/// <param name="Quarter">How many quarters of a pixel the pen stands right of a whole one.</param>
public readonly record struct GlyphRequest(int CodePoint, int Size, FontStyle Style, int Quarter = 0);

/// <summary>How a character stands on its line, in pixels.</summary>
/// <param name="Advance">How far it moves the pen.</param>
/// <param name="Left">From the pen to the box that holds all that is drawn.</param>
/// <param name="Bottom">From the baseline up to that box; below the line it is negative.</param>
public readonly record struct GlyphShape(float Advance, int Left, int Bottom, int Width, int Height);

/// <summary>Draws the characters of one typeface.</summary>
public interface IGlyphSource : IDisposable
{
    bool Has(int codePoint);

    GlyphShape Measure(in GlyphRequest glyph);

    /// <summary>Writes for each pixel of the glyph's box how much of it is covered, from 0 to 255.</summary>
    /// <param name="pixels">Starts with the lower left one; rows run upwards.</param>
    /// <param name="stride">From one row to the next.</param>
    void Draw(in GlyphRequest glyph, in GlyphShape shape, Span<byte> pixels, int stride);
}

/// <summary>The typefaces of the machine, and those that come as files.</summary>
public interface ITypefaces
{
    /// <summary>The best one for Chinese; null when the machine has no typeface at all.</summary>
    IGlyphSource? Default { get; }

    /// <summary>Null when the file holds no typeface.</summary>
    IGlyphSource? Read(byte[] file);

    /// <summary>One that has the character, if there is any.</summary>
    IGlyphSource? FindFor(int codePoint);
}
