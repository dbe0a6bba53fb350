/*
 * Checks how a 720 by 1280 frame is fitted into a window, with points mapped both ways, and which
 * window size is chosen for a display height.
 */
using System.Numerics;
using Vorn.Engine.Platform;

namespace Vorn.Engine.Tests;

public sealed class LetterboxTests
{
    /// <summary>
    /// A 360 by 800 window gives a scale of 0.5, so the viewport is 360 by 640 at y = (800 - 640) /
    /// 2 = 80. An empty window still gets 1 by 1.
    /// </summary>
    [Theory]
    [InlineData(720, 1280, 0, 0, 720, 1280)]
    [InlineData(1440, 1280, 360, 0, 720, 1280)]
    [InlineData(1440, 2560, 0, 0, 1440, 2560)]
    [InlineData(360, 800, 0, 80, 360, 640)]
    [InlineData(721, 1279, 0, 0, 720, 1280)]
    [InlineData(0, 0, 0, 0, 1, 1)]
    public void Viewport_keeps_its_aspect_ratio_and_is_centred(
        int width, int height, int x, int y, int shownWidth, int shownHeight)
    {
        var fit = new Letterbox(720, 1280, width, height);
        Assert.Equal((x, y, shownWidth, shownHeight), (fit.X, fit.Y, fit.Width, fit.Height));
        Assert.Equal(new Vector2(x, y), fit.FrameToWindow(Vector2.Zero));
        Assert.Equal(new Vector2(x + shownWidth, y + shownHeight), fit.FrameToWindow(new Vector2(720, 1280)));
        Assert.True(fit.WindowToFrame(fit.FrameToWindow(new Vector2(100, 200))).Near(new Vector2(100, 200)));
    }

    /// <summary>
    /// The sizes are multiples of 9 by 16: 1040 * 0.9 = 936 holds 58 whole units of 16, which gives
    /// 522 by 928.
    /// </summary>
    [Theory]
    [InlineData(1040, 522, 928)]
    [InlineData(1400, 702, 1248)]
    [InlineData(2100, 720, 1280)]
    [InlineData(0, 18, 32)]
    public void Window_takes_nine_tenths_of_the_display_height(int usableHeight, int width, int height) =>
        Assert.Equal((width, height), DefaultResolution.For(usableHeight));
}
