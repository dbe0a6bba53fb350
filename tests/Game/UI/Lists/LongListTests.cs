using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>
/// The cells and allocations that an entry or a scrolling frame needs must not depend on the entry count. The subject "lists" of
/// bench/ checks the same for times.
/// </summary>
public sealed class LongListTests : IDisposable
{
    const int Frames = 100;

    readonly ListStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void List_of_100000_entries_needs_as_many_cells_and_bytes_as_a_list_of_100() =>
        AssertSameCost(MeasureList(100), MeasureList(100_000));

    [Fact]
    public void Queue_of_10000_lines_needs_as_many_cells_and_bytes_as_a_queue_of_100() =>
        AssertSameCost(MeasureQueue(100), MeasureQueue(10_000));

    static void AssertSameCost(Cost few, Cost many)
    {
        Assert.InRange(many.Cells, 10, few.Cells);
        Assert.InRange(many.BytesPerEntry, 0, few.BytesPerEntry * 1.2);
        Assert.InRange(many.BytesPerFrame, 0, few.BytesPerFrame * 1.2);
    }

    static double AllocatedBytes(int repeats, Action<int> action)
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < repeats; i++) action(i);
        return (double)(GC.GetAllocatedBytesForCurrentThread() - before) / repeats;
    }

    Cost MeasureList(int count)
    {
        var list = stage.OpenList();
        list.SetDynamicStyle("cell", ListStage.Level);
        list.InitDynamicContent(null);
        var bytesPerEntry = AllocatedBytes(count, i => list.AddDynamicContent([ListStage.Text(ListStage.Name(i))]));
        list.SetPosToIndex(count / 2);
        return MeasureScrolling(list, list.MoveContent, bytesPerEntry);
    }

    Cost MeasureQueue(int count)
    {
        var queue = stage.OpenQueue();
        var bytesPerEntry = AllocatedBytes(count, i => queue.EnqueueData(i % 2, [ListStage.Text(ListStage.Name(i))]));
        queue.AttachIndexToTop(count / 2);
        return MeasureScrolling(queue, queue.MoveContent, bytesPerEntry);
    }

    /// <summary>Scrolls forward and back at 40 pixels per frame. The first pass loads the cells and is not measured.</summary>
    Cost MeasureScrolling(DynamicView view, Action<Vector2> move, double bytesPerEntry)
    {
        var finger = new Vector2(360, 640);
        view.StartMoveContent(finger);
        AllocatedBytes(Frames, Scroll);
        var bytesPerFrame = AllocatedBytes(Frames, Scroll);
        // Each cell has one text.
        var cells = view.Object.GetAll<Text>().Count;
        view.Hide();
        return new Cost(cells, bytesPerEntry, bytesPerFrame);

        void Scroll(int frame)
        {
            finger.Y += frame < Frames / 2 ? 40 : -40;
            move(finger);
            stage.Stage.Step();
        }
    }

    readonly record struct Cost(int Cells, double BytesPerEntry, double BytesPerFrame);
}
