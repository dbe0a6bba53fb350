namespace Vorn.Engine.Platform;

/// <summary>The size of the picture, chosen once at the start: upright, nine to sixteen.</summary>
static class PictureSize
{
    const float ShareOfDisplay = 0.9f;

    // The picture's size is a multiple of 18 x 32: exactly nine to sixteen with even sides, so that its middle is a whole pixel.
    const int Width = 18, Height = 32, MostSteps = 40;

    /// <param name="usableHeight">Of the display without its panels, in real pixels.</param>
    public static (int Width, int Height) For(int usableHeight)
    {
        var steps = Math.Clamp((int)(usableHeight * ShareOfDisplay / Height), 1, MostSteps);
        return (steps * Width, steps * Height);
    }
}
