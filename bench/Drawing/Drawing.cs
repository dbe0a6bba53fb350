using System.Diagnostics;

namespace Vorn.Bench;

/// <summary>The engine's sprite drawing, skinning and start-up time against MonoGame.</summary>
static class Drawing
{
    const int Rounds = 15, Starts = 25;
    static readonly TimeSpan WarmUpTime = TimeSpan.FromSeconds(3);

    public static IEnumerable<Result> RunFigures()
    {
        using var ours = new RendererProcess(RendererProcess.Ours);
        using var theirs = new RendererProcess(RendererProcess.Theirs);
        // The first rounds run unoptimised code.
        var rounds = Enumerable.Range(0, Rounds * 2)
            .Select(_ => (Ours: ours.RunFigureRound(), Theirs: theirs.RunFigureRound())).ToArray()[Rounds..];
        // A software driver already draws while further draw calls are prepared, so only whole frames can be compared.
        yield return Race.Compare("100 animated figures, up to the last draw call", null, Submit(rounds));
        yield return Race.Compare("100 animated figures, until presented", 1.2, Total(rounds));
    }

    public static IEnumerable<Result> Run()
    {
        // A software driver sets up every triangle inside the draw call. That is nine tenths of either side's time, and hides
        // the libraries' own work, which is all that the main thread does with a graphics card.
        var rounds = RaceQuads(stubDriver: true);
        yield return Race.Compare("10,000 rotated quads, up to the last draw call", 0.9, Submit(rounds));
        rounds = RaceQuads(stubDriver: false);
        yield return Race.Compare("  with the driver's work", null, Submit(rounds));
        // We draw into a texture and copy that to the window, which MonoGame doesn't.
        yield return Race.Compare("  until presented", null, Total(rounds));
        using (var ours = new RendererProcess(RendererProcess.Ours))
        {
            yield return new Result("  draw calls per texture change", ours.CountDrawCalls(), 1);
            yield return new Result("  allocated bytes per idle frame", ours.MeasureAllocation(), 0);
        }

        double TimeStart(string renderer)
        {
            var start = Stopwatch.GetTimestamp();
            using var process = new RendererProcess(renderer);
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        (_, _) = (TimeStart(RendererProcess.Ours), TimeStart(RendererProcess.Theirs));
        yield return Race.Compare(
            "process start to first frame of an empty window", 1,
            [.. Enumerable.Range(0, Starts).Select(_ => (TimeStart(RendererProcess.Ours), TimeStart(RendererProcess.Theirs)))]);
    }

    static (FrameTimes Ours, FrameTimes Theirs)[] RaceQuads(bool stubDriver)
    {
        using var ours = new RendererProcess(RendererProcess.Ours, stubDriver);
        using var theirs = new RendererProcess(RendererProcess.Theirs, stubDriver);
        // Tiered compilation goes by time, and rounds without the driver are short.
        for (var warmUp = Stopwatch.StartNew(); warmUp.Elapsed < WarmUpTime;) (_, _) = (ours.RunRound(), theirs.RunRound());
        return [.. Enumerable.Range(0, Rounds).Select(_ => (ours.RunRound(), theirs.RunRound()))];
    }

    static (double, double)[] Submit((FrameTimes Ours, FrameTimes Theirs)[] rounds) =>
        [.. rounds.Select(static round => (round.Ours.Submit, round.Theirs.Submit))];

    static (double, double)[] Total((FrameTimes Ours, FrameTimes Theirs)[] rounds) =>
        [.. rounds.Select(static round => (round.Ours.Total, round.Theirs.Total))];
}
