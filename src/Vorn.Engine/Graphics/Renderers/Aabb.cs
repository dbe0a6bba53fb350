using System.Numerics;

namespace Vorn.Engine;

/// <summary>Helpers for axis-aligned bounding boxes, given as minimum and maximum corners.</summary>
static class Aabb
{
    /// <summary>Returns the axis-aligned bounds of the transformed box.</summary>
    public static (Vector3 Min, Vector3 Max) Transform((Vector3 Min, Vector3 Max) box, in Matrix4x4 matrix)
    {
        var center = Vector3.Transform((box.Min + box.Max) / 2, matrix);
        var extents = (box.Max - box.Min) / 2;
        var newExtents = (extents.X * Vector3.Abs(matrix.X.AsVector3()))
            + (extents.Y * Vector3.Abs(matrix.Y.AsVector3()))
            + (extents.Z * Vector3.Abs(matrix.Z.AsVector3()));
        return (center - newExtents, center + newExtents);
    }
}
