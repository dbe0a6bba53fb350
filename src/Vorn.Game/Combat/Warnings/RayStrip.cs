using System.Numerics;

namespace Vorn.Core;

/// <summary>Builds the mesh data of fans and rings. Ray k has the outer vertex 2k and the inner vertex 2k + 1.</summary>
static class RayStrip
{
    /// <param name="firstAngle">In degrees from +x toward +z, like <paramref name="step"/>.</param>
    public static Vector3[] Points(int rays, float firstAngle, float step, float inner, float outer)
    {
        var points = new Vector3[rays * 2];
        for (var ray = 0; ray < rays; ray++)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(firstAngle + (ray * step)));
            var direction = new Vector3(cos, 0, sin);
            points[ray * 2] = direction * outer;
            points[(ray * 2) + 1] = direction * inner;
        }
        return points;
    }

    /// <summary>With as many segments as rays, the last segment closes the ring.</summary>
    public static int[] Triangles(int segments, int rays)
    {
        List<int> indices = [];
        for (var segment = 0; segment < segments; segment++)
        {
            var (outer, nextOuter) = (segment * 2, (segment + 1) % rays * 2);
            indices.AddRange(outer, outer + 1, nextOuter, nextOuter, outer + 1, nextOuter + 1);
        }
        return [.. indices];
    }

    public static Vector2[] Uvs(int vertices) =>
        [.. Enumerable.Range(0, vertices).Select(static vertex => vertex % 2 == 0 ? Vector2.UnitY : Vector2.Zero)];
}
