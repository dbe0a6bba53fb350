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
        var endRadius = words.NumberAfter("spiral", radius);
        var rise = words.NumberAfter("rise");
        var (up, inward) = MathF.SinCos(float.DegreesToRadians(words.NumberAfter("lean")));
        var steps = (int)MathF.Ceiling(Math.Abs(to - from) / DegreesPerPoint);
        var (path, across) = (new Vector3[steps + 1], new Vector3[steps + 1]);
        for (var i = 0; i <= steps; i++)
        {
            var along = (float)i / steps;
            var outward = Turns.Forward(float.Lerp(from, to, along));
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
        var path = Array.ConvertAll(Spline.Sample(points, PointsPerSpan), Rounded);
        return new Ribbon { Path = path, Segments = Math.Clamp(path.Length - 1, 24, 96) };
    }

    // Four decimals keep the templates, which are JSON, small.
    static Vector3 Rounded(Vector3 point) => Vector3.Round(point * 1e4f) / 1e4f;
}
