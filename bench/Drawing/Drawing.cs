using System.Diagnostics;

namespace Vorn.Bench;

/// <summary>What the engine puts on the screen against MonoGame.</summary>
static class Drawing
{
    const int Rounds = 15, Starts = 25;

    public static IEnumerable<Result> Run()
    {
        using var display = new Display();
        using (var ours = new Contestant(Contestant.Ours, display))
        {
            using var theirs = new Contestant(Contestant.Theirs, display);
            // The first rounds run code that isn't optimised yet.
            for (var i = 0; i < 5; i++) (_, _) = (ours.RunRound(), theirs.RunRound());
            var rounds = Enumerable.Range(0, Rounds).Select(_ => (Ours: ours.RunRound(), Theirs: theirs.RunRound())).ToArray();
            var whole = rounds.Select(static round => (round.Ours.Whole, round.Theirs.Whole)).ToArray();
            yield return Race.Compare(
                "10,000 rotated quads, up to the last draw call", 0.6,
                [.. rounds.Select(static round => (round.Ours.Submit, round.Theirs.Submit))]);
            yield return Race.Compare("the whole frame with them, until it is shown", 1, whole);
            yield return new Result("  draw calls for a change of texture", ours.CountDrawCalls(), 1);
            yield return new Result("  bytes of garbage of an idle frame", ours.MeasureGarbage(), 0);
        }
        double Start(string side)
        {
            var start = Stopwatch.GetTimestamp();
            using var contestant = new Contestant(side, display);
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        (_, _) = (Start(Contestant.Ours), Start(Contestant.Theirs));
        yield return Race.Compare(
            "first frame of a bare window, from its start", 1,
            [.. Enumerable.Range(0, Starts).Select(_ => (Start(Contestant.Ours), Start(Contestant.Theirs)))]);
    }
}
