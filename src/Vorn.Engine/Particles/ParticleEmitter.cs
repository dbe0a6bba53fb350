using System.Numerics;

namespace Vorn.Engine;

/// <summary>Emits and moves particles. A <see cref="ParticleRenderer"/> on the same object draws them.</summary>
public sealed class ParticleEmitter : Component
{
    Particle[] particles = [];
    int count;

    /// <summary>Seconds since the first cycle began; negative during the delay. A double, as weather runs for hours.</summary>
    double time;

    [Saved] public EmitterSettings Settings { get; set; } = new();

    /// <summary>True from <see cref="Play"/> until <see cref="Stop"/> or the end of the last cycle.</summary>
    public bool IsEmitting { get; private set; }

    /// <summary>The living particles, oldest first.</summary>
    public ReadOnlySpan<Particle> Particles => particles.AsSpan(0, count);

    ParticleRandom Random => field ??= new ParticleRandom((uint)Serial);

    /// <summary>Starts again from the beginning, without the particles of an earlier run. Does nothing while emitting.</summary>
    /// <exception cref="InvalidOperationException">The emitter is destroyed, or its settings cannot be played.</exception>
    public void Play()
    {
        if (IsDestroyed) throw new InvalidOperationException("The emitter is destroyed.");
        if (Settings is not { Duration: > 0, Life.Min: > 0 })
        {
            throw new InvalidOperationException("The duration and the particle life must be greater than zero.");
        }
        if (IsEmitting) return;
        Clear();
        time = -Settings.Delay;
        IsEmitting = true;
    }

    /// <summary>Ends the emission. Living particles play to their end.</summary>
    public void Stop() => IsEmitting = false;

    public void Clear() => count = 0;

    /// <summary>Advances the emitter. The engine calls this once per frame.</summary>
    public void Simulate(float seconds)
    {
        if (!IsEmitting && count == 0) return;
        var gravity = GravityInSimulationSpace();
        Move(new ParticleMotion(Settings, gravity, seconds));
        if (!IsEmitting) return;
        // Prewarming waits for the first step, because a pooled effect is moved to its position after it is played.
        if (Settings.Prewarm && time == -Settings.Delay) seconds += Settings.Delay + Settings.Life.Max;
        var (from, to) = (time, time + seconds);
        time = to;
        // Particles that would be dead by now are skipped, which bounds the work after a long frame.
        Emit(Math.Max(Math.Max(from, 0), to - Settings.Life.Max), Settings.Loop ? to : Math.Min(to, Settings.Duration), gravity);
        if (!Settings.Loop && to >= Settings.Duration) IsEmitting = false;
    }

    protected internal override void OnParticles() => Simulate(App.Clock.Delta);

    Vector3 GravityInSimulationSpace()
    {
        if (Settings.Gravity == 0) return Vector3.Zero;
        var gravity = new Vector3(0, -Settings.Gravity, 0);
        return Settings.Space == SimulationSpace.World ? gravity * Transform.Scale.Y : Transform.ToLocalDirection(gravity);
    }

    /// <summary>Keeps the order of the survivors, so that overlapping particles don't swap when another one dies.</summary>
    void Move(in ParticleMotion motion)
    {
        var alive = 0;
        foreach (ref var particle in particles.AsSpan(0, count))
        {
            if (motion.Advance(ref particle)) particles[alive++] = particle;
        }
        count = alive;
    }

    /// <summary>Emits the particles that are due in a span of time, which excludes its end.</summary>
    void Emit(double from, double to, Vector3 gravity)
    {
        var (duration, rate) = (Settings.Duration, Settings.Rate);
        for (var cycle = Math.Floor(from / duration); cycle * duration < to; cycle++)
        {
            foreach (var burst in Settings.Bursts)
            {
                var birth = (cycle * duration) + burst.Time;
                if (birth < from || birth >= to) continue;
                for (var i = 0; i < burst.Count; i++) Spawn(birth, gravity);
            }
        }
        for (var index = Math.Ceiling(from * rate); index < to * rate; index++) Spawn(index / rate, gravity);
    }

    /// <summary>Adds a particle, already moved by the time since its birth, so that a stream doesn't clump by frame.</summary>
    void Spawn(double birth, Vector3 gravity)
    {
        var settings = Settings;
        if (count >= settings.MaxParticles) return;
        var (position, direction) = settings.Shape.Sample(Random);
        var velocity = (direction * Random.In(settings.Speed)) + settings.Velocity;
        if (settings.Space == SimulationSpace.World)
        {
            position = Transform.ToWorldPoint(position);
            velocity = Vector3.TransformNormal(velocity, Transform.LocalToWorld);
        }
        var particle = new Particle
        {
            Position = position,
            Velocity = velocity,
            Life = Random.In(settings.Life),
            StartSize = Random.In(settings.Size),
            StartColor = settings.StartColor.Evaluate(Random.Next()),
            Rotation = Random.In(settings.Rotation),
            Spin = Random.In(settings.Spin),
            Seed = Random.Next(),
        };
        if (!new ParticleMotion(settings, gravity, (float)(time - birth)).Advance(ref particle)) return;
        if (count == particles.Length) Array.Resize(ref particles, Math.Min(Math.Max(count * 2, 4), settings.MaxParticles));
        particles[count++] = particle;
    }
}
