using System.Collections.Concurrent;

namespace Vorn.Engine;

/// <summary>Queues calls from any thread and runs them in order on the main thread.</summary>
sealed class MainThreadQueue(App app)
{
    readonly ConcurrentQueue<Action> posted = new();

    public void Post(Action call) => posted.Enqueue(call);

    public void RunPosted()
    {
        for (var remaining = posted.Count; remaining > 0 && posted.TryDequeue(out var call); remaining--) app.Guard(call);
    }
}
