using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Converts plain numbers from tables and scripts to engine types.</summary>
public static class FormatChangeTool
{
    const float DegreesToRadians = 0.017453292f;

    /// <summary>A direction on the ground: 0 degrees is to the right, 90 forward.</summary>
    public static Vector3 AngleToDir(float angle)
    {
        var (forward, right) = MathF.SinCos(angle * DegreesToRadians);
        return new Vector3(right, 0, forward);
    }

    /// <summary>With two numbers z is 1, as suits a scale. Any count other than two or three returns zero.</summary>
    public static Vector3 ChangeFloatArrayToVec3(float[]? floatArray) => floatArray switch
    {
        [var x, var y] => new Vector3(x, y, 1),
        [var x, var y, var z] => new Vector3(x, y, z),
        _ => Vector3.Zero,
    };

    /// <summary>White when there are fewer than three numbers.</summary>
    public static Color ChangeFloatArrayToColor(float[]? floatArray) => floatArray switch
    {
        [var red, var green, var blue] => new Color(red, green, blue),
        [var red, var green, var blue, var alpha, ..] => new Color(red, green, blue, alpha),
        _ => Color.White,
    };

    /// <summary>The rotation of a transform matrix; identity for an all-zero matrix.</summary>
    public static Quaternion QuaternionFromMatrix(Matrix4x4 m) => Rotation.Of(m);
}
