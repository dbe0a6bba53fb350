/*
 * Delegates queue up for one background thread, which runs them in turn while each caller waits
 * for its own result.
 */
using System.Collections.Concurrent;

namespace Vorn.World.Tests;

/// <summary>A client's own thread, since an app and the game's singletons belong to one. Calls block.</summary>
sealed class ClientThread : IDisposable
{
    readonly BlockingCollection<Action> calls = [];
    readonly Thread thread;

    public ClientThread()
    {
        thread = new Thread(Work) { Name = "Client", IsBackground = true };
        thread.Start();
    }

    public T Get<T>(Func<T> function)
    {
        // A nested call must run directly: queued, it would wait for the very thread it blocks.
        if (Thread.CurrentThread == thread) return function();
        var result = new TaskCompletionSource<T>();
        calls.Add(() =>
        {
            try
            {
                result.SetResult(function());
            }
            catch (Exception e)
            {
                // Passes the failure to the waiting caller; uncaught, it would end the loop in
                // Work.
                result.SetException(e);
            }
        });
        return result.Task.GetAwaiter().GetResult();
    }

    public void Dispose()
    {
        // Lets Work finish what is queued and leave its loop; otherwise Join would never return.
        calls.CompleteAdding();
        thread.Join();
        calls.Dispose();
    }

    void Work()
    {
        foreach (var call in calls.GetConsumingEnumerable()) call();
    }
}
