using System.Collections.Concurrent;

namespace Vorn.Server;

/// <summary>
/// The one thread that owns all game state. What touches that state runs here, one piece after the other: it needs no
/// locks, and must never wait for anything.
/// </summary>
sealed class WorldThread : IDisposable
{
    readonly BlockingCollection<Action> work = [];
    readonly List<PeriodicTimer> timers = [];
    readonly TimeProvider time;
    readonly Action<string> log;
    readonly Thread thread;

    public WorldThread(TimeProvider time, Action<string> log)
    {
        this.time = time;
        this.log = log;
        thread = new Thread(Work) { Name = "World", IsBackground = true };
        thread.Start();
    }

    /// <summary>Asks something of the game state. The caller gets the answer, or the exception.</summary>
    public Task<T> Run<T>(Func<T> question)
    {
        var answer = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        work.Add(() =>
        {
            try
            {
                answer.SetResult(question());
            }
            catch (Exception e)
            {
                answer.SetException(e);
            }
        });
        return answer.Task;
    }

    /// <summary>Has something done. If it fails, that is logged and all else goes on.</summary>
    public Task Run(Action action) => Run(() =>
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            log($"The world goes on after {e}");
        }
        return true;
    });

    /// <summary>Has something done again and again, with the whole period between the end and the next start.</summary>
    public void Every(TimeSpan period, Action action)
    {
        var timer = new PeriodicTimer(period, time);
        timers.Add(timer);
        _ = Repeat();

        async Task Repeat()
        {
            while (await timer.WaitForNextTickAsync()) await Run(action);
        }
    }

    /// <summary>Ends when all that it was given is done.</summary>
    public void Dispose()
    {
        timers.ForEach(static timer => timer.Dispose());
        work.CompleteAdding();
        thread.Join();
        work.Dispose();
    }

    void Work()
    {
        foreach (var action in work.GetConsumingEnumerable()) action();
    }
}
