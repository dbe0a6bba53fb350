using System.Numerics;
using Vorn.Engine;
using Vorn.Gallery;

namespace Vorn.Window.Tests;

/// <summary>A captured frame. Coordinates are pixels from the lower left corner.</summary>
sealed class Screenshot(Texture2D texture)
{
    public static readonly Rect Whole = new(0, 0, SheetBrowser.Width, SheetBrowser.Height);

    public Color32 this[int x, int y]
    {
        get
        {
            var pixel = texture.Pixels.AsSpan(((y * texture.Width) + x) * 4, 4);
            return new Color32(pixel[0], pixel[1], pixel[2]);
        }
    }

    public Color32 this[Vector2 position] => this[(int)position.X, (int)position.Y];

    /// <summary>Returns the fraction of the area's pixels that are close to the colour.</summary>
    public float Fraction(Rect area, Color color) =>
        Colors(area).Count(found => IsNear(found, color)) / (area.Width * area.Height);

    public List<Color32> Colors(Rect area)
    {
        var colors = new List<Color32>();
        for (var y = (int)area.Y; y < (int)area.Top; y++)
        {
            for (var x = (int)area.X; x < (int)area.Right; x++) colors.Add(this[x, y]);
        }
        return colors;
    }

    public static bool IsNear(Color32 a, Color32 b) =>
        Math.Abs(a.R - b.R) + Math.Abs(a.G - b.G) + Math.Abs(a.B - b.B) <= 6;
}
