namespace Vorn.Packing;

/// <summary>How the motion from the previous key arrives at a key.</summary>
enum Ease
{
    /// <summary>Starts and ends at rest.</summary>
    Smooth,

    /// <summary>Starts at rest and arrives at full speed.</summary>
    In,

    /// <summary>Starts at full speed and comes to rest.</summary>
    Out,

    Linear,
}

readonly record struct PoseKey(float Time, Ease Ease, Posture Posture);

/// <summary>A clip as it is written: key poses in order of time, and the steps of a walk or run cycle.</summary>
/// <param name="Length">In seconds.</param>
sealed record Clip(Rig Rig, float Length, bool Loops)
{
    public List<PoseKey> Keys { get; } = [];

    public List<Step> Steps { get; } = [];

    /// <summary>The metres per second over the ground that the steps are made for.</summary>
    public float Speed { get; set; }

    /// <summary>The posture before the loose bones move.</summary>
    public Posture Sample(float time)
    {
        var next = Keys.FindIndex(key => key.Time > time);
        var (from, to) = next < 0 ? (Keys[^1], Keys[^1]) : (Keys[next - 1], Keys[next]);
        var t = next < 0 ? 0 : (time - from.Time) / (to.Time - from.Time);
        var posture = Posture.Blend(Rig, from.Posture, to.Posture, to.Ease switch
        {
            Ease.Smooth => Noise.Smoothstep(0, 1, t),
            Ease.In => t * t,
            Ease.Out => 1 - MathF.Pow(1 - t, 2.5f),
            _ => t,
        });
        foreach (var step in Steps) step.Apply(posture, time / Length, Speed * Length);
        return posture;
    }
}
