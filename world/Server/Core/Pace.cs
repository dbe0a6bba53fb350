namespace Vorn.Server;

/// <summary>Lets so many things pass a second, and a few more at once after a quiet time.</summary>
sealed class Pace(TimeProvider time, int perSecond, int atOnce)
{
    readonly TimeSpan each = TimeSpan.FromSeconds(1) / perSecond;
    TimeSpan free = TimeSpan.MinValue;

    /// <summary>Counts one thing and returns how long it has to wait for its turn.</summary>
    public TimeSpan Next()
    {
        var now = time.GetElapsedTime(0);
        var earliest = now - each * atOnce;
        free = (free > earliest ? free : earliest) + each;
        return free > now ? free - now : TimeSpan.Zero;
    }
}
