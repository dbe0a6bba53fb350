using System.Numerics;

namespace Vorn.Packing;

/// <summary>
/// Mirrors x. That turns a figure's right side into its left, and glTF's right-handed axes into ours, with y still up and models
/// still facing +z.
/// </summary>
static class Mirror
{
    public static readonly Matrix4x4 Matrix = Matrix4x4.CreateScale(-1, 1, 1);

    public static Vector3 Of(Vector3 position) => position with { X = -position.X };

    public static Quaternion Of(Quaternion rotation) => rotation with { Y = -rotation.Y, Z = -rotation.Z };

    public static Matrix4x4 Of(Matrix4x4 transform) => Matrix * transform * Matrix;
}
