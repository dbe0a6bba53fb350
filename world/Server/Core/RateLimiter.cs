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
        nextFree = NextFreeAfter(now);
        return nextFree > now ? nextFree - now : TimeSpan.Zero;
    }

    /// <summary>Counts one event if it is allowed now; otherwise returns false, for the caller to drop it.</summary>
    public bool TryNext()
    {
        var now = time.GetElapsedTime(0);
        var next = NextFreeAfter(now);
        if (next > now) return false;
        nextFree = next;
        return true;
    }

    /// <summary>Returns what <see cref="nextFree"/> becomes if another event is counted now.</summary>
    TimeSpan NextFreeAfter(TimeSpan now)
    {
        var earliest = now - interval * burst;
        return (nextFree > earliest ? nextFree : earliest) + interval;
    }
}
