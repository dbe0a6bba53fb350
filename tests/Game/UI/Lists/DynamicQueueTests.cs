/*
 * Checks a scrolling queue of entries with mixed sizes inside an opened panel: where entries land,
 * how the view follows the end, how drags are limited and which taps are reported. Each test fills
 * a queue through Open, changes it, lets the stage step where needed and mostly reads
 * VisibleTexts, which gives centres as distances from the top edge of a 1000 pixel view. Type 0
 * entries are 100 pixels high and type 1 entries 200. Taps and overscroll notices share the events
 * list, so comparing it also shows that nothing unexpected was reported.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class DynamicQueueTests : IDisposable
{
    readonly ListStage stage = new();
    readonly List<string> events = [];

    public void Dispose() => stage.Dispose();

    DynamicQueueView Open(int count, bool isVertical = true)
    {
        var queue = stage.OpenQueue(isVertical);
        // A tap beside the button arrives with a null button and is recorded as "-", so "4 -" is
        // entry 4 hit outside "b".
        queue.InitDynamicContent(ListStage.Level, (index, button) => events.Add($"{index} {button ?? "-"}"));
        // The drag handlers do nothing here, so presses on the panel do not scroll; tests scroll
        // by calling the queue's move methods directly.
        queue.UiPanel!.RegistButtonTrigger("list", ListStage.Level, null, null, (_, _) => { });
        for (var i = 0; i < count; i++) queue.EnqueueData(0, [ListStage.Text(ListStage.Name(i))]);
        stage.Stage.Step(frames: 8);
        return queue;
    }

    void Drag(DynamicQueueView queue, float up) =>
        stage.Drag(queue.StartMoveContent, queue.MoveContent, queue.EndMoveContent, up);

    [Fact]
    public void Mixed_entries_stay_contiguous_through_all_changes()
    {
        var queue = Open(3);
        // The new entry spans 100 to 300, so its centre is 200 and the entries behind it move down
        // by 200, as from 150 to 350.
        queue.InsertData(1, 1, [ListStage.Text("high")]);
        stage.Stage.Step(frames: 8);
        Assert.Equal("0@50 high@200 1@350 2@450", stage.VisibleTexts(queue));
        var higher = new DDataUpdateReq();
        higher.SetChangeElementType(1);
        queue.ChangeContent(0, [higher]);
        stage.Stage.Step(frames: 8);
        Assert.Equal("0@100 high@300 1@450 2@550", stage.VisibleTexts(queue));
        queue.RemoveContent(1);
        Assert.Equal("0@100 1@250 2@350", stage.VisibleTexts(queue));
        // An unknown type and indexes outside the queue are ignored, but InsertData throws for an
        // index past the end. The unchanged texts below confirm that none of these calls left a
        // trace.
        queue.EnqueueData(7, [ListStage.Text("unknown")]);
        Assert.Throws<ArgumentOutOfRangeException>(() => queue.InsertData(0, 9, [ListStage.Text("nowhere")]));
        queue.ChangeContent(9, [ListStage.Text("nobody")]);
        queue.RemoveContent(-1);
        Assert.Equal("0@100 1@250 2@350", stage.VisibleTexts(queue));
    }

    [Fact]
    public void View_follows_the_newest_entry_on_request()
    {
        var queue = Open(10);
        Assert.True(queue.IsOnBottom());
        // Ten entries fill the view exactly, so the eleventh lies wholly below it and the view
        // does not follow by itself.
        queue.EnqueueData(0, [ListStage.Text("new")]);
        stage.Stage.Step(frames: 8);
        Assert.Equal((false, 100), (queue.IsOnBottom(), queue.GetToBottomDis()));
        // With true the scroll is gradual: 50 of the 100 pixels remain after half a second and
        // none after 1.1 seconds.
        queue.SetLastestToBottom(true);
        stage.Stage.Step(0.5);
        Assert.Equal(50, queue.GetToBottomDis(), 0);
        stage.Stage.Step(0.6);
        Assert.True(queue.IsOnBottom());
        Assert.EndsWith("9@850 new@950", stage.VisibleTexts(queue));
        // A removed entry leaves a gap until the queue is allowed to close it.
        queue.RemoveContent(10);
        Assert.EndsWith("9@850", stage.VisibleTexts(queue));
        queue.MoveToBottom();
        stage.Stage.Step();
        Assert.EndsWith("9@950", stage.VisibleTexts(queue));
    }

    [Fact]
    public void Drag_stops_at_the_ends_and_overscroll_notifies_once()
    {
        var queue = Open(20);
        queue.SetSliderToBottomCallback(() => events.Add("more"));
        // Twenty entries exceed the view by 1000 pixels, so the drag is cut to that. Reaching the
        // end does not notify; pulling further does, and the second pull of the same drag adds no
        // second notice.
        Drag(queue, 5000);
        Assert.EndsWith("18@850 19@950", stage.VisibleTexts(queue));
        Assert.Empty(events);
        queue.StartMoveContent(new Vector2(360, 640));
        queue.MoveContent(new Vector2(360, 650));
        queue.MoveContent(new Vector2(360, 660));
        Assert.Equal(["more"], events);
        Drag(queue, -5000);
        Assert.StartsWith("0@50", stage.VisibleTexts(queue));
        queue.AttachIndexToTop(4);
        stage.Stage.Step();
        Assert.StartsWith("4@50 ", stage.VisibleTexts(queue));
        queue.clear();
        queue.EnqueueData(0, [ListStage.Text("short")]);
        // An entry shorter than the view returns to the top after the pull. The count is still 1,
        // so a short queue does not notify.
        Drag(queue, 50);
        stage.Stage.Step(frames: 4);
        Assert.Equal(("short@50", 1), (stage.VisibleTexts(queue), events.Count));
    }

    [Fact]
    public void Queue_can_be_horizontal()
    {
        var queue = Open(20, isVertical: false);
        queue.SetLastestToBottom(false);
        Assert.True(queue.IsOnBottom());
        // One 300 pixel wide cell fills the view, so the last entry is centred on the screen at x
        // = 360.
        Assert.Equal(360, queue.FindSubComp("cell", 19)!.GetGOPos().X, 2);
        queue.StartMoveContent(new Vector2(100, 0));
        queue.MoveContent(new Vector2(130, 0));
        Assert.Equal(-30, queue.GetToBottomDis(), 2);
    }

    [Fact]
    public void Reused_cell_shows_nothing_of_its_previous_entry()
    {
        var queue = Open(40);
        var turn = new DDataUpdateReq();
        turn.SetChangeAngleReq("t", [0, 0, 90]);
        var (hide, color) = (new DDataUpdateReq(), new DDataUpdateReq());
        hide.SetChangeActiveReq("b", false);
        color.SetChangeColor("t", [1, 0, 0, 1]);
        // Only the first half of the entries is changed. The jump to the end then needs cells for
        // unchanged entries, which must show default angle, colour and button, while the changes
        // must reappear on scrolling back.
        for (var i = 0; i < 20; i++) queue.ChangeContent(i, [turn, hide, color]);
        queue.SetLastestToBottom(false);
        var after = queue.FindSubComp("cell", 39)!;
        var text = after.GetTextViewByID("t")!;
        Assert.Equal(("39", 0, Color.White), (text.GetTextContent(), text.Transform.LocalEuler.Z, text.GetColor(true)));
        Assert.True(after.GetElement("b")!.IsElemShowing);
        Drag(queue, -5000);
        var again = queue.FindSubComp("cell", 0)!;
        Assert.Equal(90, again.GetElement("t")!.Transform.LocalEuler.Z, 2);
        Assert.False(again.GetElement("b")!.IsElemShowing);
    }

    [Fact]
    public void Taps_are_reported_only_while_visible()
    {
        var queue = Open(5);
        // The point is 150 below the top edge, in entry 1, and 100 right of the centre, on its
        // button.
        stage.Panels.Press(460, 990);
        stage.Panels.Release(460, 990);
        queue.Hide();
        stage.Panels.Press(460, 990);
        stage.Panels.Release(460, 990);
        queue.EnqueueData(0, [ListStage.Text("5")]);
        Assert.Equal("", stage.VisibleTexts(queue));
        queue.Show();
        stage.Stage.Step(frames: 2);
        // At 440 below the top edge this hits entry 4, left of its button.
        stage.Panels.Press(360, 700);
        stage.Panels.Release(360, 700);
        Assert.Equal(["1 b", "4 -"], events);
        Assert.EndsWith("5@550", stage.VisibleTexts(queue));
    }
}
