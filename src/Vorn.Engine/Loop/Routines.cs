/*
 * Steps coroutines held in one shared list. Start runs a routine's first step at once; ResumeFrame
 * and ResumeFrameEnd then continue it, depending on what it waits for. Ended routines stay listed
 * until ResumeFrame finishes its pass or StopAll clears the list.
 */
namespace Vorn.Engine;

/// <summary>The running routines, in start order.</summary>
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

    /// <summary>Resumes routines, except those started in this frame and those waiting for the end of the frame.</summary>
    public void ResumeFrame()
    {
        // Indexed, because a resumed step may call Start and append to the list, which would make
        // a foreach throw.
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
            // A throwing routine is logged and stopped here, so the others still get their turn.
            app.Log.Exception(e);
            app.Guard(routine.Stop);
        }
    }
}
