using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads the path of a stroke.</summary>
static class StrokePath
{
    const float DegreesPerPoint = 5;
    const int PointsPerSpan = 8;

    /// <summary>"RADIUS FROM TO [spiral RADIUS] [rise HEIGHT] [lean DEGREES]", around the y axis; the angles are yaws.</summary>
    public static Ribbon Arc(WordReader words)
    {
        var (radius, from, to) = (words.Positive(), words.Number(), words.Number());
        if (from == to) throw words.Error("The arc has no length.");
        var endRadius = words.Accept("spiral") ? words.Number() : radius;
        var rise = words.Accept("rise") ? words.Number() : 0;
        var (up, inward) = MathF.SinCos(float.DegreesToRadians(words.Accept("lean") ? words.Number() : 0));
        var steps = (int)MathF.Ceiling(Math.Abs(to - from) / DegreesPerPoint);
        var (path, across) = (new Vector3[steps + 1], new Vector3[steps + 1]);
        for (var i = 0; i <= steps; i++)
        {
            var along = (float)i / steps;
            var outward = Vector3.Transform(Vector3.UnitZ, Rotation.FromYaw(float.Lerp(from, to, along)));
            path[i] = Rounded((outward * float.Lerp(radius, endRadius, along)) with { Y = rise * along });
            across[i] = Rounded((outward * -inward) with { Y = up });
        }
        return new Ribbon { Path = path, Across = across, Segments = Math.Clamp(steps, 24, 96) };
    }

    /// <summary>"X Y Z X Y Z ...": a smooth curve through two or more points. The stroke faces the camera.</summary>
    public static Ribbon Through(WordReader words)
    {
        List<Vector3> points = [words.Vector3(), words.Vector3()];
        while (!words.AtEnd) points.Add(words.Vector3());
        var steps = (points.Count - 1) * PointsPerSpan;
        var path = new Vector3[steps + 1];
        for (var i = 0; i <= steps; i++)
        {
            var (span, step) = Math.DivRem(i, PointsPerSpan);
            path[i] = Rounded(Spline.CatmullRom(At(span - 1), At(span), At(span + 1), At(span + 2), (float)step / PointsPerSpan));
        }
        return new Ribbon { Path = path, Segments = Math.Clamp(steps, 24, 96) };

        Vector3 At(int index) => points[Math.Clamp(index, 0, points.Count - 1)];
    }

    // Four decimals keep the templates, which are JSON, small.
    static Vector3 Rounded(Vector3 point) => Vector3.Round(point * 1e4f) / 1e4f;
}
