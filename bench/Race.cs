using System.Diagnostics;

namespace Vorn.Bench;

/// <summary>
/// Lets two ways of doing the same work run in turns. Times of one machine swing by half from minute to minute, but the
/// ratio of two neighbouring rounds holds still, and its median is the result.
/// </summary>
sealed class Race(string name, double target, Action ours, Action theirs)
{
    const int Rounds = 41;
    static readonly TimeSpan WarmUp = TimeSpan.FromSeconds(3);

    public Result Run()
    {
        for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start) < WarmUp;)
        {
            ours();
            theirs();
        }
        var ratios = new double[Rounds];
        var times = new (double Ours, double Theirs)[Rounds];
        for (int i = 0; i < Rounds; i++)
        {
            double our = Time(ours), their = Time(theirs);
            ratios[i] = our / their;
            times[i] = (our, their);
        }
        Array.Sort(ratios);
        return new Result(name, target, ratios[Rounds / 2], times.Min(t => t.Ours), times.Min(t => t.Theirs), Garbage(ours), Garbage(theirs));
    }

    static double Time(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMicroseconds;
    }

    static long Garbage(Action work)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}

sealed record Result(string Name, double Target, double Ratio, double Ours, double Theirs, long OurBytes, long TheirBytes);
