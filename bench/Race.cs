using System.Diagnostics;
using System.Runtime;

namespace Vorn.Bench;

/// <summary>
/// Runs two implementations of the same work in alternating rounds and reports the median ratio of their times. Absolute times
/// vary by half from minute to minute, but the ratio of adjacent rounds is stable.
/// </summary>
/// <param name="Limit">The largest ratio of our time to theirs that passes.</param>
sealed record Race(string Name, double Limit, Action Ours, Action Theirs)
{
    const int Rounds = 101;
    static readonly TimeSpan JitIdleTime = TimeSpan.FromSeconds(1);

    /// <summary>Long enough that the other implementation's effect on the CPU caches is negligible.</summary>
    static readonly TimeSpan RoundDuration = TimeSpan.FromMilliseconds(10);

    /// <summary>Adds a result that fails if <see cref="Ours"/> allocates.</summary>
    public bool MustNotAllocate { get; init; }

    public IEnumerable<Result> Run()
    {
        WarmUp();
        int repeats = (int)Math.Ceiling(2 * RoundDuration.TotalMilliseconds / (Measure(Ours, 1) + Measure(Theirs, 1)));
        var rounds = new (double Ours, double Theirs)[Rounds];
        for (int i = 0; i < Rounds; i++) rounds[i] = (Measure(Ours, repeats), Measure(Theirs, repeats));
        yield return Compare(Name, Limit, rounds);
        if (!MustNotAllocate) yield break;
        yield return new Result("  allocated bytes", MeasureAllocation(Ours), 0, $"theirs {MeasureAllocation(Theirs):N0}");
    }

    /// <param name="rounds">Milliseconds.</param>
    public static Result Compare(string name, double? limit, IReadOnlyCollection<(double Ours, double Theirs)> rounds)
    {
        double ours = Median(rounds.Select(round => round.Ours)), theirs = Median(rounds.Select(round => round.Theirs));
        double ratio = Median(rounds.Select(round => round.Ours / round.Theirs));
        return new Result(name, ratio, limit, $"{ours:0.000} ms vs {theirs:0.000} ms");
    }

    public static double Median(IEnumerable<double> values)
    {
        var sorted = values.Order().ToArray();
        return sorted[sorted.Length / 2];
    }

    /// <summary>Runs both implementations until tiered compilation has stopped recompiling methods.</summary>
    void WarmUp()
    {
        long compiled = 0;
        for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start) < JitIdleTime;)
        {
            Ours();
            Theirs();
            if (JitInfo.GetCompiledMethodCount() == compiled) continue;
            compiled = JitInfo.GetCompiledMethodCount();
            start = Stopwatch.GetTimestamp();
        }
    }

    /// <summary>Returns milliseconds of CPU time per call. Wall-clock time would include other processes.</summary>
    static double Measure(Action work, int repeats)
    {
        var before = Environment.CpuUsage.TotalTime;
        for (int i = 0; i < repeats; i++) work();
        return (Environment.CpuUsage.TotalTime - before).TotalMilliseconds / repeats;
    }

    static long MeasureAllocation(Action work)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
