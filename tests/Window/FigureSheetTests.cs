/*
 * Opens each figure sheet, lets it run, and checks that the figures fill a plausible part of the
 * frame, that animated sheets change between two screenshots, and that nothing is logged.
 */
using Vorn.Engine;
using Vorn.Gallery;

namespace Vorn.Window.Tests;

/// <summary>Draws the sample world's figures with the character shader on a real graphics driver.</summary>
[Collection(nameof(GalleryWindow))]
public sealed class FigureSheetTests
{
    [Theory]
    [InlineData("figures", true)]
    [InlineData("portrait", true)]
    [InlineData("poses", false)]
    public void Figures_are_drawn_without_errors(string sheet, bool moves)
    {
        using var gallery = new GalleryWindow(sheet);
        gallery.Step(10);
        var before = gallery.TakeScreenshot();
        // Between 3% and 60% of the pixels must differ from the paper background.
        Assert.InRange(before.Fraction(Screenshot.Whole, Palette.Paper), 0.4f, 0.97f);
        gallery.Step(10);
        if (moves) Assert.False(before.Colors(Screenshot.Whole).SequenceEqual(gallery.TakeScreenshot().Colors(Screenshot.Whole)));
        Assert.Empty(gallery.Lines);
    }
}
