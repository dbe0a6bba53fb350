using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>The skinning matrices of one skeleton, in the layout of the shaders' uniform block.</summary>
sealed class BonePalette
{
    BoneMatrix[] matrices = [];

    public ReadOnlySpan<BoneMatrix> Matrices => matrices;

    /// <summary>Incremented on every change, so that the device knows when to upload the matrices again.</summary>
    public int Version { get; private set; }

    public Span<BoneMatrix> Edit(int count)
    {
        if (matrices.Length != count) matrices = new BoneMatrix[count];
        Version++;
        return matrices;
    }
}

/// <summary>An affine matrix as three vectors; each gives one coordinate by a dot product with (position, 1).</summary>
[StructLayout(LayoutKind.Sequential)]
readonly struct BoneMatrix
{
    readonly Vector4 x, y, z;

    public BoneMatrix(in Matrix4x4 matrix)
    {
        var columns = Matrix4x4.Transpose(matrix);
        x = columns.X;
        y = columns.Y;
        z = columns.Z;
    }

    public Matrix4x4 ToMatrix() => Matrix4x4.Transpose(Matrix4x4.Create(x, y, z, Vector4.UnitW));
}
