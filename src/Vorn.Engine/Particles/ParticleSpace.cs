using System.Numerics;

namespace Vorn.Engine;

/// <summary>Converts the particles of one emitter to what is drawn in this frame: world position, size and colour.</summary>
readonly struct ParticleSpace(ParticleEmitter emitter)
{
    readonly EmitterSettings settings = emitter.Settings;

    /// <summary>From simulation space.</summary>
    public Matrix4x4 ToWorld { get; } =
        emitter.Settings.Space == SimulationSpace.Local ? emitter.Transform.LocalToWorld : Matrix4x4.Identity;

    /// <summary>The emitter's world rotation.</summary>
    public Quaternion Rotation { get; } = emitter.Transform.Rotation;

    /// <summary>The emitter's world scale, which sizes follow in both simulation spaces.</summary>
    public float Scale { get; } = Math.Abs(emitter.Transform.Scale.X);

    /// <summary>The largest factor that the size curve has a key for.</summary>
    public float LargestGrowth
    {
        get
        {
            var largest = 1f;
            foreach (var key in settings.SizeOverLife is { } curve ? curve.Keys : []) largest = Math.Max(largest, key.Value);
            return largest;
        }
    }

    public Vector3 PositionOf(in Particle particle) => Vector3.Transform(particle.Position, ToWorld);

    public float SizeOf(in Particle particle) =>
        particle.StartSize * Scale * (settings.SizeOverLife?.Evaluate(particle.Age) ?? 1);

    public Vector4 ColorOf(in Particle particle) => particle.StartColor * settings.ColorOverLife.Evaluate(particle.Age);
}
