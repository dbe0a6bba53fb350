using System.Numerics;

namespace Vorn.Engine;

/// <summary>Left-handed projections into a clip space whose depth runs from -1 (near) to 1 (far).</summary>
public static class Projection
{
    /// <param name="fieldOfView">Vertical, in degrees.</param>
    /// <param name="aspect">Width divided by height.</param>
    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far)
    {
        var scale = 1 / MathF.Tan(float.DegreesToRadians(fieldOfView) / 2);
        return new Matrix4x4(
            scale / aspect, 0, 0, 0,
            0, scale, 0, 0,
            0, 0, (far + near) / (far - near), 1,
            0, 0, -2 * far * near / (far - near), 0);
    }

    /// <param name="halfHeight">Half the height of the view, in world units.</param>
    public static Matrix4x4 Orthographic(float halfHeight, float aspect, float near, float far) => new(
        1 / (halfHeight * aspect), 0, 0, 0,
        0, 1 / halfHeight, 0, 0,
        0, 0, 2 / (far - near), 0,
        0, 0, -(far + near) / (far - near), 1);
}
