/*
 * Exercises pictures, turned drawing and text through the quads that a GUI frame produces. A test
 * hands its drawing calls to stage.Draw, lets the stage step and compares stage.Quads with areas,
 * texture parts and colours worked out by hand. The test of drawing state adds a Plain component,
 * which changes no state and so shows whether the callback's depth, tint and turn ended with it.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class GuiPictureTests : IDisposable
{
    readonly GuiStage stage = new();
    /// <summary>
    /// The sizes are chosen for cropping: a 2 to 1 picture has to lose its sides in a narrow area
    /// and its top and bottom in a broad one.
    /// </summary>
    readonly Texture2D wide = new(200, 100), other = new(10, 10);

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_texture_fills_exactly_its_area_stretched_or_cropped_around_its_middle()
    {
        var area = new Rect(10.5f, 20, 50, 100);
        stage.Draw = gui =>
        {
            gui.Picture(area, wide);
            gui.Picture(area, wide, crop: true);
            gui.Picture(new Rect(0, 0, 400, 100), wide, crop: true);
            // Neither this call nor the next yields a quad, and neither may throw.
            gui.Picture(area with { Width = 0 }, wide);
            gui.Picture(area, null);
        };
        stage.Step();
        Assert.Equal([area, area, new Rect(0, 0, 400, 100)], stage.Quads.Select(quad => quad.Area));
        // Parts are fractions of the texture. At a height of 100 the picture would be 200 wide, so
        // an area of 50 shows 50 / 200 = 0.25 of it. At a width of 400 it would be 200 high, so
        // 100 shows half.
        Rect[] parts = [new(0, 0, 1, 1), new(0.375f, 0, 0.25f, 1), new(0, 0.25f, 1, 0.5f)];
        Assert.Equal(parts, stage.Quads.Select(quad => quad.Part));
    }

    [Fact]
    public void Turning_tint_and_depth_hold_for_what_follows_and_end_with_the_component()
    {
        stage.Draw = gui =>
        {
            gui.Depth = 3;
            gui.Tint = new Color(1, 0, 0, 0.5f);
            using (gui.Turned(90, new Vector2(100, 100))) gui.Picture(new Rect(100, 100, 20, 10), other);
            gui.Picture(new Rect(0, 0, 1, 1), other);
            gui.Depth = -1;
            gui.Picture(new Rect(1, 0, 1, 1), wide);
            // The result is not disposed, so this turn is still in force when the exception ends
            // the callback.
            gui.Turned(45, Vector2.Zero);
            throw new InvalidOperationException("left in the middle");
        };
        stage.Add("next", new Plain(wide));
        stage.Step(2);
        // Quads come from back to front, the greatest depth first. Calls of equal depth keep their
        // order, as the two at depth 3 show.
        Assert.Equal([other, other, wide, wide], stage.Quads.Select(quad => quad.Texture));
        // A quarter clockwise: what ran to the right runs down, what ran down runs to the left.
        Assert.True(stage.Quads[0].Places[1].Near(new Vector2(100, 120)) && stage.Quads[0].Places[3].Near(new Vector2(90, 100)));
        // An alpha of 0.5 becomes 127.5 of 255 and is rounded up to 128.
        Assert.Equal(new Color32(255, 0, 0, 128), stage.Quads[1].Color);
        // Were the tint or the turn to leak, this quad would be red or have another area.
        Assert.Equal((new Rect(0, 0, 5, 5), Color32.White), (stage.Quads[2].Area, stage.Quads[2].Color));
        Assert.Equal(new Rect(1, 0, 1, 1), stage.Quads[3].Area);
    }

    [Fact]
    public void A_text_lies_in_its_area_as_its_style_says_and_runs_over_where_it_does_not_fit()
    {
        // Without a typeface, Chinese characters are as wide as their size and others half of it.
        var style = new GuiStyle { Size = 20, Anchor = TextAnchor.MiddleCenter, Color = new Color(0, 1, 0) };
        // The area's centre is (130.4, 129.7); its odd fractions are there to show that glyphs
        // still land on whole pixels.
        stage.Draw = gui => gui.Label(new Rect(100.4f, 99.7f, 60, 60), "进度ab 中文", style);
        stage.Step();
        var glyphs = stage.Quads;
        Assert.Equal(6, glyphs.Count);
        Assert.All(glyphs, glyph => Assert.Equal(new Color32(0, 255, 0), glyph.Color));
        Assert.All(glyphs, glyph => Assert.Equal(130, glyph.Area.Center.Y, 3f));
        Assert.All(glyphs, glyph => Assert.Equal((glyph.Area.X % 1, glyph.Area.Y % 1), (0, 0)));
        Assert.Equal(130, (glyphs[0].Area.X + glyphs[^1].Area.Right) / 2, 2f);
        // The expected width is 110, from four characters of 20 and three, the space included, of
        // 10. The range leaves room for the margins of the glyphs.
        Assert.InRange(glyphs[^1].Area.Right - glyphs[0].Area.X, 105, 125);

        style.Wrap = true;
        stage.Step();
        // With wrapping on, 110 no longer fits into 60, so the last glyph must be most of a line
        // height below the first.
        Assert.True(stage.Quads[^1].Area.Y > stage.Quads[0].Area.Y + 15);
    }

    /// <summary>
    /// Draws with whatever state it is given, which makes it a probe for state left by an earlier
    /// component.
    /// </summary>
    sealed class Plain(Texture texture) : Component
    {
        protected internal override void OnGui() => App.Gui.Picture(new Rect(0, 0, 5, 5), texture);
    }
}
