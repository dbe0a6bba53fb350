using System.Collections.Concurrent;

namespace Vorn.Engine;

/// <summary>Brings calls from other threads to the main one, in the order of their arrival.</summary>
sealed class MainThread(App app)
{
    readonly ConcurrentQueue<Action> posted = new();

    public void Post(Action call) => posted.Enqueue(call);

    public void RunPosted()
    {
        for (var left = posted.Count; left > 0 && posted.TryDequeue(out var call); left--) app.Guard(call);
    }
}
