using System.Collections.Concurrent;

namespace Vorn.Server;

/// <summary>
/// The single thread that owns all game state. Work items run here one at a time, so they need no locks, and they must
/// never block.
/// </summary>
sealed class WorldThread : IDisposable
{
    readonly BlockingCollection<Action> work = [];
    readonly Action<string> log;
    readonly Thread thread;

    public WorldThread(Action<string> log)
    {
        this.log = log;
        thread = new Thread(Work) { Name = "World", IsBackground = true };
        thread.Start();
    }

    /// <summary>Runs a function on the world thread. The task carries its result or exception.</summary>
    public Task<T> Run<T>(Func<T> function)
    {
        var completion = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        work.Add(() =>
        {
            try
            {
                completion.SetResult(function());
            }
            catch (Exception e)
            {
                completion.SetException(e);
            }
        });
        return completion.Task;
    }

    /// <summary>Runs an action on the world thread. An exception is logged and not propagated.</summary>
    public Task Run(Action action) => Run(() =>
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            log($"Unhandled exception on the world thread: {e}");
        }
        return true;
    });

    /// <summary>Blocks until all queued work has finished.</summary>
    public void Dispose()
    {
        work.CompleteAdding();
        thread.Join();
        work.Dispose();
    }

    void Work()
    {
        foreach (var action in work.GetConsumingEnumerable()) action();
    }
}
