namespace Vorn.Engine;

/// <summary>A coroutine. It runs up to its first yield when started, and is then resumed by the frame loop.</summary>
public sealed class Routine : Wait
{
    readonly Component owner;
    readonly IEnumerator<Wait?> steps;
    Wait? wait;
    bool executing;

    internal Routine(Component owner, IEnumerator<Wait?> steps, int frame)
    {
        this.owner = owner;
        this.steps = steps;
        StartFrame = frame;
    }

    internal int StartFrame { get; }

    internal bool WaitsForFrameEnd => wait == EndOfFrame;

    public override bool IsDone => Ended;

    public bool Ended { get; private set; }

    /// <summary>Stops the routine at its current yield; its <c>finally</c> blocks run.</summary>
    public void Stop()
    {
        if (Ended) return;
        Ended = true;
        // A routine that stops itself is disposed at its next yield.
        if (!executing) steps.Dispose();
    }

    internal void Resume()
    {
        if (!owner.Exists()) Stop();
        if (Ended || wait is { IsDone: false }) return;
        executing = true;
        var more = false;
        try
        {
            more = steps.MoveNext();
            wait = steps.Current;
        }
        finally
        {
            executing = false;
            if (!more || Ended)
            {
                Ended = true;
                steps.Dispose();
            }
        }
    }
}
