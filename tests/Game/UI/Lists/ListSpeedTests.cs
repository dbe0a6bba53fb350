using System.Diagnostics;
using System.Numerics;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>
/// The cost of a scrolling frame must not depend on the entry count. The long and short lists are measured alternately and the
/// best round of each is used, so machine load does not affect the result.
/// </summary>
public sealed class ListSpeedTests(ITestOutputHelper output) : IDisposable
{
    const int Rounds = 40, Frames = 100;

    readonly ListStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Scrolling_100000_entries_costs_the_same_as_100()
    {
        Scroller Make(int count)
        {
            var list = stage.OpenList();
            list.SetDynamicStyle("cell", ListStage.Level);
            list.InitDynamicContent(null);
            Fill(count, text => list.AddDynamicContent([ListStage.Text(text)]));
            list.SetPosToIndex(count / 2);
            list.Hide();
            return new Scroller(list, list.StartMoveContent, list.MoveContent);
        }
        Compare(Make(100), Make(100_000));
    }

    [Fact]
    public void Scrolling_10000_chat_lines_costs_the_same_as_100()
    {
        Scroller Make(int count)
        {
            var queue = stage.OpenQueue();
            Fill(count, text => queue.EnqueueData(text[^1] % 2, [ListStage.Text(text)]));
            queue.AttachIndexToTop(count / 2);
            queue.Hide();
            return new Scroller(queue, queue.StartMoveContent, queue.MoveContent);
        }
        Compare(Make(100), Make(10_000));
    }

    void Fill(int count, Action<string> add)
    {
        var (start, bytes) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
        for (var i = 0; i < count; i++) add(ListStage.Name(i));
        var spent = Stopwatch.GetElapsedTime(start);
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        output.WriteLine($"{count} entries: {spent.TotalMilliseconds:0.0} ms, {bytes} bytes");
        // This takes a fifth of a second; a quadratic algorithm would take minutes.
        Assert.True(spent.TotalSeconds < 60);
    }

    void Compare(Scroller few, Scroller many)
    {
        var (ofFew, ofMany) = (Scroll(few), Scroll(many));
        for (var round = 1; round < Rounds; round++)
        {
            ofFew = Cost.Min(ofFew, Scroll(few));
            ofMany = Cost.Min(ofMany, Scroll(many));
        }
        output.WriteLine($"a frame: {ofFew} and {ofMany}");
        Assert.True(ofMany.Time < ofFew.Time * 2 && ofMany.Bytes <= ofFew.Bytes * 1.2, $"{ofMany} instead of {ofFew}");
    }

    /// <summary>Scrolls up and back down at 40 pixels per frame.</summary>
    Cost Scroll(Scroller scroller)
    {
        scroller.Element.Show();
        stage.Stage.Step(frames: 5);
        var finger = new Vector2(360, 640);
        scroller.Start(finger);
        var (start, bytes) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
        for (var i = 0; i < Frames; i++)
        {
            finger.Y += i < Frames / 2 ? 40 : -40;
            scroller.Move(finger);
            stage.Stage.Step();
        }
        var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        scroller.Element.Hide();
        return new Cost(time / Frames, (double)bytes / Frames);
    }

    sealed record Scroller(UIComponent Element, Action<Vector2> Start, Action<Vector2> Move);

    /// <summary>Cost per frame; time is in milliseconds.</summary>
    readonly record struct Cost(double Time, double Bytes)
    {
        public static Cost Min(Cost a, Cost b) => new(Math.Min(a.Time, b.Time), Math.Min(a.Bytes, b.Bytes));
    }
}
