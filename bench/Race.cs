using System.Diagnostics;
using System.Runtime;

namespace Vorn.Bench;

/// <summary>
/// Lets two ways of doing the same work run in turns. Times of one machine swing by half from minute to minute, but the
/// ratio of two neighbouring rounds holds still, and its median is the result.
/// </summary>
/// <param name="AtMost">The largest ratio of our time to theirs that is good enough.</param>
sealed record Race(string Name, double AtMost, Action Ours, Action Theirs)
{
    const int Rounds = 101;
    static readonly TimeSpan Quiet = TimeSpan.FromSeconds(1);

    /// <summary>Long enough for the processor to forget what the other side left in its caches.</summary>
    static readonly TimeSpan Round = TimeSpan.FromMilliseconds(10);

    /// <summary>Our way must not leave anything to the garbage collector.</summary>
    public bool IsClean { get; init; }

    public IEnumerable<Result> Run()
    {
        WarmUp();
        int repeats = (int)Math.Ceiling(2 * Round.TotalMilliseconds / (Measure(Ours, 1) + Measure(Theirs, 1)));
        var rounds = new (double Ours, double Theirs)[Rounds];
        for (int i = 0; i < Rounds; i++) rounds[i] = (Measure(Ours, repeats), Measure(Theirs, repeats));
        yield return Compare(Name, AtMost, rounds);
        if (!IsClean) yield break;
        yield return new Result("  bytes of garbage", MeasureGarbage(Ours), 0, $"theirs {MeasureGarbage(Theirs):N0}");
    }

    /// <param name="rounds">Milliseconds.</param>
    public static Result Compare(string name, double atMost, IReadOnlyCollection<(double Ours, double Theirs)> rounds)
    {
        double ours = Median(rounds.Select(round => round.Ours)), theirs = Median(rounds.Select(round => round.Theirs));
        double ratio = Median(rounds.Select(round => round.Ours / round.Theirs));
        return new Result(name, ratio, atMost, $"{ours:0.000} ms to {theirs:0.000} ms");
    }

    public static double Median(IEnumerable<double> values)
    {
        var sorted = values.Order().ToArray();
        return sorted[sorted.Length / 2];
    }

    /// <summary>The run time compiles hot code anew in the background: this goes on until that is over.</summary>
    void WarmUp()
    {
        long compiled = 0;
        for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start) < Quiet;)
        {
            Ours();
            Theirs();
            if (JitInfo.GetCompiledMethodCount() == compiled) continue;
            compiled = JitInfo.GetCompiledMethodCount();
            start = Stopwatch.GetTimestamp();
        }
    }

    /// <summary>What the processor worked for us: on a busy machine a clock would count the work of others, too.</summary>
    static double Measure(Action work, int repeats)
    {
        var before = Environment.CpuUsage.TotalTime;
        for (int i = 0; i < repeats; i++) work();
        return (Environment.CpuUsage.TotalTime - before).TotalMilliseconds / repeats;
    }

    static long MeasureGarbage(Action work)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
