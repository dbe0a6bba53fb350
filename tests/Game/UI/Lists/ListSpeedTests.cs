using System.Diagnostics;
using System.Numerics;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>
/// However much a list or queue holds, a frame that scrolls it costs the same. The long and the short one take turns, and the
/// best round of each counts, so that a busy machine doesn't matter.
/// </summary>
public sealed class ListSpeedTests(ITestOutputHelper output) : IDisposable
{
    const int Rounds = 40, Frames = 100;

    readonly ListStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_hundred_thousand_entries_scroll_like_a_hundred()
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
    public void Ten_thousand_lines_of_a_chat_scroll_like_a_hundred()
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
        // It takes a fifth of a second. What grows with the square of the length takes minutes.
        Assert.True(spent.TotalSeconds < 60);
    }

    void Compare(Scroller few, Scroller many)
    {
        var (ofFew, ofMany) = (Scroll(few), Scroll(many));
        for (var round = 1; round < Rounds; round++)
        {
            ofFew = Cost.Least(ofFew, Scroll(few));
            ofMany = Cost.Least(ofMany, Scroll(many));
        }
        output.WriteLine($"a frame: {ofFew} and {ofMany}");
        Assert.True(ofMany.Time < ofFew.Time * 2 && ofMany.Bytes < ofFew.Bytes * 1.2, $"{ofMany} instead of {ofFew}");
    }

    /// <summary>Up and down again, 40 pixels a frame.</summary>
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

    /// <summary>Of a frame, in milliseconds.</summary>
    readonly record struct Cost(double Time, double Bytes)
    {
        public static Cost Least(Cost a, Cost b) => new(Math.Min(a.Time, b.Time), Math.Min(a.Bytes, b.Bytes));
    }
}
