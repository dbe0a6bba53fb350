namespace Vorn.Engine;

/// <summary>
/// A request on its way, to be asked once a frame or yielded by a routine. It ends in a later frame than the one in which
/// it was made, and changes on the main thread only.
/// </summary>
public sealed class WebRequest : Wait, IDisposable
{
    /// <summary>Seconds without a single byte after which the other side counts as gone.</summary>
    const float Patience = 100;

    readonly Clock clock;
    readonly float start, timeOut;
    readonly int startFrame;
    readonly CancellationTokenSource stop = new();
    float lastSign;
    long seen, received;
    bool done;

    internal WebRequest(Clock clock, float timeOut)
    {
        this.clock = clock;
        this.timeOut = timeOut;
        start = lastSign = clock.RealTime;
        startFrame = clock.Frame;
        Stopped = stop.Token;
    }

    public override bool Over => Done;

    /// <summary>True when it has ended, well or not.</summary>
    public bool Done
    {
        get
        {
            if (!done && clock.Frame != startFrame) LookAtClock();
            return done;
        }
    }

    /// <summary>Empty when it went well.</summary>
    public string Error { get; private set; } = "";

    /// <summary>The answer; empty when it was saved to a file.</summary>
    public byte[] Bytes { get; private set; } = [];

    public string Text => Utf8Text.Decode(Bytes);

    /// <summary>What is done for it on other threads.</summary>
    internal Task Work { get; set; } = Task.CompletedTask;

    /// <summary>For the thread that works for it, also when it has ended before.</summary>
    internal CancellationToken Stopped { get; }

    /// <summary>Holds the program up until the other side has answered, so that its last words get through.</summary>
    public void Finish(float seconds) => Work.Wait(TimeSpan.FromSeconds(seconds));

    /// <summary>Gives it up, if it hasn't ended. Whoever made it disposes it.</summary>
    public void Dispose() => End("The request was given up.", []);

    internal void CountReceived(int bytes) => Interlocked.Add(ref received, bytes);

    internal void End(string error, byte[] bytes)
    {
        if (done) return;
        done = true;
        (Error, Bytes) = (error, bytes);
        stop.Cancel();
        stop.Dispose();
    }

    void LookAtClock()
    {
        var now = clock.RealTime;
        if (Interlocked.Read(ref received) is var count && count != seen) (seen, lastSign) = (count, now);
        if (timeOut > 0 && now - start >= timeOut) End($"There was no answer within {timeOut} s.", []);
        else if (now - lastSign >= Patience) End($"Nothing came for {Patience} s.", []);
    }
}
