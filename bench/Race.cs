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

    public Result Run()
    {
        WarmUp();
        int repeats = (int)Math.Ceiling(2 * Round.TotalMilliseconds / (Measure(Ours, 1) + Measure(Theirs, 1)));
        var rounds = new (double Ours, double Theirs)[Rounds];
        for (int i = 0; i < Rounds; i++) rounds[i] = (Measure(Ours, repeats), Measure(Theirs, repeats));
        return new Result(
            Median(rounds.Select(round => round.Ours / round.Theirs)),
            Median(rounds.Select(round => round.Ours)),
            Median(rounds.Select(round => round.Theirs)),
            MeasureGarbage(Ours),
            MeasureGarbage(Theirs));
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

    static double Measure(Action work, int repeats)
    {
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < repeats; i++) work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / repeats;
    }

    static long MeasureGarbage(Action work)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }

    static double Median(IEnumerable<double> values) => values.Order().ElementAt(Rounds / 2);
}

/// <summary>The ratio, and what doing the work once takes each side: milliseconds and bytes of garbage.</summary>
sealed record Result(double Ratio, double OurTime, double TheirTime, long OurGarbage, long TheirGarbage);
