using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// Moves particles by one time step. Gravity and drag are integrated exactly, so a burst spreads equally far at any frame rate.
/// </summary>
readonly struct ParticleMotion
{
    /// <summary>Below this drag the exact formula divides by almost zero.</summary>
    const float MinDrag = 0.01f;

    readonly float seconds, damping, travel, orbitSin, orbitCos;
    readonly Vector3 fall, speedGain;

    /// <param name="gravity">In simulation space.</param>
    public ParticleMotion(EmitterSettings settings, Vector3 gravity, float seconds)
    {
        this.seconds = seconds;
        var drag = settings.Drag;
        damping = 1;
        travel = seconds;
        fall = gravity * (seconds * seconds / 2);
        if (drag >= MinDrag)
        {
            damping = MathF.Exp(-drag * seconds);
            travel = (1 - damping) / drag;
            fall = gravity * ((seconds - travel) / drag);
        }
        speedGain = gravity * travel;
        var orbit = settings.Space == SimulationSpace.Local ? settings.Orbit : 0;
        var angle = float.DegreesToRadians(orbit * seconds);
        orbitSin = MathF.Sin(angle);
        orbitCos = MathF.Cos(angle);
    }

    /// <returns>False if the particle has died.</returns>
    public bool Advance(ref Particle particle)
    {
        particle.Age += seconds / particle.Life;
        particle.Rotation += particle.Spin * seconds;
        particle.Position += (particle.Velocity * travel) + fall;
        particle.Velocity = (particle.Velocity * damping) + speedGain;
        if (orbitSin != 0)
        {
            particle.Position = Orbit(particle.Position);
            particle.Velocity = Orbit(particle.Velocity);
        }
        return particle.Age < 1;
    }

    Vector3 Orbit(Vector3 v) => new((v.X * orbitCos) + (v.Z * orbitSin), v.Y, (v.Z * orbitCos) - (v.X * orbitSin));
}
