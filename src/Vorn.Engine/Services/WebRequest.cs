namespace Vorn.Engine;

/// <summary>
/// A pending request; poll it each frame or yield it from a coroutine. It never completes in the frame that created it, and
/// its state changes only on the main thread.
/// </summary>
public sealed class WebRequest : Wait, IDisposable
{
    /// <summary>Seconds without receiving any data after which the request fails.</summary>
    const float IdleTimeout = 100;

    readonly Clock clock;
    readonly float start, timeOut;
    readonly int startFrame;
    readonly CancellationTokenSource stop = new();
    float lastDataTime;
    long lastReceived, received;
    bool done;

    internal WebRequest(Clock clock, float timeOut)
    {
        this.clock = clock;
        this.timeOut = timeOut;
        start = lastDataTime = clock.RealTime;
        startFrame = clock.Frame;
        Stopped = stop.Token;
    }

    public override bool IsDone => Done;

    /// <summary>True once the request has succeeded or failed.</summary>
    public bool Done
    {
        get
        {
            if (!done && clock.Frame != startFrame) CheckTimeouts();
            return done;
        }
    }

    /// <summary>Empty on success.</summary>
    public string Error { get; private set; } = "";

    /// <summary>True if the server couldn't be reached or stopped responding, so that a later attempt may succeed.</summary>
    public bool LostConnection { get; private set; }

    /// <summary>The response body; empty if it was saved to a file.</summary>
    public byte[] Bytes { get; private set; } = [];

    public string Text => Utf8Text.Decode(Bytes);

    /// <summary>The background task that performs the request.</summary>
    internal Task Work { get; set; } = Task.CompletedTask;

    /// <summary>Cancels the background task. Cached, so it stays usable after its source is disposed.</summary>
    internal CancellationToken Stopped { get; }

    /// <summary>Blocks until the response arrives or time runs out, so that a last request gets out before exit.</summary>
    public void WaitForResponse(float seconds) => Work.Wait(TimeSpan.FromSeconds(seconds));

    /// <summary>Aborts the request if it is still running. The caller that started a request must dispose it.</summary>
    public void Dispose() => End("The request was cancelled.", []);

    internal void CountReceived(int bytes) => Interlocked.Add(ref received, bytes);

    internal void End(string error, byte[] bytes, bool lostConnection = false)
    {
        if (done) return;
        done = true;
        Error = error;
        LostConnection = lostConnection;
        Bytes = bytes;
        stop.Cancel();
        stop.Dispose();
    }

    void CheckTimeouts()
    {
        var now = clock.RealTime;
        if (Interlocked.Read(ref received) is var count && count != lastReceived)
        {
            lastReceived = count;
            lastDataTime = now;
        }
        if (timeOut > 0 && now - start >= timeOut) End($"There was no response within {timeOut} s.", [], lostConnection: true);
        else if (now - lastDataTime >= IdleTimeout) End($"No data arrived for {IdleTimeout} s.", [], lostConnection: true);
    }
}
