using System.Numerics;

namespace Vorn.Engine.Platform;

/// <summary>
/// The frame's rectangle in the window: centred and as large as its aspect ratio allows, with bars filling the rest.
/// Measured in physical pixels from the lower left corner.
/// </summary>
readonly record struct Letterbox
{
    readonly Vector2 scale;

    public Letterbox(int frameWidth, int frameHeight, int visibleWidth, int visibleHeight)
    {
        var zoom = Math.Min(visibleWidth / (float)frameWidth, visibleHeight / (float)frameHeight);
        // Rounding on high-DPI displays can leave the window a pixel or two off; don't blur the frame by scaling for that.
        if (Math.Abs(zoom - 1) < 0.003f) zoom = 1;
        Width = Math.Max(1, (int)MathF.Round(frameWidth * zoom));
        Height = Math.Max(1, (int)MathF.Round(frameHeight * zoom));
        X = (visibleWidth - Width) / 2;
        Y = (visibleHeight - Height) / 2;
        scale = new Vector2(Width / (float)frameWidth, Height / (float)frameHeight);
    }

    public int X { get; }
    public int Y { get; }
    public int Width { get; }
    public int Height { get; }

    /// <summary>Converts window pixels to frame pixels.</summary>
    public Vector2 WindowToFrame(Vector2 windowPoint) => (windowPoint - new Vector2(X, Y)) / scale;

    public Vector2 FrameToWindow(Vector2 framePoint) => (framePoint * scale) + new Vector2(X, Y);
}
