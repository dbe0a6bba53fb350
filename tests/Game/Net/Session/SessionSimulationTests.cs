using System.Globalization;

namespace Vorn.Game.Tests;

public class SessionSimulationTests
{
    /// <summary>Other seeds than the usual ones: "17" runs one and prints all that happens in it, "1-100000" runs many.</summary>
    const string Setting = "VORN_SEEDS";

    const string Usual = "1-1000";

    [Fact]
    public void Whatever_the_network_does_the_game_gets_what_it_should_and_the_session_goes_on()
    {
        var range = (Environment.GetEnvironmentVariable(Setting) ?? Usual).Split('-');
        int first = int.Parse(range[0], CultureInfo.InvariantCulture), last = int.Parse(range[^1], CultureInfo.InvariantCulture);
        if (FindBad(first, last) is { } bad) Assert.Fail($"{Tell(bad)}\n{Setting}={bad} runs this seed alone.");
        if (first == last) Console.Error.WriteLine(Tell(first));
    }

    /// <summary>The lowest seed with which something goes wrong, of those that were reached.</summary>
    static int? FindBad(int first, int last)
    {
        int next = first - 1, bad = int.MaxValue;
        var gate = new Lock();
        // Threads of its own: in the pool it would hold up the sockets of other tests.
        var threads = Enumerable.Range(0, Environment.ProcessorCount).Select(_ => new Thread(Work)).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
        return bad == int.MaxValue ? null : bad;

        void Work()
        {
            for (var seed = Interlocked.Increment(ref next); seed <= last && bad == int.MaxValue; seed = Interlocked.Increment(ref next))
            {
                using var run = new SessionRun(seed);
                if (run.Run() == null) continue;
                lock (gate) bad = Math.Min(bad, seed);
            }
        }
    }

    /// <summary>All that happens with a seed, and at its end what is wrong.</summary>
    static string Tell(int seed)
    {
        var trace = new List<string>();
        using var run = new SessionRun(seed, trace);
        var fault = run.Run() ?? "nothing";
        return $"{string.Join('\n', trace)}\nWrong with seed {seed}: {fault}.";
    }
}
