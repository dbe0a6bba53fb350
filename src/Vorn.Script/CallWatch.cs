namespace Vorn.Script;

/// <summary>Ends calls into the scripts that take too long. It looks from outside, so that calls cost nothing.</summary>
sealed unsafe class CallWatch : IDisposable
{
    const int Interval = 50;

    readonly Lock closing = new();
    readonly Guard* guard;
    readonly Timer timer;
    bool closed;
    int call;
    long since;

    public CallWatch(Guard* guard, TimeSpan longest)
    {
        this.guard = guard;
        Longest = longest;
        timer = new Timer(_ => Look(), null, Interval, Interval);
    }

    public TimeSpan Longest { get; set; }

    /// <summary>The guard isn't looked at any more when this returns.</summary>
    public void Dispose()
    {
        lock (closing) closed = true;
        timer.Dispose();
    }

    void Look()
    {
        lock (closing)
        {
            if (closed) return;
            var now = Lua.WorkTime(guard);
            var current = guard->Call;
            if (current != call) (call, since) = (current, now);
            // Again and again: what the script did to go on may have undone the first time.
            if (current != 0 && now - since > Longest.TotalMilliseconds) Lua.Expire(guard, current);
        }
    }
}
