using System.Numerics;

namespace Vorn.Engine;

static class Areas
{
    /// <summary>An empty rectangle that overlaps nothing.</summary>
    public static readonly Rect Nowhere = new(float.PositiveInfinity, float.PositiveInfinity, 0, 0);

    /// <summary>Returns the axis-aligned bounds of the transformed rectangle.</summary>
    public static Rect Transformed(this Rect area, in Matrix4x4 toWorld)
    {
        var center = Vector3.Transform(new Vector3(area.Center, 0), toWorld).Xy();
        var extents = (Vector2.Abs(new Vector2(toWorld.M11, toWorld.M12)) * area.Width / 2)
            + (Vector2.Abs(new Vector2(toWorld.M21, toWorld.M22)) * area.Height / 2);
        return Rect.Between(center - extents, center + extents);
    }

    public static Rect Intersect(this Rect a, Rect b) =>
        a.Overlaps(b) ? Rect.Between(Vector2.Max(a.Min, b.Min), Vector2.Min(a.Max, b.Max)) : Nowhere;

    /// <summary>Returns the rectangle expanded by the margin on each side.</summary>
    public static Rect Grown(this Rect area, float margin) =>
        new(area.X - margin, area.Y - margin, area.Width + (2 * margin), area.Height + (2 * margin));
}
