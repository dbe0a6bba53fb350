using System.Numerics;

namespace Vorn.Engine;

/// <summary>Boxes along the axes, given by their lowest and their highest corner.</summary>
static class Box
{
    /// <summary>The box around another one after that was placed.</summary>
    public static (Vector3 Min, Vector3 Max) Place((Vector3 Min, Vector3 Max) box, in Matrix4x4 placement)
    {
        var middle = Vector3.Transform((box.Min + box.Max) / 2, placement);
        var half = (box.Max - box.Min) / 2;
        var reach = (half.X * Vector3.Abs(placement.X.AsVector3()))
            + (half.Y * Vector3.Abs(placement.Y.AsVector3()))
            + (half.Z * Vector3.Abs(placement.Z.AsVector3()));
        return (middle - reach, middle + reach);
    }
}

/// <summary>The part of the world that a view shows, as the six planes around it; their normals point inwards.</summary>
readonly struct Frustum
{
    readonly Vector4 left, right, bottom, top, near, far;

    public Frustum(in Matrix4x4 worldToClip)
    {
        var columns = Matrix4x4.Transpose(worldToClip);
        (left, right) = (columns.W + columns.X, columns.W - columns.X);
        (bottom, top) = (columns.W + columns.Y, columns.W - columns.Y);
        (near, far) = (columns.W + columns.Z, columns.W - columns.Z);
    }

    /// <summary>False for certain when no part of the box is seen; it may be true for one just beside the edge.</summary>
    public bool Shows((Vector3 Min, Vector3 Max) box)
    {
        var middle = (box.Min + box.Max) / 2;
        var half = (box.Max - box.Min) / 2;
        return Reaches(left, middle, half) && Reaches(right, middle, half) && Reaches(near, middle, half)
            && Reaches(bottom, middle, half) && Reaches(top, middle, half) && Reaches(far, middle, half);
    }

    static bool Reaches(Vector4 plane, Vector3 middle, Vector3 half)
    {
        var normal = plane.AsVector3();
        return Vector3.Dot(normal, middle) + Vector3.Dot(Vector3.Abs(normal), half) + plane.W >= 0;
    }
}
