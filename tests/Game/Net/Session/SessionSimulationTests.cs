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
        var loop = Parallel.For(first, last + 1, static (seed, loop) =>
        {
            using var run = new SessionRun(seed);
            if (run.Run() != null) loop.Break();
        });
        if (loop.LowestBreakIteration is { } bad) Assert.Fail($"{Tell((int)bad)}\n{Setting}={bad} runs this seed alone.");
        if (first == last) Console.Error.WriteLine(Tell(first));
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
