namespace Vorn.Engine;

/// <summary>
/// Game time and real time. <see cref="Time"/> and <see cref="Delta"/> are constant within a frame and stop while the app
/// is paused; <see cref="RealTime"/> and the wall clock keep running.
/// </summary>
public sealed class Clock
{
    public const float FixedStep = 0.02f;

    /// <summary>
    /// In seconds, a whole number of periods of every sine whose rate has one decimal and of every scroll whose speed has two, so
    /// that most shaders pass its end without a jump.
    /// </summary>
    const double ShaderPeriod = 7100;

    readonly TimeProvider source;
    readonly long start;
    long last;
    double time, fixedTime;

    internal Clock(TimeProvider source)
    {
        this.source = source;
        start = last = source.GetTimestamp();
    }

    /// <summary>Game time since start-up, in seconds.</summary>
    public float Time => (float)time;

    /// <summary>
    /// Like <see cref="Time"/>, but starts again every two hours. After half a day, texture coordinates that scroll with the time
    /// would be too coarse for the texture's details.
    /// </summary>
    internal float ShaderTime => (float)(time % ShaderPeriod);

    /// <summary>This frame's duration in game time, in seconds.</summary>
    public float Delta { get; private set; }

    /// <summary>This frame's duration in seconds, unaffected by <see cref="Scale"/>.</summary>
    public float UnscaledDelta { get; private set; }

    /// <summary>The speed of game time; 1 is real time.</summary>
    public float Scale { get; set; } = 1;

    public int Frame { get; private set; }

    /// <summary>Real seconds since start-up; advances within a frame and while paused.</summary>
    public float RealTime => (float)source.GetElapsedTime(start).TotalSeconds;

    /// <summary>Real seconds spent in this frame so far, for budgeting work that can be deferred.</summary>
    public double ElapsedInFrame => source.GetElapsedTime(last).TotalSeconds;

    public DateTime UtcNow => source.GetUtcNow().UtcDateTime;

    public DateTime LocalNow => source.GetLocalNow().DateTime;

    public TimeZoneInfo Zone => source.LocalTimeZone;

    /// <summary>If set, a fixed time step: each frame counts as this many seconds, however long it took.</summary>
    public float? FixedDelta { get; set; }

    internal void Advance()
    {
        var now = source.GetTimestamp();
        UnscaledDelta = FixedDelta ?? (float)source.GetElapsedTime(last, now).TotalSeconds;
        Delta = UnscaledDelta * Scale;
        time += Delta;
        last = now;
        Frame++;
    }

    /// <summary>Discards the time since the last frame, so that a pause doesn't count as game time.</summary>
    internal void Skip() => last = source.GetTimestamp();

    /// <summary>Consumes one fixed step if one is due; call it until it returns false.</summary>
    internal bool TakeFixedStep()
    {
        // Catch up at most ten steps, or one long frame would make the next one longer still.
        fixedTime = Math.Max(fixedTime, time - (10 * FixedStep));
        if (fixedTime + FixedStep > time) return false;
        fixedTime += FixedStep;
        return true;
    }
}
