/*
 * Checks the static conversions of FormatChangeTool from angles, number lists and matrices to
 * engine types, including input that is too short, too long, null or zero.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public class FormatChangeToolTests
{
    /// <summary>
    /// The direction is (cos, 0, sin) of the angle in degrees, so 90 points along positive Z.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(90, 0, 1)]
    [InlineData(180, -1, 0)]
    public void Angles_run_from_right_to_forward(float angle, float x, float z) =>
        Assert.True(FormatChangeTool.AngleToDir(angle).Near(new Vector3(x, 0, z)));

    [Fact]
    public void Short_lists_are_padded()
    {
        // A missing third number becomes 1, not 0. Four numbers or null give the zero vector.
        Assert.Equal(
            [new(2, 3, 1), new(2, 3, 4), default, default],
            new float[]?[] { [2, 3], [2, 3, 4], [1, 2, 3, 4], null }.Select(FormatChangeTool.ChangeFloatArrayToVec3));
        // Fewer than three numbers give white, and numbers after the fourth are ignored.
        Assert.Equal(
            [Color.White, new(0.5f, 0.6f, 0.7f), new(0.1f, 0.2f, 0.3f, 0.4f), Color.White],
            new float[]?[] { [0.2f, 0.4f], [0.5f, 0.6f, 0.7f], [0.1f, 0.2f, 0.3f, 0.4f, 9], null }
                .Select(FormatChangeTool.ChangeFloatArrayToColor));
    }

    [Fact]
    public void Rotation_is_extracted_regardless_of_scale()
    {
        var turned = Rotation.FromEuler(new Vector3(20, 70, 0));
        var read = FormatChangeTool.QuaternionFromMatrix(Matrix4x4.CreateScale(3) * Matrix4x4.CreateFromQuaternion(turned));
        // Compares turned vectors instead of quaternions, because q and -q are the same rotation.
        Assert.True(Vector3.Transform(Vector3.One, read).Near(Vector3.Transform(Vector3.One, turned)));
        // A zero matrix has no axes to read a rotation from, so the result falls back to identity.
        Assert.Equal(Quaternion.Identity, FormatChangeTool.QuaternionFromMatrix(default));
    }
}
