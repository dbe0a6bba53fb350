using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Quaternion helpers for posing and placing.</summary>
static class Turns
{
    public static Vector3 Rotate(this Quaternion rotation, Vector3 vector) => Vector3.Transform(vector, rotation);

    /// <summary>The horizontal unit vector of a yaw in degrees; 0 is +z.</summary>
    public static Vector3 Forward(float yaw) => Rotation.FromYaw(yaw).Rotate(Vector3.UnitZ);

    public static Quaternion Around(Vector3 axis, float degrees) =>
        Quaternion.CreateFromAxisAngle(axis.Normalized(), float.DegreesToRadians(degrees));

    /// <summary>The shortest rotation from one direction to another.</summary>
    public static Quaternion Arc(Vector3 from, Vector3 to)
    {
        var (start, end) = (from.Normalized(), to.Normalized());
        var arc = new Quaternion(Vector3.Cross(start, end), 1 + Vector3.Dot(start, end));
        return arc.LengthSquared() > 1e-10f ? Quaternion.Normalize(arc) : Around(Rotation.Look(start).Rotate(Vector3.UnitY), 180);
    }

    /// <summary>Changes a rotation as little as possible so that it turns a local axis into the given direction.</summary>
    public static Quaternion Pointing(this Quaternion rotation, Vector3 axis, Vector3 direction) =>
        Quaternion.Normalize(Arc(rotation.Rotate(axis), direction) * rotation);

    /// <summary>The part of a rotation that turns around the vertical axis.</summary>
    public static Quaternion Heading(this Quaternion rotation)
    {
        var twist = new Quaternion(0, rotation.Y, 0, rotation.W);
        return twist.LengthSquared() > 1e-6f ? Quaternion.Normalize(twist) : Quaternion.Identity;
    }
}
