using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Positions are in metres with y up. Distances are measured on the ground plane, as the client measures them.</summary>
static class Vectors
{
    public static Vector3 Horizontal(this Vector3 vector) => vector with { Y = 0 };

    public static float DistanceTo(this Vector3 from, Vector3 to) => (to - from).Horizontal().Length();

    /// <summary>Returns the horizontal unit vector for a yaw in degrees, 0 for north.</summary>
    public static Vector3 FromYaw(float degrees)
    {
        var (sin, cos) = float.SinCos(float.DegreesToRadians(degrees));
        return new Vector3(sin, 0, cos);
    }

    public static float ToYaw(this Vector3 vector) => float.RadiansToDegrees(MathF.Atan2(vector.X, vector.Z));

    /// <summary>Returns the horizontal unit vector; the fallback if the vector has no finite horizontal length.</summary>
    public static Vector3 DirectionOr(this Vector3 vector, Vector3 fallback) =>
        vector.Horizontal().Length() is > 0.001f and < float.PositiveInfinity and var length
            ? vector.Horizontal() / length
            : fallback;

    public static PVector3 ToMessage(this Vector3 vector) => new() { x = vector.X, y = vector.Y, z = vector.Z };

    /// <summary>A missing position reads as NaN, which lies on no map.</summary>
    public static Vector3 ToVector(this PVector3? vector) => vector is null ? Vector3.NaN : new(vector.x, vector.y, vector.z);
}
