using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Geometry in the ground plane, where a <see cref="Vector2"/> holds x and z.</summary>
static class GroundPlane
{
    public static Rect Grown(this Rect rect, float margin) =>
        Rect.Between(rect.Min - new Vector2(margin), rect.Max + new Vector2(margin));

    public static Rect Around(Vector2 center, float radius) => Rect.Between(center, center).Grown(radius);

    public static Rect BoundsOf(IEnumerable<Vector2> points)
    {
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var point in points)
        {
            min = Vector2.Min(min, point);
            max = Vector2.Max(max, point);
        }
        return Rect.Between(min, max);
    }

    /// <summary>Covers the rectangle with squares, row by row from its lower left corner.</summary>
    public static IEnumerable<Rect> Squares(this Rect rect, float side)
    {
        for (var z = rect.Y; z < rect.Top; z += side)
        {
            for (var x = rect.X; x < rect.Right; x += side) yield return new Rect(x, z, side, side);
        }
    }

    /// <summary>The outline may run in either direction; its edges count as inside.</summary>
    public static bool ConvexContains(ReadOnlySpan<Vector2> outline, Vector2 point)
    {
        var (left, right, from) = (false, false, outline[^1]);
        foreach (var to in outline)
        {
            var side = ((to.X - from.X) * (point.Y - from.Y)) - ((to.Y - from.Y) * (point.X - from.X));
            left = left || side > 0;
            right = right || side < 0;
            from = to;
        }
        return left != right;
    }
}
