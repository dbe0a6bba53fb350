using System.Numerics;

namespace Vorn.Engine;

/// <summary>A view frustum as six planes whose normals point inwards.</summary>
readonly struct Frustum
{
    readonly Vector4 left, right, bottom, top, near, far;

    public Frustum(in Matrix4x4 worldToClip)
    {
        var columns = Matrix4x4.Transpose(worldToClip);
        left = columns.W + columns.X;
        right = columns.W - columns.X;
        bottom = columns.W + columns.Y;
        top = columns.W - columns.Y;
        near = columns.W + columns.Z;
        far = columns.W - columns.Z;
    }

    /// <summary>Conservative: false only if the box is entirely outside, but may be true for a box just past an edge.</summary>
    public bool Intersects((Vector3 Min, Vector3 Max) box)
    {
        var center = (box.Min + box.Max) / 2;
        var extents = (box.Max - box.Min) / 2;
        return IsInside(left, center, extents) && IsInside(right, center, extents) && IsInside(near, center, extents)
            && IsInside(bottom, center, extents) && IsInside(top, center, extents) && IsInside(far, center, extents);
    }

    static bool IsInside(Vector4 plane, Vector3 center, Vector3 extents)
    {
        var normal = plane.AsVector3();
        return Vector3.Dot(normal, center) + Vector3.Dot(Vector3.Abs(normal), extents) + plane.W >= 0;
    }
}
