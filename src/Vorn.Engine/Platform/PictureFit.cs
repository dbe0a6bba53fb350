using System.Numerics;

namespace Vorn.Engine.Platform;

/// <summary>
/// Where the picture lies in the visible part of the window: as large as its shape allows, in the middle, with bars beside it.
/// Counted in real pixels from the lower left corner.
/// </summary>
readonly record struct PictureFit
{
    readonly Vector2 scale;

    public PictureFit(int pictureWidth, int pictureHeight, int visibleWidth, int visibleHeight)
    {
        var zoom = Math.Min(visibleWidth / (float)pictureWidth, visibleHeight / (float)pictureHeight);
        // A window that is off by a pixel or two, as rounding on a dense display makes it, is no reason to blur the picture.
        if (Math.Abs(zoom - 1) < 0.003f) zoom = 1;
        Width = Math.Max(1, (int)MathF.Round(pictureWidth * zoom));
        Height = Math.Max(1, (int)MathF.Round(pictureHeight * zoom));
        X = (visibleWidth - Width) / 2;
        Y = (visibleHeight - Height) / 2;
        scale = new Vector2(Width / (float)pictureWidth, Height / (float)pictureHeight);
    }

    public int X { get; }
    public int Y { get; }
    public int Width { get; }
    public int Height { get; }

    /// <summary>The place in the picture that is seen at a place in the window.</summary>
    public Vector2 ToPicture(Vector2 visible) => (visible - new Vector2(X, Y)) / scale;

    public Vector2 ToVisible(Vector2 picture) => (picture * scale) + new Vector2(X, Y);
}
