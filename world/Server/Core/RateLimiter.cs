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
        var earliest = now - interval * burst;
        nextFree = (nextFree > earliest ? nextFree : earliest) + interval;
        return nextFree > now ? nextFree - now : TimeSpan.Zero;
    }
}
