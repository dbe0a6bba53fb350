/*
 * Turns a two-dimensional outline into a round mesh. Revolve first smooths the outline with
 * SampleSpline, then makes one ring of vertices for each sampled point and joins neighbouring
 * rings with triangles. The outline needs at least two distinct points, because V is divided by
 * its total length.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>Builds surfaces of revolution, such as vases and bowls.</summary>
static class Lathe
{
    const int Sides = 64, StepsPerSegment = 6;

    /// <summary>Revolves a smoothed outline about the y axis. U wraps around once; V runs along the outline.</summary>
    /// <param name="outline">(radius, height) points, ordered upwards along the outer surface.</param>
    public static Mesh Revolve(params ReadOnlySpan<Vector2> outline)
    {
        var points = SampleSpline(outline);
        // Running length of the curve up to each point, so that V advances by distance and not by
        // point count.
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
            // Each ring has 65 vertices for 64 sides: the last repeats the first position with U =
            // 1, so the texture closes without running backwards.
            var (ring, side) = (i / (Sides + 1), i % (Sides + 1));
            // Direction between the neighbouring points; at the two ends the point itself stands
            // in for the missing neighbour.
            var tangent = (points[Math.Min(ring + 1, points.Length - 1)] - points[Math.Max(ring - 1, 0)]).Normalized();
            var (sin, cos) = MathF.SinCos(side * MathF.Tau / Sides);
            mesh.Vertices[i] = new Vector3(cos * points[ring].X, points[ring].Y, sin * points[ring].X);
            // The tangent turned a quarter outwards: an outline going straight up, (0, 1), gives
            // (cos, 0, sin).
            mesh.Normals[i] = new Vector3(cos * tangent.Y, -tangent.X, sin * tangent.Y);
            mesh.Uv[i] = new Vector2(side / (float)Sides, lengths[ring] / lengths[^1]);
            // The last ring and the repeated seam vertex start no quad.
            if (ring == points.Length - 1 || side == Sides) continue;
            triangles.AddRange([i, i + Sides + 1, i + 1, i + 1, i + Sides + 1, i + Sides + 2]);
        }
        mesh.Submeshes.Add([.. triangles]);
        mesh.MarkChanged();
        return mesh;
    }

    /// <summary>Samples a Catmull-Rom spline through the points.</summary>
    static Vector2[] SampleSpline(ReadOnlySpan<Vector2> points)
    {
        var curve = new List<Vector2>();
        for (var i = 0; i < points.Length - 1; i++)
        {
            var (a, b, c, d) = (points[Math.Max(i - 1, 0)], points[i], points[i + 1], points[Math.Min(i + 2, points.Length - 1)]);
            for (var step = 0; step < StepsPerSegment; step++)
            {
                // Stays below 1, because the next segment begins with this segment's end; the
                // final point is added after the loop. Nine points give 8 * 6 + 1 = 49 samples.
                var t = step / (float)StepsPerSegment;
                var (quadratic, cubic) = ((a * 2) - (b * 5) + (c * 4) - d, (b * 3) - a - (c * 3) + d);
                curve.Add(b + ((((((cubic * t) + quadratic) * t) + c - a) * t) / 2));
            }
        }
        return [.. curve, points[^1]];
    }
}
