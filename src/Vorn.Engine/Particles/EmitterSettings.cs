using System.Numerics;

namespace Vorn.Engine;

/// <summary>Each particle gets a random value from this range.</summary>
public readonly record struct FloatRange(float Min, float Max)
{
    public static implicit operator FloatRange(float value) => new(value, value);
}

/// <param name="Time">Seconds from the start of each cycle.</param>
public readonly record struct Burst(float Time, int Count);

public enum SimulationSpace
{
    /// <summary>Particles move with their emitter.</summary>
    Local,

    /// <summary>Particles stay behind when their emitter moves.</summary>
    World,
}

/// <summary>
/// Describes an emitter. It is immutable, so all copies of a template share it. Times are in seconds, angles in degrees, and
/// lengths in the emitter's units.
/// </summary>
public sealed record EmitterSettings
{
    /// <summary>The time before the first cycle.</summary>
    public float Delay { get; init; }

    /// <summary>The length of one cycle of emission.</summary>
    public float Duration { get; init; } = 1;

    public bool Loop { get; init; }

    /// <summary>Starts as if the emitter had already been running for one particle life.</summary>
    public bool Prewarm { get; init; }

    /// <summary>Particles per second.</summary>
    public float Rate { get; init; }

    public Burst[] Bursts { get; init; } = [];

    /// <summary>No particle is emitted while this many are alive.</summary>
    public int MaxParticles { get; init; } = 1000;

    public EmitterShape Shape { get; init; } = new();

    public SimulationSpace Space { get; init; }

    public FloatRange Life { get; init; } = 1;

    /// <summary>Along the direction that the shape gives.</summary>
    public FloatRange Speed { get; init; }

    /// <summary>Added to every particle's start velocity.</summary>
    public Vector3 Velocity { get; init; }

    public FloatRange Size { get; init; } = 1;

    public FloatRange Rotation { get; init; }

    /// <summary>Degrees per second.</summary>
    public FloatRange Spin { get; init; }

    /// <summary>Each particle gets the colour at a random position of this gradient.</summary>
    public Gradient StartColor { get; init; } = new();

    /// <summary>Multiplies the start colour; evaluated from 0 at birth to 1 at death.</summary>
    public Gradient ColorOverLife { get; init; } = new();

    /// <summary>Multiplies the start size; evaluated from 0 at birth to 1 at death.</summary>
    public AnimationCurve? SizeOverLife { get; init; }

    /// <summary>Acceleration towards the world's -y.</summary>
    public float Gravity { get; init; }

    /// <summary>Speed falls by a factor of e this many times per second.</summary>
    public float Drag { get; init; }

    /// <summary>Degrees per second that particles circle the emitter's y axis. Applies in local space only.</summary>
    public float Orbit { get; init; }
}
