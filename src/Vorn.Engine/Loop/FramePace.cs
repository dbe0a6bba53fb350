namespace Vorn.Engine;

/// <summary>Spreads the frames evenly. Each is due a fixed time after the one before was, so inexact sleep evens out.</summary>
sealed class FramePace(TimeProvider clock)
{
    const int Default = 60;

    long due = clock.GetTimestamp();

    /// <summary>How long to sleep until the next frame.</summary>
    /// <param name="rate">Frames a second; the default when not positive.</param>
    public TimeSpan UntilNext(int rate)
    {
        var length = clock.TimestampFrequency / (rate > 0 ? rate : Default);
        var now = clock.GetTimestamp();
        // One late frame is made up for; after a longer delay the count starts anew.
        due = Math.Max(due + length, now - length);
        return due > now ? clock.GetElapsedTime(now, due) : TimeSpan.Zero;
    }
}
