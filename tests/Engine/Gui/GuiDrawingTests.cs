/*
 * Checks the quads that GUI drawing calls leave behind: their areas, texture parts, colours,
 * corners and order. Each test puts its calls into stage.Draw, steps the stage and reads
 * stage.Quads. Plain is a second component that sets no state itself, so its quad reveals whatever
 * the callback failed to give back.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class GuiDrawingTests : IDisposable
{
    readonly GuiStage stage = new();
    readonly Texture2D wide = new(200, 100), other = new(10, 10);

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Texture_fills_its_rect_stretched_or_centre_cropped()
    {
        // The half pixel in X must survive, since textures, unlike glyphs, are not moved to whole
        // pixels.
        var area = new Rect(10.5f, 20, 50, 100);
        stage.Draw = gui =>
        {
            gui.DrawTexture(area, wide);
            gui.DrawTexture(area, wide, crop: true);
            gui.DrawTexture(new Rect(0, 0, 400, 100), wide, crop: true);
            // A rectangle without width and a missing texture add no quad, which leaves three from
            // five calls.
            gui.DrawTexture(area with { Width = 0 }, wide);
            gui.DrawTexture(area, null);
        };
        stage.Step();
        Assert.Equal([area, area, new Rect(0, 0, 400, 100)], stage.Quads.Select(quad => quad.Area));
        // The texture is twice as wide as high. An area of 50 x 100 shows a quarter of its width,
        // starting at (1 - 0.25) / 2 = 0.375; one of 400 x 100 shows half of its height, starting
        // at 0.25.
        Rect[] parts = [new(0, 0, 1, 1), new(0.375f, 0, 0.25f, 1), new(0, 0.25f, 1, 0.5f)];
        Assert.Equal(parts, stage.Quads.Select(quad => quad.Uv));
    }

    [Fact]
    public void Rotation_tint_and_depth_apply_to_later_draws_and_reset_per_component()
    {
        stage.Draw = gui =>
        {
            gui.Depth = 3;
            gui.Tint = new Color(1, 0, 0, 0.5f);
            using (gui.Rotated(90, new Vector2(100, 100))) gui.DrawTexture(new Rect(100, 100, 20, 10), other);
            gui.DrawTexture(new Rect(0, 0, 1, 1), other);
            gui.Depth = -1;
            gui.DrawTexture(new Rect(1, 0, 1, 1), wide);
            // The rotation is deliberately left open and the callback then throws; the next
            // component must still draw, unturned and untinted.
            gui.Rotated(45, Vector2.Zero);
            throw new InvalidOperationException("left in the middle");
        };
        stage.Add("next", new Plain(wide));
        // The second frame shows that the exception doesn't stop later frames either.
        stage.Step(2);
        // Greater depths are drawn first: 3, then Plain's quad, then -1. The last quad thus comes
        // from the callback although Plain draws in between.
        Assert.Equal([other, other, wide, wide], stage.Quads.Select(quad => quad.Texture));
        // Rotated 90 degrees clockwise: right becomes down, and down becomes left.
        Assert.True(stage.Quads[0].Corners[1].Near(new Vector2(100, 120)) &&
            stage.Quads[0].Corners[3].Near(new Vector2(90, 100)));
        // The tint outlives the using block, which ends only the rotation.
        Assert.Equal(new Color32(255, 0, 0, 128), stage.Quads[1].Color);
        Assert.Equal((new Rect(0, 0, 5, 5), Color32.White), (stage.Quads[2].Area, stage.Quads[2].Color));
        Assert.Equal(new Rect(1, 0, 1, 1), stage.Quads[3].Area);
    }

    [Fact]
    public void Text_is_aligned_by_its_style_and_overflows_its_rect()
    {
        // Without a typeface, Chinese characters are as wide as the font size and others half as wide.
        var style = new GuiStyle { Size = 20, Anchor = TextAnchor.MiddleCenter, Color = new Color(0, 1, 0) };
        stage.Draw = gui => gui.Label(new Rect(100.4f, 99.7f, 60, 60), "进度ab 中文", style);
        stage.Step();
        var glyphs = stage.Quads;
        // Seven characters give six quads, because the space has none.
        Assert.Equal(6, glyphs.Count);
        Assert.All(glyphs, glyph => Assert.Equal(new Color32(0, 255, 0), glyph.Color));
        Assert.All(glyphs, glyph => Assert.Equal(130, glyph.Area.Center.Y, 3f));
        Assert.All(glyphs, glyph => Assert.Equal((glyph.Area.X % 1, glyph.Area.Y % 1), (0, 0)));
        // The text is 4 * 20 + 3 * 10 = 110 wide in a rectangle of 60, so it sticks out equally on
        // both sides of the centre near 130.
        Assert.Equal(130, (glyphs[0].Area.X + glyphs[^1].Area.Right) / 2, 2f);
        Assert.InRange(glyphs[^1].Area.Right - glyphs[0].Area.X, 105, 125);

        // The callback captured style, so the next step sees the change, and the last glyph moves
        // to a lower line.
        style.Wrap = true;
        stage.Step();
        Assert.True(stage.Quads[^1].Area.Y > stage.Quads[0].Area.Y + 15);
    }

    sealed class Plain(Texture texture) : Component
    {
        protected internal override void OnGui() => App.Gui.DrawTexture(new Rect(0, 0, 5, 5), texture);
    }
}
