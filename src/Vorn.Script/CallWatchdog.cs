namespace Vorn.Script;

/// <summary>Watchdog that aborts script calls that run too long. It polls from a timer, so calls have no overhead.</summary>
sealed unsafe class CallWatchdog : IDisposable
{
    const int Interval = 50;

    readonly Lock disposeLock = new();
    readonly Guard* guard;
    readonly Timer timer;
    bool closed;
    int call;
    long callStartTime;

    public CallWatchdog(Guard* guard, TimeSpan timeout)
    {
        this.guard = guard;
        Timeout = timeout;
        timer = new Timer(_ => Poll(), null, Interval, Interval);
    }

    public TimeSpan Timeout { get; set; }

    /// <summary>The guard is never accessed after this returns.</summary>
    public void Dispose()
    {
        lock (disposeLock) closed = true;
        timer.Dispose();
    }

    void Poll()
    {
        lock (disposeLock)
        {
            if (closed) return;
            var now = Lua.CpuTime(guard);
            var current = guard->Call;
            if (current != call)
            {
                call = current;
                callStartTime = now;
            }
            // Repeated on every tick, in case the script survived the previous attempt.
            if (current != 0 && now - callStartTime > Timeout.TotalMilliseconds) Lua.Expire(guard, current);
        }
    }
}
