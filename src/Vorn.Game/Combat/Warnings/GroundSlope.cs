using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Lays a flat shape along the ground, so that a hillside doesn't bury its far end.</summary>
static class GroundSlope
{
    const int MaxSamples = 12;

    /// <summary>In square metres. Keeps the slope level along any direction that the samples don't cover.</summary>
    const float Damping = 0.1f;

    /// <summary>
    /// Returns the shape's local-to-world matrix. It shears the shape onto the plane through <paramref name="origin"/> that best
    /// fits the navigation mesh below it. Only heights change, so the shape still covers the same ground.
    /// </summary>
    public static Matrix4x4 Lay(ReadOnlySpan<Vector3> points, Vector3 origin, Quaternion rotation)
    {
        // An odd stride visits both the near and the far vertices, which alternate.
        var stride = (points.Length / MaxSamples) | 1;
        // Least squares for height = slope.X * x + slope.Y * z.
        var (xx, xz, zz, rise) = (Damping, 0f, Damping, Vector2.Zero);
        for (var i = 0; i < points.Length; i += stride)
        {
            var point = origin + Vector3.Transform(points[i], rotation);
            if (NavmeshManager.Instance.FindNearestOrNull(point) - origin is not { } ground) continue;
            xx += ground.X * ground.X;
            xz += ground.X * ground.Z;
            zz += ground.Z * ground.Z;
            rise += ground.OnGround() * ground.Y;
        }
        var slope = new Vector2((rise.X * zz) - (rise.Y * xz), (rise.Y * xx) - (rise.X * xz)) / ((xx * zz) - (xz * xz));
        var shear = Matrix4x4.Identity with { M12 = slope.X, M32 = slope.Y, Translation = origin };
        return Matrix4x4.CreateFromQuaternion(rotation) * shear;
    }
}
