using System.Collections.Concurrent;

namespace Vorn.Game.Tests;

public class SessionSimulationTests
{
    /// <summary>With a single seed, also prints its trace.</summary>
    [Fact]
    public void Messages_are_delivered_and_the_session_recovers_under_random_network_faults()
    {
        var seeds = TestSeeds.Read("1-50", all: "1-1000");
        if (FindFailingSeed(seeds) is { } bad) Assert.Fail($"{TraceSeed(bad)}\n{TestSeeds.Variable}={bad} runs this seed alone.");
        if (seeds is [var only]) Console.Error.WriteLine(TraceSeed(only));
    }

    /// <summary>Returns the lowest failing seed among those that ran, or null.</summary>
    static int? FindFailingSeed(int[] seeds)
    {
        ConcurrentQueue<int> waiting = new(seeds), failed = [];
        // Dedicated threads: blocking the thread pool would stall the sockets of other tests.
        var threads = Enumerable.Range(0, Environment.ProcessorCount).Select(_ => new Thread(Work)).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
        return failed.IsEmpty ? null : failed.Min();

        void Work()
        {
            while (failed.IsEmpty && waiting.TryDequeue(out var seed))
            {
                using var run = new SessionRun(seed);
                if (run.Run() != null) failed.Enqueue(seed);
            }
        }
    }

    /// <summary>Returns the trace of a seed, ending with its fault.</summary>
    static string TraceSeed(int seed)
    {
        var trace = new List<string>();
        using var run = new SessionRun(seed, trace);
        var fault = run.Run() ?? "nothing";
        return $"{string.Join('\n', trace)}\nWrong with seed {seed}: {fault}.";
    }
}
