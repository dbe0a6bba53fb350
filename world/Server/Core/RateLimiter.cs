namespace Vorn.Server;

/// <summary>A rate limiter that allows a steady rate per second, plus a burst after an idle period.</summary>
sealed class RateLimiter(TimeProvider time, int perSecond, int burst)
{
    readonly TimeSpan interval = TimeSpan.FromSeconds(1) / perSecond;
    TimeSpan nextFree = TimeSpan.MinValue;

    /// <summary>Counts one event and returns how long the caller must delay it.</summary>
    public TimeSpan Next()
    {
        var now = time.GetElapsedTime(0);
        nextFree = After(now);
        return nextFree > now ? nextFree - now : TimeSpan.Zero;
    }

    /// <summary>Counts one event if it is allowed now; otherwise returns false, for the caller to drop it.</summary>
    public bool TryNext()
    {
        var now = time.GetElapsedTime(0);
        if (After(now) > now) return false;
        nextFree = After(now);
        return true;
    }

    TimeSpan After(TimeSpan now)
    {
        var earliest = now - interval * burst;
        return (nextFree > earliest ? nextFree : earliest) + interval;
    }
}
