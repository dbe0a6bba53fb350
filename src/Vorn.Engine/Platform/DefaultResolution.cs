namespace Vorn.Engine.Platform;

/// <summary>Picks the default render resolution at start-up: portrait, 9:16.</summary>
static class DefaultResolution
{
    const float DisplayFraction = 0.9f;

    // Multiples of 18 x 32 are exactly 9:16 with even sides, so the centre falls on whole pixel coordinates.
    const int Width = 18, Height = 32, MaxSteps = 40;

    /// <param name="usableHeight">The display's height without taskbars, in physical pixels.</param>
    public static (int Width, int Height) For(int usableHeight)
    {
        var steps = Math.Clamp((int)(usableHeight * DisplayFraction / Height), 1, MaxSteps);
        return (steps * Width, steps * Height);
    }
}
