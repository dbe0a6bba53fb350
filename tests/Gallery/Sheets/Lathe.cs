using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>Turned things, such as vases and bowls.</summary>
static class Lathe
{
    const int Sides = 64, StepsBetween = 6;

    /// <summary>A smooth outline, turned about the y axis. The texture goes around once, and from the start to the end.</summary>
    /// <param name="outline">Distances from the axis and heights. Seen to the right of the axis, it runs upwards outside.</param>
    public static Mesh Turn(params ReadOnlySpan<Vector2> outline)
    {
        var points = Smooth(outline);
        var lengths = new float[points.Length];
        for (var i = 1; i < points.Length; i++) lengths[i] = lengths[i - 1] + Vector2.Distance(points[i - 1], points[i]);
        var mesh = new Mesh
        {
            Vertices = new Vector3[points.Length * (Sides + 1)],
            Normals = new Vector3[points.Length * (Sides + 1)],
            Uv = new Vector2[points.Length * (Sides + 1)],
        };
        var triangles = new List<int>();
        for (var i = 0; i < mesh.Vertices.Length; i++)
        {
            var (ring, side) = (i / (Sides + 1), i % (Sides + 1));
            var way = (points[Math.Min(ring + 1, points.Length - 1)] - points[Math.Max(ring - 1, 0)]).Normalized();
            var (sin, cos) = MathF.SinCos(side * MathF.Tau / Sides);
            mesh.Vertices[i] = new Vector3(cos * points[ring].X, points[ring].Y, sin * points[ring].X);
            mesh.Normals[i] = new Vector3(cos * way.Y, -way.X, sin * way.Y);
            mesh.Uv[i] = new Vector2(side / (float)Sides, lengths[ring] / lengths[^1]);
            if (ring == points.Length - 1 || side == Sides) continue;
            triangles.AddRange([i, i + Sides + 1, i + 1, i + 1, i + Sides + 1, i + Sides + 2]);
        }
        mesh.Submeshes.Add([.. triangles]);
        mesh.Changed();
        return mesh;
    }

    /// <summary>A curve through all points.</summary>
    static Vector2[] Smooth(ReadOnlySpan<Vector2> points)
    {
        var curve = new List<Vector2>();
        for (var i = 0; i < points.Length - 1; i++)
        {
            var (a, b, c, d) = (points[Math.Max(i - 1, 0)], points[i], points[i + 1], points[Math.Min(i + 2, points.Length - 1)]);
            for (var step = 0; step < StepsBetween; step++)
            {
                var t = step / (float)StepsBetween;
                var (bend, twist) = ((a * 2) - (b * 5) + (c * 4) - d, (b * 3) - a - (c * 3) + d);
                curve.Add(b + ((((((twist * t) + bend) * t) + c - a) * t) / 2));
            }
        }
        return [.. curve, points[^1]];
    }
}
