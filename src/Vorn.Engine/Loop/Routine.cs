namespace Vorn.Engine;

/// <summary>A cooperative task: its first segment runs inside the call that starts it, the others once a frame.</summary>
public sealed class Routine : Wait
{
    readonly Component owner;
    readonly IEnumerator<Wait?> steps;
    Wait? wait;
    bool inside;

    internal Routine(Component owner, IEnumerator<Wait?> steps, int frame)
    {
        this.owner = owner;
        this.steps = steps;
        StartFrame = frame;
    }

    internal int StartFrame { get; }

    internal bool WaitsForFrameEnd => wait == EndOfFrame;

    public override bool Over => Ended;

    public bool Ended { get; private set; }

    /// <summary>Ends it where it waits; its <c>finally</c> blocks run.</summary>
    public void Stop()
    {
        if (Ended) return;
        Ended = true;
        // A routine that stops itself is left at its next wait.
        if (!inside) steps.Dispose();
    }

    internal void Resume()
    {
        if (!owner.Exists()) Stop();
        if (Ended || wait is { Over: false }) return;
        inside = true;
        var more = false;
        try
        {
            more = steps.MoveNext();
            wait = steps.Current;
        }
        finally
        {
            inside = false;
            if (!more || Ended)
            {
                Ended = true;
                steps.Dispose();
            }
        }
    }
}

/// <summary>The running routines, in the order in which they were started.</summary>
sealed class Routines(App app)
{
    readonly List<Routine> running = [];

    public Routine Start(Component owner, IEnumerator<Wait?> steps)
    {
        var routine = new Routine(owner, steps, app.Clock.Frame);
        running.Add(routine);
        Resume(routine);
        return routine;
    }

    /// <summary>Resumes what waits for a new frame; what was started in this frame goes on with the next.</summary>
    public void ResumeFrame()
    {
        for (var i = 0; i < running.Count; i++)
        {
            var routine = running[i];
            if (!routine.WaitsForFrameEnd && routine.StartFrame != app.Clock.Frame) Resume(routine);
        }
        running.RemoveAll(static routine => routine.Ended);
    }

    public void ResumeFrameEnd()
    {
        for (var i = 0; i < running.Count; i++)
        {
            if (running[i].WaitsForFrameEnd) Resume(running[i]);
        }
    }

    public void StopAll()
    {
        foreach (var routine in running.ToArray()) app.Guard(routine.Stop);
        running.Clear();
    }

    void Resume(Routine routine)
    {
        try
        {
            routine.Resume();
        }
        catch (Exception e)
        {
            app.Log.Exception(e);
            app.Guard(routine.Stop);
        }
    }
}
