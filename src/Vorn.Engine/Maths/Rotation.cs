using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// Rotations in degrees in a left-handed world (x right, y up, z forward): yaw 90 turns forward to the right,
/// pitch 90 looks straight down. Roll is applied first, then pitch, then yaw.
/// </summary>
public static class Rotation
{
    public static Quaternion FromEuler(Vector3 degrees) => Quaternion.CreateFromYawPitchRoll(
        float.DegreesToRadians(degrees.Y), float.DegreesToRadians(degrees.X), float.DegreesToRadians(degrees.Z));

    public static Quaternion FromYaw(float degrees) => FromEuler(new Vector3(0, degrees, 0));

    /// <summary>Returns pitch, yaw and roll in degrees, each in [0, 360).</summary>
    public static Vector3 ToEuler(this Quaternion rotation)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, rotation);
        var right = Vector3.Transform(Vector3.UnitX, rotation);
        var up = Vector3.Transform(Vector3.UnitY, rotation);
        var horizontal = forward with { Y = 0 };
        var pitch = MathF.Atan2(-forward.Y, horizontal.Length());
        // Gimbal lock: when looking straight up or down, yaw and roll share an axis, so the whole angle becomes yaw.
        var upright = horizontal.LengthSquared() > 1e-10f;
        var yaw = upright ? MathF.Atan2(forward.X, forward.Z) : MathF.Atan2(-right.Z, right.X);
        var roll = upright ? MathF.Atan2(right.Y, up.Y) : 0;
        return new Vector3(ToPositiveDegrees(pitch), ToPositiveDegrees(yaw), ToPositiveDegrees(roll));
    }

    /// <summary>Returns the rotation that looks along <paramref name="forward"/>, or the identity if that is zero.</summary>
    public static Quaternion Look(Vector3 forward, Vector3? up = null)
    {
        var z = forward.Normalized();
        if (z.LengthSquared() == 0) return Quaternion.Identity;
        var x = Vector3.Cross(up ?? Vector3.UnitY, z).Normalized();
        if (x.LengthSquared() < 0.5f) x = Vector3.Cross(z.Y > 0 ? -Vector3.UnitZ : Vector3.UnitZ, z).Normalized();
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    /// <summary>Extracts the rotation from a transform matrix, ignoring its scale.</summary>
    public static Quaternion Of(in Matrix4x4 matrix) =>
        Look(new Vector3(matrix.M31, matrix.M32, matrix.M33), new Vector3(matrix.M21, matrix.M22, matrix.M23));

    static float ToPositiveDegrees(float radians)
    {
        var degrees = float.RadiansToDegrees(radians) % 360;
        if (degrees < 0) degrees += 360;
        return degrees >= 360 ? 0 : degrees;
    }
}
