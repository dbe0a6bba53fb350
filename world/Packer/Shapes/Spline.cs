using System.Numerics;

namespace Vorn.Packing;

static class Spline
{
    /// <summary>The Catmull-Rom curve from <paramref name="b"/> (t = 0) to <paramref name="c"/> (t = 1).</summary>
    public static Vector3 CatmullRom(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        b + (0.5f * t * (c - a + (t * ((2 * a) - (5 * b) + (4 * c) - d + (t * ((3 * (b - c)) + d - a))))));
}
