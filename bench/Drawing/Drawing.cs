using System.Diagnostics;

namespace Vorn.Bench;

/// <summary>The engine's sprite drawing, skinning and start-up time against MonoGame.</summary>
static class Drawing
{
    const int Rounds = 15, Starts = 25;

    public static IEnumerable<Result> RunFigures()
    {
        using var ours = new RendererProcess(RendererProcess.Ours);
        using var theirs = new RendererProcess(RendererProcess.Theirs);
        // The first rounds run unoptimised code.
        var rounds = Enumerable.Range(0, Rounds * 2)
            .Select(_ => (Ours: ours.RunFigureRound(), Theirs: theirs.RunFigureRound())).ToArray()[Rounds..];
        yield return Race.Compare(
            "100 animated figures, up to the last draw call", 1,
            [.. rounds.Select(static round => (round.Ours.Submit, round.Theirs.Submit))]);
        yield return Race.Compare(
            "100 animated figures, until presented", 1,
            [.. rounds.Select(static round => (round.Ours.Total, round.Theirs.Total))]);
    }

    public static IEnumerable<Result> Run()
    {
        using (var ours = new RendererProcess(RendererProcess.Ours))
        {
            using var theirs = new RendererProcess(RendererProcess.Theirs);
            // Warm-up: the first rounds run unoptimised code.
            for (var i = 0; i < 5; i++) (_, _) = (ours.RunRound(), theirs.RunRound());
            var rounds = Enumerable.Range(0, Rounds).Select(_ => (Ours: ours.RunRound(), Theirs: theirs.RunRound())).ToArray();
            var total = rounds.Select(static round => (round.Ours.Total, round.Theirs.Total)).ToArray();
            yield return Race.Compare(
                "10,000 rotated quads, up to the last draw call", 0.6,
                [.. rounds.Select(static round => (round.Ours.Submit, round.Theirs.Submit))]);
            yield return Race.Compare("10,000 rotated quads, until presented", 1, total);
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
}
