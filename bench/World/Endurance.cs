using Vorn.Core;
using Vorn.World.Tests;

namespace Vorn.Bench;

/// <summary>Long runs of random play and of broken messages; see tests/Stage/README.md.</summary>
static class Endurance
{
    const int WarmUpMinutes = 10, Minutes = 60, Mixtures = 60;
    const double MaxGrowth = 1.1;

    /// <summary>An hour for each seed. Odd seeds stay in one session, so that leaks add up; even seeds also sign out.</summary>
    public static IEnumerable<Result> Run() =>
        // A thread's execution context keeps its last game alive through the log, which would count as the next game's memory.
        TestSeeds.Read("1,2").SelectMany(static seed => Task.Run(() => PlayAnHour(seed).ToList()).Result);

    /// <summary>Odd seeds play in the valley, even seeds in the cave.</summary>
    public static IEnumerable<Result> RunBrokenMessages() => TestSeeds.Read("1,2").SelectMany(SendBrokenMessages);

    static IEnumerable<Result> PlayAnHour(int seed)
    {
        using var monkey = new Monkey(seed) { SignsOut = seed % 2 == 0 };
        var early = monkey.PlayUntil(WarmUpMinutes) ? Measure(monkey) : null;
        var late = early != null && monkey.PlayUntil(Minutes) ? Measure(monkey) : null;
        var coverage = $"{monkey.ActionCount} actions on maps {string.Join(", ", monkey.VisitedMaps)}";
        yield return Faults($"an hour of random play, seed {seed}: faults", monkey.Findings, coverage);
        yield return new Result("  panels tapped", monkey.TappedPanels.Count(), Details: string.Join(' ', monkey.TappedPanels));
        yield return new Result("  most taps back to a player who walks", monkey.MostTapsBack);
        if (early == null || late == null) yield break;
        Result[] growth = [Growth("managed", early.Managed, late.Managed), Growth("Lua", early.Lua, late.Lua)];
        foreach (var result in growth) yield return result;
        if (growth.Any(static result => result.ExceedsLimit)) Print(late.Census.GrowthSince(early.Census));
    }

    static IEnumerable<Result> SendBrokenMessages(int seed)
    {
        using var fuzzer = new MessageFuzzer(seed, seed % 2 == 0 ? MapIds.Cave : MapIds.Valley) { OpensPages = true };
        fuzzer.Run(Mixtures);
        var coverage = $"{fuzzer.MessageCount} messages of {fuzzer.Types.Count} types";
        yield return Faults($"broken messages, seed {seed}: faults", fuzzer.Findings, coverage);
        yield return new Result("  largest allocation for a message, MB", Megabytes(fuzzer.LargestAllocation));
        var types = fuzzer.NeededReconnect;
        yield return new Result("  types that stop the player until a reconnect", types.Count, Details: string.Join(' ', types));
    }

    static Result Faults(string name, Findings findings, string coverage)
    {
        Print(findings.Reports);
        return new Result(name, findings.Reports.Count, 0, coverage);
    }

    static void Print(IEnumerable<string> reports)
    {
        foreach (var report in reports) Console.Error.WriteLine(report);
    }

    /// <summary>The managed heap includes the server's, which runs in the same process.</summary>
    static Memory Measure(Monkey monkey)
    {
        var census = monkey.Settle();
        var scripts = LuaManager.Instance.Runtime!;
        // Each heap holds objects of the other alive, so both are collected twice.
        scripts.Collect();
        GC.GetTotalMemory(forceFullCollection: true);
        scripts.Collect();
        return new Memory(GC.GetTotalMemory(forceFullCollection: true), scripts.Memory, census);
    }

    static Result Growth(string heap, long early, long late) => new(
        $"  {heap} memory, times that after ten minutes", (double)late / early, MaxGrowth,
        $"{Megabytes(early):0.00} and {Megabytes(late):0.00} MB");

    static double Megabytes(long bytes) => bytes / (1024.0 * 1024);

    sealed record Memory(long Managed, long Lua, Census Census);
}
