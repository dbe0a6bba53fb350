using Vorn.Engine;
using Vorn.Gallery;

namespace Vorn.Window.Tests;

/// <summary>Draws the sample world's figures with the character shader on a real graphics driver.</summary>
[Collection(nameof(GalleryWindow))]
public sealed class FigureSheetTests
{
    static readonly Rect Screen = new(0, 0, SheetBrowser.Width, SheetBrowser.Height);

    [Theory]
    [InlineData("figures", true)]
    [InlineData("portrait", true)]
    [InlineData("poses", false)]
    public void Figures_are_drawn_without_errors(string sheet, bool moves)
    {
        using var gallery = new GalleryWindow(sheet);
        gallery.Step(10);
        var before = gallery.TakeScreenshot();
        Assert.InRange(before.Fraction(Screen, Palette.Paper), 0.4f, 0.97f);
        gallery.Step(10);
        if (moves) Assert.False(before.Colors(Screen).SequenceEqual(gallery.TakeScreenshot().Colors(Screen)));
        Assert.Empty(gallery.Lines);
    }
}
