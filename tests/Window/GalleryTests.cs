/*
 * Opens one gallery sheet per test, takes a screenshot and compares chosen areas with expected
 * colours. Most checks use Screenshot.Fraction, which counts a pixel as matching when its red,
 * green and blue differences add up to at most 6; the ranges leave room for edges and shading.
 * Positions within a sheet are shifted by Origin to become screen pixels, counted from the lower
 * left. The last test measures memory instead, and uses screenshots only to prove that the texts
 * changed.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.Gallery;
using Vorn.Gallery.Sheets;

namespace Vorn.Window.Tests;

/// <summary>Checks each gallery sheet on a real graphics driver. Screenshots are saved to out/pictures.</summary>
[Collection(nameof(GalleryWindow))]
public sealed class GalleryTests
{
    /// <summary>
    /// The sheet's lower left corner on the screen, added to positions that are given relative to
    /// the sheet.
    /// </summary>
    static readonly Vector2 Origin = Sheet.Bounds.Min;

    [Fact]
    public void Meshes_are_lit_and_textured_and_a_second_camera_renders_them_into_the_UI()
    {
        using var gallery = new GalleryWindow("porcelain");
        var screenshot = gallery.TakeScreenshot();
        Color glaze = new Color32(243, 241, 232);
        // About (165, 174, 172) against the glaze's (243, 241, 232), much further apart than the
        // tolerance, so no pixel counts as both lit and shaded.
        var shade = new Color(glaze.R * 0.68f, glaze.G * 0.72f, glaze.B * 0.74f);
        var vase = new Rect(220, 400, 280, 400);
        Assert.InRange(screenshot.Fraction(vase, glaze), 0.2f, 0.7f);
        Assert.InRange(screenshot.Fraction(vase, shade), 0.05f, 0.4f);
        // The vase's blue pattern, and the background between the frame and the meshes.
        Assert.InRange(screenshot.Fraction(vase, new Color32(58, 95, 125)), 0.02f, 0.3f);
        Assert.Equal((Color32)Palette.Paper, screenshot[100, 900]);

        // The top camera shows the tray in the middle, surrounded by that camera's background colour.
        var window = new Rect(Origin.X + 400, Origin.Y + 700, 180, 180);
        Assert.InRange(screenshot.Fraction(window, Palette.LightPorcelain), 0.05f, 0.3f);
        Assert.InRange(screenshot.Fraction(window, new Color32(130, 88, 58)), 0.2f, 0.7f);
    }

    [Fact]
    public void Preloaded_materials_draw_and_bloom_leaves_paper_unchanged()
    {
        using var gallery = new GalleryWindow("marks");
        var screenshot = gallery.TakeScreenshot();
        // Takes an area relative to the sheet and moves it to screen pixels.
        float Fraction(Rect area, Color color) =>
            screenshot.Fraction(area with { X = area.X + Origin.X, Y = area.Y + Origin.Y }, color);

        var rings = MarkSheet.ViewArea with { Height = 200, Width = 206 };
        Assert.InRange(Fraction(rings, Palette.Gold), 0.01f, 0.2f);
        // The same 206 × 200 window moved to x = 412, which is two window widths from the sheet's
        // left edge.
        Assert.InRange(Fraction(rings with { X = 412 }, new Color32(200, 69, 46)), 0.005f, 0.2f);
        Assert.InRange(Fraction(MarkSheet.ViewArea, Palette.Paper), 0.6f, 0.85f);
        Assert.InRange(Fraction(MarkSheet.TileArea("bloom"), Palette.Paper), 0.5f, 0.85f);
        // No pixel here may even be close to paper, so an effect that leaves the tile unchanged
        // fails.
        Assert.Equal(0, Fraction(MarkSheet.TileArea("grey"), Palette.Paper));
        Assert.InRange(Fraction(MarkSheet.TileArea("shadow"), Color.White), 0.01f, 0.1f);
    }

    [Fact]
    public void Sliced_borders_keep_their_pixels_and_tiles_repeat_them()
    {
        using var gallery = new GalleryWindow("patterns");
        var screenshot = gallery.TakeScreenshot();
        // Upper left corners of two differently shaped frames, each written as the lower edge plus
        // the height: y = 960 and y = 820.
        Vector2 wide = Origin + new Vector2(0, 830 + 130), high = Origin + new Vector2(0, 600 + 220);
        Assert.Equal(Corner(screenshot, wide), Corner(screenshot, high));
        // Nine neighbouring 64-pixel squares, from x = 22 to x = 598 within the sheet.
        var tiles = Enumerable.Range(0, 9)
            .Select(i => screenshot.Colors(new Rect(Origin.X + 22 + (i * 64), Origin.Y + 352, 64, 64)));
        // Lists compare by reference, which would make all nine distinct, so each tile is turned
        // into a string to compare its pixels.
        Assert.Single(tiles.DistinctBy(static tile => string.Join(' ', tile)));

        static List<Color32> Corner(Screenshot screenshot, Vector2 upperLeft) =>
            screenshot.Colors(new Rect(upperLeft.X, upperLeft.Y - 32, 32, 32));
    }

    [Fact]
    public void Nested_masks_show_only_their_intersection()
    {
        using var gallery = new GalleryWindow("gate");
        var screenshot = gallery.TakeScreenshot();
        var gate = Origin + new Vector2(30, 240);
        // Part of the lens is outside the gate.
        Assert.Equal((Color32)Palette.Paper, screenshot[gate + new Vector2(542, 480)]);
        // The paper colour with less green and blue, expected where the masks overlap.
        var sky = new Color(Palette.Paper.R, Palette.Paper.G * 0.86f, Palette.Paper.B * 0.62f);
        Assert.True(Screenshot.IsNear(sky, screenshot[gate + new Vector2(445, 480)]));
        Assert.Equal((Color32)Palette.Paper, screenshot[gate + new Vector2(300, 530)]);
    }

    [Fact]
    public void Rendered_text_matches_its_measured_bounds()
    {
        using var gallery = new GalleryWindow("writing");
        var screenshot = gallery.TakeScreenshot();
        var writing = (TextSheet)gallery.Sheet;
        // The paragraph wraps to four lines and stays within its width.
        var (left, top) = (writing.Paragraph.Transform.Position.X, writing.Paragraph.Transform.Position.Y + 204);
        for (var line = 1; line <= 4; line++)
        {
            Assert.InRange(screenshot.Fraction(new Rect(left, top - (line * 45), 400, 30), Palette.Paper), 0.5f, 0.95f);
        }
        Assert.Equal(1, screenshot.Fraction(new Rect(left + 530, top - 180, 20, 180), Palette.Paper));
        foreach (var text in writing.Measured)
        {
            var (position, size) = (text.Transform.Position.Xy(), text.Transform.Rect!.Size);
            var inside = new Rect(position.X, position.Y, MathF.Floor(size.X), size.Y);
            // The offsets of the pixel columns that contain at least one pixel of ink. If nothing
            // was drawn the array is empty and columns[0] throws.
            var columns = Enumerable.Range(0, (int)inside.Width)
                .Where(x => screenshot.Fraction(inside with { X = inside.X + x, Width = 1 }, Palette.Paper) < 1).ToArray();
            // Allow for the glyphs' side bearings.
            Assert.InRange(columns[0], 0, text.Size / 8);
            // For a width of 64 and a text size of 20, the last inked column must lie between 59
            // and 63.
            Assert.InRange(columns[^1], inside.Width - 1 - (text.Size / 5), inside.Width - 1);
            // The one-pixel frame around the text is intact: no glyph reaches beyond the bounds.
            var beyond = new Rect(position.X + inside.Width + 2, position.Y, 10, size.Y);
            Assert.Equal(1, screenshot.Fraction(beyond, Palette.Paper));
        }
        Assert.Equal(new Vector2(64, 18), writing.Measured[0].Transform.Rect!.Size);
    }

    [Fact]
    public void Two_thousand_changing_texts_do_not_allocate()
    {
        using var gallery = new GalleryWindow("abacus");
        var before = gallery.TakeScreenshot();
        // Warm up: glyphs are rasterized on first use.
        gallery.Step(20);
        // Counts this thread only, which suffices because the gallery window runs its worker tasks
        // inline. Screenshots allocate, so both are taken outside the measured steps.
        var garbage = GC.GetAllocatedBytesForCurrentThread();
        gallery.Step(10);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - garbage);
        var after = gallery.TakeScreenshot();
        // Samples every tenth row, 0 to 70, to show that the texts really changed while nothing
        // was allocated.
        for (var row = 0; row < 80; row += 10)
        {
            var numbers = new Rect(Origin.X, Origin.Y + 970 - (row * 12), 620, 12);
            Assert.NotEqual(before.Colors(numbers), after.Colors(numbers));
        }
    }
}
