namespace Vorn.Engine;

/// <summary>
/// The program's clocks. <see cref="Time"/> and <see cref="Delta"/> are fixed within a frame and stand still while the
/// program is paused; <see cref="RealTime"/> and the wall clock run on.
/// </summary>
public sealed class Clock
{
    public const float FixedStep = 0.02f;

    readonly TimeProvider source;
    readonly long start;
    long last;
    double time, fixedTime;

    internal Clock(TimeProvider source)
    {
        this.source = source;
        start = last = source.GetTimestamp();
    }

    /// <summary>Game seconds since the start.</summary>
    public float Time => (float)time;

    /// <summary>Game seconds that this frame lasts.</summary>
    public float Delta { get; private set; }

    /// <summary>Seconds that this frame lasts, whatever <see cref="Scale"/> is.</summary>
    public float UnscaledDelta { get; private set; }

    /// <summary>How fast game time runs; 1 is as fast as the wall clock.</summary>
    public float Scale { get; set; } = 1;

    public int Frame { get; private set; }

    /// <summary>Seconds since the start, running within the frame and during a pause.</summary>
    public float RealTime => (float)source.GetElapsedTime(start).TotalSeconds;

    /// <summary>Seconds that the frame has taken so far: work that can wait looks at it.</summary>
    public double FrameTime => source.GetElapsedTime(last).TotalSeconds;

    public DateTime UtcNow => source.GetUtcNow().UtcDateTime;

    public DateTime LocalNow => source.GetLocalNow().DateTime;

    public TimeZoneInfo Zone => source.LocalTimeZone;

    /// <summary>When set, each frame counts as this many seconds, however long it took.</summary>
    public float? FrameLength { get; set; }

    internal void Advance()
    {
        var now = source.GetTimestamp();
        UnscaledDelta = FrameLength ?? (float)source.GetElapsedTime(last, now).TotalSeconds;
        Delta = UnscaledDelta * Scale;
        time += Delta;
        last = now;
        Frame++;
    }

    /// <summary>Leaves out the time that has passed since the last frame, as after a pause.</summary>
    internal void Skip() => last = source.GetTimestamp();

    /// <summary>True once for each fixed step that game time has reached since the last call.</summary>
    internal bool TakeFixedStep()
    {
        // After a long frame only the newest steps are made up for, or the next frame would take longer still.
        fixedTime = Math.Max(fixedTime, time - (10 * FixedStep));
        if (fixedTime + FixedStep > time) return false;
        fixedTime += FixedStep;
        return true;
    }
}
