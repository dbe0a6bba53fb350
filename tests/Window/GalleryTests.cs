using System.Numerics;
using Vorn.Engine;
using Vorn.Gallery;
using Vorn.Gallery.Sheets;

namespace Vorn.Window.Tests;

/// <summary>Looks at each sheet for what only the graphics driver can get wrong. Their pictures stay in out/pictures.</summary>
[Collection(nameof(Visit))]
public sealed class GalleryTests
{
    static readonly Vector2 Origin = Sheet.Place.Min;

    [Fact]
    public void Meshes_are_lit_and_textured_and_a_second_camera_shows_them_in_the_interface()
    {
        using var visit = new Visit("porcelain");
        var photo = visit.Take();
        Color glaze = new Color32(243, 241, 232);
        var shade = new Color(glaze.R * 0.68f, glaze.G * 0.72f, glaze.B * 0.74f);
        var vase = new Rect(220, 400, 280, 400);
        Assert.InRange(photo.Share(vase, glaze), 0.2f, 0.7f);
        Assert.InRange(photo.Share(vase, shade), 0.05f, 0.4f);
        // The blue of its pattern, and the paper between the frame and the things.
        Assert.InRange(photo.Share(vase, new Color32(58, 95, 125)), 0.02f, 0.3f);
        Assert.Equal((Color32)Palette.Paper, photo[100, 900]);

        // The tray, seen from above, in the middle of what is left of that camera's background.
        var window = new Rect(Origin.X + 400, Origin.Y + 700, 180, 180);
        Assert.InRange(photo.Share(window, Palette.LightPorcelain), 0.05f, 0.3f);
        Assert.InRange(photo.Share(window, new Color32(130, 88, 58)), 0.2f, 0.7f);
    }

    [Fact]
    public void Sliced_borders_keep_their_pixels_and_tiles_repeat_them()
    {
        using var visit = new Visit("patterns");
        var photo = visit.Take();
        Vector2 wide = Origin + new Vector2(0, 830 + 130), high = Origin + new Vector2(0, 600 + 220);
        Assert.Equal(Corner(photo, wide), Corner(photo, high));
        var tiles = Enumerable.Range(0, 9).Select(i => photo.Colors(new Rect(Origin.X + 22 + (i * 64), Origin.Y + 352, 64, 64)));
        Assert.Single(tiles.DistinctBy(static tile => string.Join(' ', tile)));

        static List<Color32> Corner(Photo photo, Vector2 upperLeft) =>
            photo.Colors(new Rect(upperLeft.X, upperLeft.Y - 32, 32, 32));
    }

    [Fact]
    public void A_mask_in_a_mask_shows_only_what_lies_in_both()
    {
        using var visit = new Visit("gate");
        var photo = visit.Take();
        var gate = Origin + new Vector2(30, 240);
        // Of the lens, some lies outside the gate.
        Assert.Equal((Color32)Palette.Paper, photo[gate + new Vector2(542, 480)]);
        var sky = new Color(Palette.Paper.R, Palette.Paper.G * 0.86f, Palette.Paper.B * 0.62f);
        Assert.True(Photo.IsNear(sky, photo[gate + new Vector2(445, 480)]));
        Assert.Equal((Color32)Palette.Paper, photo[gate + new Vector2(300, 530)]);
    }

    [Fact]
    public void Texts_cover_the_pixels_that_were_measured()
    {
        using var visit = new Visit("writing");
        var photo = visit.Take();
        var writing = (Writing)visit.Sheet;
        // The long one fills four lines and stays within its width.
        var (left, top) = (writing.Paragraph.Transform.Position.X, writing.Paragraph.Transform.Position.Y + 204);
        for (var line = 1; line <= 4; line++)
        {
            Assert.InRange(photo.Share(new Rect(left, top - (line * 45), 400, 30), Palette.Paper), 0.5f, 0.95f);
        }
        Assert.Equal(1, photo.Share(new Rect(left + 530, top - 180, 20, 180), Palette.Paper));
        foreach (var text in writing.Measured)
        {
            var (place, size) = (text.Transform.Position.Xy(), text.Transform.Rect!.Size);
            var inside = new Rect(place.X, place.Y, MathF.Floor(size.X), size.Y);
            var columns = Enumerable.Range(0, (int)inside.Width)
                .Where(x => photo.Share(inside with { X = inside.X + x, Width = 1 }, Palette.Paper) < 1).ToArray();
            // Characters have a little room of their own on both sides.
            Assert.InRange(columns[0], 0, text.Size / 8);
            Assert.InRange(columns[^1], inside.Width - 1 - (text.Size / 5), inside.Width - 1);
            // Around it runs a frame of one pixel, and nothing reaches beyond.
            var beyond = new Rect(place.X + inside.Width + 2, place.Y, 10, size.Y);
            Assert.Equal(1, photo.Share(beyond, Palette.Paper));
        }
        Assert.Equal(new Vector2(64, 18), writing.Measured[0].Transform.Rect!.Size);
    }

    [Fact]
    public void Two_thousand_changing_texts_make_no_garbage()
    {
        using var visit = new Visit("abacus");
        var before = visit.Take();
        // Glyphs are made when they are first seen.
        visit.Step(20);
        var garbage = GC.GetAllocatedBytesForCurrentThread();
        visit.Step(10);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - garbage);
        var after = visit.Take();
        for (var row = 0; row < 80; row += 10)
        {
            var numbers = new Rect(Origin.X, Origin.Y + 970 - (row * 12), 620, 12);
            Assert.NotEqual(before.Colors(numbers), after.Colors(numbers));
        }
    }
}
