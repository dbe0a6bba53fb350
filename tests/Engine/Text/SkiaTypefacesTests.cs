/*
 * Checks that the Skia typefaces measure glyphs large enough for what they draw, and that they
 * refuse data that is not a font. The result depends on the installed fonts, so the drawing test
 * is skipped where there is none.
 */
using Vorn.Engine.Platform.Skia;

namespace Vorn.Engine.Tests;

/// <summary>Uses the typefaces installed on the machine.</summary>
public sealed class SkiaTypefacesTests
{
    readonly SkiaTypefaces typefaces = new();

    [Theory]
    [InlineData(12, FontStyle.Normal)]
    [InlineData(21, FontStyle.Italic)]
    [InlineData(60, FontStyle.Bold)]
    public void Glyph_pixels_stay_inside_the_measured_bounds(int size, FontStyle style)
    {
        Assert.SkipWhen(typefaces.Default == null, "No typeface is installed.");
        foreach (var character in "ABgjfWy|中")
        {
            for (var quarter = 0; quarter < 4; quarter++)
            {
                var glyph = new GlyphRequest(character, size, style, quarter);
                var shape = typefaces.Default.Measure(glyph);
                // Grows the bounds by 9 pixels on every side. If the measured shape had cut
                // anything off, the larger drawing would collect more coverage and the sums would
                // differ.
                var wider = shape with
                {
                    Left = shape.Left - 9,
                    Bottom = shape.Bottom - 9,
                    Width = shape.Width + 18,
                    Height = shape.Height + 18,
                };
                var covered = Draw(glyph, shape);
                Assert.True(covered > 0);
                Assert.Equal(covered, Draw(glyph, wider));
                Assert.InRange(shape.Advance, 1, size * 2);
            }
        }
    }

    [Fact]
    public void Invalid_typeface_file_is_rejected()
    {
        Assert.Null(typefaces.Read([]));
        Assert.Null(typefaces.Read(new byte[1000]));
    }

    /// <summary>
    /// Sums the coverage in a fresh buffer of exactly the shape's size, so the total depends on the
    /// glyph and not on where it lies.
    /// </summary>
    long Draw(in GlyphRequest glyph, in GlyphShape shape)
    {
        var pixels = new byte[shape.Width * shape.Height];
        typefaces.Default!.Draw(glyph, shape, pixels, shape.Width);
        return pixels.Sum(covered => (long)covered);
    }
}
