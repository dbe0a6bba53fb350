using System.Numerics;

namespace Vorn.Engine;

/// <summary>Additions to System.Numerics that avoid NaN. Vectors are rows, so matrix products apply left to right.</summary>
public static class Vectors
{
    const float EpsilonSquared = 1e-10f;

    public static bool Near(this Vector2 a, Vector2 b) => Vector2.DistanceSquared(a, b) < EpsilonSquared;

    public static bool Near(this Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < EpsilonSquared;

    /// <summary>Returns the unit vector, or zero for a zero vector.</summary>
    public static Vector2 Normalized(this Vector2 v)
    {
        var length = v.Length();
        return length > 0 ? v / length : Vector2.Zero;
    }

    /// <inheritdoc cref="Normalized(Vector2)"/>
    public static Vector3 Normalized(this Vector3 v)
    {
        var length = v.Length();
        return length > 0 ? v / length : Vector3.Zero;
    }

    public static Vector2 Xy(this Vector3 v) => new(v.X, v.Y);

    /// <summary>Returns the vector without its height.</summary>
    public static Vector3 Horizontal(this Vector3 v) => v with { Y = 0 };

    /// <summary>Returns x and z.</summary>
    public static Vector2 OnGround(this Vector3 position) => new(position.X, position.Z);

    /// <summary>The inverse of <see cref="OnGround"/>.</summary>
    public static Vector3 AtHeight(this Vector2 point, float y) => new(point.X, y, point.Y);

    /// <summary>Returns the angle in degrees, 0 to 180; 0 if either vector is zero.</summary>
    public static float AngleTo(this Vector3 a, Vector3 b)
    {
        var lengths = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        return lengths > 0 ? float.RadiansToDegrees(MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1))) : 0;
    }

    public static float Lerp(float from, float to, float t) => from + ((to - from) * Math.Clamp(t, 0, 1));
}
