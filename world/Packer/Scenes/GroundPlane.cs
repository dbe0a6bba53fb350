using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Geometry in the ground plane, where a <see cref="Vector2"/> holds x and z.</summary>
static class GroundPlane
{
    public static Vector2 OnGround(this Vector3 position) => new(position.X, position.Z);

    public static Vector3 AtHeight(this Vector2 point, float y) => new(point.X, y, point.Y);

    public static Rect Grown(this Rect rect, float margin) =>
        Rect.Between(rect.Min - new Vector2(margin), rect.Max + new Vector2(margin));

    public static Rect Around(Vector2 center, float radius) => Rect.Between(center, center).Grown(radius);

    public static Rect BoundsOf(IEnumerable<Vector2> points)
    {
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var point in points) (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        return Rect.Between(min, max);
    }

    /// <summary>Positive if <paramref name="b"/> points to the left of <paramref name="a"/>.</summary>
    public static float Cross(Vector2 a, Vector2 b) => (a.X * b.Y) - (a.Y * b.X);
}
