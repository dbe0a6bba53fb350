namespace Vorn.Engine;

/// <summary>Limits the frame rate. Each deadline is relative to the previous one, so sleep errors don't accumulate.</summary>
sealed class FramePacer(TimeProvider clock)
{
    const int DefaultRate = 60;

    long due = clock.GetTimestamp();

    /// <summary>Returns how long to sleep until the next frame is due.</summary>
    /// <param name="rate">Frames per second; zero or less uses the default.</param>
    public TimeSpan UntilNext(int rate)
    {
        var length = clock.TimestampFrequency / (rate > 0 ? rate : DefaultRate);
        var now = clock.GetTimestamp();
        // Catch up at most one frame; after a longer delay the schedule restarts.
        due = Math.Max(due + length, now - length);
        return due > now ? clock.GetElapsedTime(now, due) : TimeSpan.Zero;
    }
}
