using System.Globalization;

namespace Vorn.Game.Tests;

public class SessionSimulationTests
{
    /// <summary>Overrides the default seeds: "17" runs one seed and prints its trace; "1-100000" runs a range.</summary>
    const string SeedsVariable = "VORN_SEEDS";

    const string DefaultSeeds = "1-1000";

    [Fact]
    public void Messages_are_delivered_and_the_session_recovers_under_random_network_faults()
    {
        var range = (Environment.GetEnvironmentVariable(SeedsVariable) ?? DefaultSeeds).Split('-');
        int first = int.Parse(range[0], CultureInfo.InvariantCulture), last = int.Parse(range[^1], CultureInfo.InvariantCulture);
        if (FindFailingSeed(first, last) is { } bad)
        {
            Assert.Fail($"{TraceSeed(bad)}\n{SeedsVariable}={bad} runs this seed alone.");
        }
        if (first == last) Console.Error.WriteLine(TraceSeed(first));
    }

    /// <summary>Returns the lowest failing seed among those that ran, or null.</summary>
    static int? FindFailingSeed(int first, int last)
    {
        int next = first - 1, bad = int.MaxValue;
        var gate = new Lock();
        // Dedicated threads: blocking the thread pool would stall the sockets of other tests.
        var threads = Enumerable.Range(0, Environment.ProcessorCount).Select(_ => new Thread(Work)).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
        return bad == int.MaxValue ? null : bad;

        void Work()
        {
            for (var seed = Interlocked.Increment(ref next);
                seed <= last && bad == int.MaxValue;
                seed = Interlocked.Increment(ref next))
            {
                using var run = new SessionRun(seed);
                if (run.Run() == null) continue;
                lock (gate) bad = Math.Min(bad, seed);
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
