/*
 * Runs the comparisons and prints their results. Quads and FirstFrame start both sides as child
 * processes through Contestants, while Own measures our window in this process. Print reduces the
 * paired times to medians.
 */
using System.Diagnostics;

namespace Vorn.Bench;

static class Report
{
    const int Rounds = 15, Starts = 25;

    public static void Quads()
    {
        using var ours = new Contestants(Contestants.Ours, Contestants.Quads);
        using var theirs = new Contestants(Contestants.Theirs, Contestants.Quads);
        // The first rounds run code that isn't optimised yet.
        for (var i = 0; i < 5; i++) (_, _) = (ours.RunRound(), theirs.RunRound());
        // RunRound waits for its answer, so one side idles while the other draws, and a slow spell
        // of the machine tends to hit both halves of a pair.
        var rounds = Enumerable.Range(0, Rounds).Select(_ => (Ours: ours.RunRound(), Theirs: theirs.RunRound())).ToArray();
        Print(
            "10,000 rotated quads, main thread up to the last draw call",
            rounds.Select(round => (round.Ours.Submit, round.Theirs.Submit)));
        Print("the whole frame with them, until it is shown", rounds.Select(round => (round.Ours.Whole, round.Theirs.Whole)));
    }

    public static void FirstFrame()
    {
        static double Start(string side)
        {
            var start = Stopwatch.GetTimestamp();
            using var contestant = new Contestants(side, Contestants.FirstFrame);
            // The constructor returns once the child has reported its first frame. The time is
            // taken before the using disposes of the contestant, so the child's exit isn't
            // counted.
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        (_, _) = (Start(Contestants.Ours), Start(Contestants.Theirs));
        Print("first frame of a bare window, from the start of the process", Enumerable.Range(0, Starts)
            .Select(_ => (Start(Contestants.Ours), Start(Contestants.Theirs))).ToArray());
    }

    public static void Own()
    {
        using var window = new OurWindow();
        Console.WriteLine($"  more draw calls for 1,000 changes of texture: {window.CountDrawCalls(1000)}");
        Console.WriteLine($"  garbage of an idle frame: {window.MeasureGarbage(600):0} bytes");
    }

    static void Print(string what, IEnumerable<(double Ours, double Theirs)> rounds)
    {
        var all = rounds.ToArray();
        // The median of the ratios, not the ratio of the medians: rounds of (1, 2), (3, 4) and (4,
        // 3) give 0.75, though both medians are 3.
        var ratio = Contestants.Median(all.Select(round => round.Ours / round.Theirs));
        var ours = Contestants.Median(all.Select(round => round.Ours));
        var theirs = Contestants.Median(all.Select(round => round.Theirs));
        Console.WriteLine($"  {what}: {ratio:0.00} ({ours:0.00} ms to {theirs:0.00} ms)");
    }
}
