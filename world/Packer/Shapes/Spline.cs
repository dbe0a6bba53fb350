using System.Numerics;

namespace Vorn.Packing;

static class Spline
{
    /// <summary>The Catmull-Rom curve from <paramref name="b"/> (t = 0) to <paramref name="c"/> (t = 1).</summary>
    public static Vector3 CatmullRom(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        b + (0.5f * t * (c - a + (t * ((2 * a) - (5 * b) + (4 * c) - d + (t * ((3 * (b - c)) + d - a))))));

    /// <summary>Samples the Catmull-Rom curve through all points, both ends included.</summary>
    public static Vector3[] Sample(List<Vector3> points, int stepsPerSpan)
    {
        var samples = new Vector3[((points.Count - 1) * stepsPerSpan) + 1];
        for (var i = 0; i < samples.Length; i++)
        {
            var (span, step) = Math.DivRem(i, stepsPerSpan);
            samples[i] = CatmullRom(At(span - 1), At(span), At(span + 1), At(span + 2), (float)step / stepsPerSpan);
        }
        return samples;

        Vector3 At(int index) => points[Math.Clamp(index, 0, points.Count - 1)];
    }
}
