using System.Numerics;

namespace Vorn.Engine;

/// <summary>The state of one particle, in its emitter's simulation space.</summary>
public struct Particle
{
    public Vector3 Position, Velocity;

    /// <summary>0 at birth, 1 at death.</summary>
    public float Age;

    /// <summary>Seconds.</summary>
    public float Life;

    public float StartSize;
    public Vector4 StartColor;

    /// <summary>Degrees, and degrees per second.</summary>
    public float Rotation, Spin;

    /// <summary>A random number from 0 to 1, for renderers to vary the particle's look.</summary>
    public float Seed;
}
