/*
 * Checks the scrolling list that shows many entries with a few reused cells. Open builds a list
 * the way scripts do and connects its touch events, Fill adds numbered entries, and Drag scrolls
 * by a distance in pixels. VisibleTexts then gives each visible text with its distance from the
 * list's top edge, as in "3@350". In the default setup, cells are 100 high in a list 1000 high
 * that is centred on y = 640. Taps are collected in the events field, which one test also uses for
 * its own callback.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class DynamicListTests : IDisposable
{
    readonly ListStage stage = new();
    readonly List<string> events = [];

    public void Dispose() => stage.Dispose();

    void Fill(DynamicListView list, int count)
    {
        for (var i = 0; i < count; i++) list.AddDynamicContent([ListStage.Text(ListStage.Name(i))]);
    }

    /// <summary>Sets up a list with the same call order as the scripts.</summary>
    DynamicListView Open(int count, string settings = "\"scrollSize\": [1, 10]", string size = "300, 1000")
    {
        var list = stage.OpenList(settings, size);
        // The cell style comes before the content callback, and both come before the entries,
        // which need them to be shown.
        list.SetDynamicStyle("cell", ListStage.Level);
        // A tap is recorded as the entry's index and the button's ID, or "-" when the tap hit the
        // cell but no button.
        list.InitDynamicContent((index, button) => events.Add($"{index} {button ?? "-"}"));
        // The panel receives the touches and passes them on to the list. Without this, real
        // presses in the tests would neither scroll nor tap.
        list.UiPanel!.RegistButtonTrigger(
            "list", ListStage.Level, (_, at) => list.StartMoveContent(at), (_, at) => list.MoveContent(at),
            (_, at) => list.EndMoveContent(at));
        Fill(list, count);
        // Cells load over several frames, so a check made right after filling would find them
        // missing.
        stage.Stage.Step(frames: 8);
        return list;
    }

    void Drag(DynamicListView list, float up) => stage.Drag(list.StartMoveContent, list.MoveContent, list.EndMoveContent, up);

    [Fact]
    public void A_few_reused_cells_show_the_visible_part_of_a_long_list()
    {
        var list = Open(1000);
        // Ten cells fill the list, and the eleventh waits just below the edge so that scrolling
        // never uncovers a gap.
        Assert.Equal("0@50 1@150 2@250 3@350 4@450 5@550 6@650 7@750 8@850 9@950 10@1050", stage.VisibleTexts(list));
        Drag(list, 130);
        Assert.Equal("1@20 2@120 3@220 4@320 5@420 6@520 7@620 8@720 9@820 10@920 11@1020", stage.VisibleTexts(list));
        list.SetPosToButtom();
        Assert.Equal("990@50 991@150 992@250 993@350 994@450 995@550 996@650 997@750 998@850 999@950", stage.VisibleTexts(list));
        list.SetPosToIndex(500);
        // SetPosToIndex puts the entry in the last visible row: 500 is at 950, which leaves 491 at
        // the top.
        Assert.StartsWith("491@50 ", stage.VisibleTexts(list));
        list.MoveElementInside(490);
        Assert.StartsWith("490@50 ", stage.VisibleTexts(list));
        // Entry 495 is already in view, so nothing moves. Entry 490 was just above the edge and
        // was scrolled in by one row.
        list.MoveElementInside(495);
        Assert.StartsWith("490@50 ", stage.VisibleTexts(list));
        Drag(list, -1_000_000);
        Assert.StartsWith("0@50 ", stage.VisibleTexts(list));
        // The same eleven texts have served the whole journey. A higher count would mean that
        // scrolling creates cells.
        Assert.Equal(11, list.Object.GetAll<Text>().Count());
    }

    /// <summary>
    /// The scroll range is the content height minus 1000, and never below zero: 8 entries give 0,
    /// 11 give 100, and 12 give 200, which leaves the full 130 of the drag.
    /// </summary>
    [Theory]
    [InlineData(8, 0)]
    [InlineData(11, 100)]
    [InlineData(12, 130)]
    public void Scrolling_stops_at_the_last_entry(int count, float moved)
    {
        var list = Open(count);
        Drag(list, 130);
        // An unscrolled first cell is centred at 640 + 500 - 50 = 1090: list centre, half the
        // list's height, half a cell.
        Assert.Equal(640 + 500 - 50 + moved, list.GetItemInListPos(0, null).Y, 2);
    }

    [Fact]
    public void Fling_keeps_scrolling_and_slows_down()
    {
        var list = Open(100);
        list.StartMoveContent(new Vector2(360, 600));
        list.EndMoveContent(new Vector2(360, 610));
        var positions = new List<float>();
        for (var i = 0; i < 30; i++)
        {
            // Recorded before the step, so the first value is the 10 pixels moved by the finger
            // itself.
            positions.Add(list.GetItemInListPos(0, null).Y - 1090);
            stage.Stage.Step();
        }
        // Each step covers 0.8 of the one before: 10, then 8, then 6.4. The sum approaches 50, and
        // the list comes to rest shortly before it.
        Assert.Equal([10, 18, 24.4f], positions[..3].Select(static position => MathF.Round(position, 2)));
        Assert.Equal((positions[^2], true), (positions[^1], positions[^1] is > 48 and < 50));
    }

    [Fact]
    public void Looping_list_wraps_from_the_last_entry_to_the_first()
    {
        var list = Open(20);
        list.SetLoop(true);
        Drag(list, -100);
        Assert.StartsWith("19@50 0@150 1@250", stage.VisibleTexts(list));
        // One round is 20 * 100 = 2000 pixels, so this is ten rounds and 50 pixels. Entry 19 moves
        // from 50 to 100.
        Drag(list, -20_050);
        Assert.StartsWith("18@0 19@100", stage.VisibleTexts(list));
        // With too few entries, the list stops looping.
        list.ClearData(false);
        Fill(list, 5);
        // Five entries are only 500 high and fit into the list, so this drag must not move them.
        Drag(list, -70);
        Assert.Equal("0@50 1@150 2@250 3@350 4@450", stage.VisibleTexts(list));
    }

    [Fact]
    public void Grid_horizontal_and_centred_layouts_position_their_cells()
    {
        // Two columns and one visible row. Five entries make three rows, 300 high, of which 100
        // are visible, so the end is at a scroll of 200.
        var grid = Open(5, "\"scrollSize\": [2, 1]", "600, 100");
        grid.SetPosToButtom();
        // The last row counts even though it is not full.
        Assert.Equal(640 + 200, grid.GetItemInListPos(0, null).Y, 2);
        grid.UiPanel!.Recycle();
        var sideways = Open(5, "\"scrollSize\": [2, 1], \"isScrollX\": 1", "600, 100");
        sideways.SetPosToButtom();
        // The cells are 300 wide. At the end, the last one touches the right edge, so its centre
        // is at 360 + 300 - 150.
        Assert.Equal(360 + 150, sideways.GetItemInListPos(4, null).X, 2);
        sideways.UiPanel!.Recycle();
        var middle = Open(2, "\"scrollSize\": [1, 5], \"alignType\": 1");
        Drag(middle, 100);
        // The two cells are 200 high, which leaves (1000 - 200) / 2 = 400 above them. The drag has
        // no effect as everything fits.
        Assert.Equal("0@450 1@550", stage.VisibleTexts(middle));
    }

    [Fact]
    public void List_can_be_refilled_at_its_scroll_position()
    {
        var list = Open(100);
        list.SetPosToIndex(59);
        // Passing false keeps the scroll position for the entries that follow. Entry 59 was in the
        // last row, so 50 is back at the top after the refill.
        list.ClearData(false);
        Assert.Equal("", stage.VisibleTexts(list));
        Fill(list, 100);
        stage.Stage.Step();
        Assert.StartsWith("50@50 51@150", stage.VisibleTexts(list));
        // With fewer entries, nothing would remain in view.
        list.ClearData(false);
        Fill(list, 20);
        stage.Stage.Step(frames: 2);
        // Twenty entries can scroll by at most 1000, so the old position is pulled back to the new
        // end.
        Assert.StartsWith("10@50 11@150", stage.VisibleTexts(list));
        // Removal shifts the indexes: entry "1" becomes index 0 and is then overwritten, which is
        // why "2" follows "new".
        list.RemoveDynamicContent(0);
        list.ChangeDynamicContent(0, [ListStage.Text("new")]);
        list.ResetPosAsNew();
        Assert.StartsWith("new@50 2@150", stage.VisibleTexts(list));
    }

    [Fact]
    public void Scrolled_list_shows_every_entry_after_a_refill_with_fewer()
    {
        var list = Open(28);
        list.SetPosToButtom();
        // The first refill shrinks the content far below the old scroll position, and the second
        // grows it again. Cells that were put away for two entries have to return for five.
        foreach (var count in new[] { 2, 5 })
        {
            list.ClearData(false);
            Fill(list, count);
            stage.Stage.Step(frames: 2);
        }
        Assert.Equal("0@50 1@150 2@250 3@350 4@450", stage.VisibleTexts(list));
    }

    [Fact]
    public void List_that_is_refilled_while_hidden_shows_nothing_of_its_former_entries()
    {
        var list = Open(3);
        var turn = new DDataUpdateReq();
        // Turning the text gives the third cell a state of its own, which must not show up once
        // there is no third entry.
        turn.SetChangeAngleReq("t", [0, 0, 90]);
        list.ChangeDynamicContent(2, [turn]);
        list.Hide();
        // Both refills happen while the list is hidden and with no frame in between, so Show has
        // to work from the final single entry.
        foreach (var count in new[] { 3, 1 })
        {
            list.ClearData(true);
            Fill(list, count);
        }
        list.Show();
        stage.Stage.Step(frames: 2);
        Assert.Equal("0@50", stage.VisibleTexts(list));
    }

    [Fact]
    public void Nearing_the_end_notifies_once()
    {
        var list = Open(30);
        list.RegistDistanceToBottomCB(300, left => events.Add($"{left}"));
        Assert.Equal(2000, list.GetCurrentDistanceToBottom());
        // The distances after the drags are 310, 290, 190, 200 and 190. The first is above the
        // limit of 300, and the last two come no closer than before, so only two are reported.
        foreach (var step in new[] { 1690, 20, 100, -10, 10 }) Drag(list, step);
        Assert.Equal(["290", "190"], events);
        list.ClearData(true);
        Fill(list, 8);
        Drag(list, 10);
        // Eight entries are 200 short of filling the list, which makes the distance negative. That
        // is below the limit, but a list that can't scroll doesn't notify.
        Assert.Equal((2, -200), (events.Count, list.GetCurrentDistanceToBottom()));
    }

    [Theory]
    [InlineData(360, 990, 0, 0, "1 -")]
    [InlineData(460, 990, 0, 0, "1 b")]
    [InlineData(460, 990, 6, 0, "1 b")]
    // Neither a drag nor a long press is a tap.
    [InlineData(460, 990, 20, 0, "")]
    [InlineData(460, 990, 0, 0.6, "")]
    // A cell outside the list's bounds cannot be tapped.
    [InlineData(360, 1145, 0, 0, "")]
    public void Tap_reports_the_entry_and_button(float x, float y, float moved, double held, string expected)
    {
        var list = Open(20);
        // This moves the first cell 10 pixels past the list's top edge at 1140. The press at 1145
        // hits that part of the cell, while 990 belongs to entry 1.
        Drag(list, 10);
        stage.Panels.Press(x, y);
        stage.Stage.Step(held);
        stage.Panels.Release(x, y + moved);
        Assert.Equal(expected, string.Join(' ', events));
    }

    [Fact]
    public void Cells_that_a_scroll_view_around_the_list_clips_take_no_taps()
    {
        var list = Open(20);
        var view = stage.Panels.App.World.Create("view", list.Transform.Parent);
        // The view covers y = 440 to 840, much less than the list. 990 is on entry 1 but clipped,
        // and 690 is on entry 4 in view.
        view.Transform.MakeRect().SizeDelta = new Vector2(300, 400);
        view.Transform.Position = new Vector3(360, 640, 0);
        view.Add<Image>();
        view.Add<Mask>();
        list.Transform.SetParent(view.Transform);
        foreach (var y in new[] { 990, 690 })
        {
            stage.Panels.Press(360, y);
            stage.Panels.Release(360, y);
        }
        Assert.Equal(["4 -"], events);
    }

    /// <summary>While a list scrolls, its cell stays under the finger, so the cell's touch is not cancelled.</summary>
    [Fact]
    public void Buttons_play_their_tap_sound_only_for_a_tap()
    {
        const string Sound = "audio/audio_sys_tap.bndl";
        AudioManager.Instance.ChangeAFXVolume(1);
        var list = Open(20);
        stage.Panels.Press(460, 990);
        stage.Panels.Move(460, 1030);
        stage.Panels.Release(460, 1030);
        // No loader means that the clip was never requested. The finger moved 40 pixels on the
        // button, which is a drag.
        Assert.Null(AudioClipLab.Instance.GetResLoader(Sound));
        // The drag leaves the list gliding. It has to stop and return to the top before the same
        // coordinates hit the first cell again.
        stage.Stage.Step(frames: 60);
        list.ResetPosAsNew();
        // This tap hits the cell beside its button, which makes no sound.
        stage.Panels.Press(360, 990);
        stage.Panels.Release(360, 990);
        Assert.Null(AudioClipLab.Instance.GetResLoader(Sound));
        stage.Panels.Press(460, 990);
        stage.Panels.Release(460, 990);
        Assert.NotNull(AudioClipLab.Instance.GetResLoader(Sound));
    }

    [Fact]
    public void Values_of_zeros_keep_the_described_look()
    {
        var list = Open(1);
        var (color, scale) = (new DDataUpdateReq(), new DDataUpdateReq());
        color.SetChangeColor("t", [0, 0, 0, 0]);
        scale.SetChangeScaleReq("t", [0, 0, 0]);
        list.ChangeDynamicContent(0, [color, scale]);
        // GetContentElement counts entries from 1, while ChangeDynamicContent counts from 0, so
        // both calls mean the first entry.
        var text = list.GetContentElement(1, "t")!;
        // All-zero values are taken as "not set": applied literally, they would make the text
        // invisible.
        Assert.Equal((1, 1), (text.GetColor(true).A, text.GetScale(false).X));
        color.SetChangeColor("t", [1, 0, 0, 0.5f]);
        list.ChangeDynamicContent(0, [color]);
        Assert.Equal(0.5f, text.GetColor(true).A);
    }

    [Fact]
    public void Hidden_list_ignores_touches_and_keeps_its_state()
    {
        var list = Open(20);
        var hide = new DDataUpdateReq();
        // The hidden text of entry 1 must stay hidden through both rounds, so the expected texts
        // go from the first entry straight to "2@250".
        hide.SetChangeActiveReq("t", false);
        list.ChangeDynamicContent(1, [hide]);
        // The list can be hidden by itself or through its panel, and both ways must drop the touch
        // area and bring it back.
        foreach (var (off, on) in new (Action, Action)[] { (list.Hide, list.Show), (list.UiPanel!.Hide, list.UiPanel.Show) })
        {
            off();
            // Changed while hidden, so the new text has to be there when the list returns.
            list.ChangeDynamicContent(0, [ListStage.Text("new")]);
            stage.Stage.Step();
            Assert.Equal(UISelectionDepth.DEPTH_MAX, InputManager.Instance.GetMaxActiveUILevel());
            on();
            stage.Stage.Step(frames: 2);
            Assert.StartsWith("new@50 2@250", stage.VisibleTexts(list));
            Assert.NotEqual(UISelectionDepth.DEPTH_MAX, InputManager.Instance.GetMaxActiveUILevel());
        }
    }

    [Fact]
    public void Cells_are_released_with_their_list_and_their_panels_are_reused()
    {
        var list = Open(20);
        list.SetPosition(400, 640, adaptResolution: false, directly: true);
        Assert.StartsWith("0@50", stage.VisibleTexts(list));
        Assert.Equal(400, list.FindSubComp("cell", 0)!.GetGOPos().X, 2);
        var panel = list.GetContentElement(1, "t")!.UiPanel;
        // Zero is no valid position here, as the count starts at 1.
        Assert.Null(list.GetContentElement(0, "t"));
        list.UiPanel!.Recycle();
        // A recycled list ignores new entries instead of creating cells that nobody would release.
        list.AddDynamicContent([ListStage.Text("lost")]);
        Assert.Null(list.GetContentElement(1, "t"));
        var again = Open(3);
        Assert.Equal("0@50 1@150 2@250", stage.VisibleTexts(again));
        // The cell's panel went back to the pool with the first list and is in use again for the
        // second.
        Assert.Equal(UICompInstance.PanelStatus.Normal, panel!.Status);
    }

    [Fact]
    public void Wheel_scrolls_the_list_under_the_mouse()
    {
        var list = Open(100);
        // The wheel event carries no position, so the pointer has to be placed over the list
        // first.
        stage.Panels.Window.Push(new WindowEvent(WindowEventKind.PointerMoved, 360, 640));
        stage.Panels.Window.Push(new WindowEvent(WindowEventKind.Wheel, Y: -1));
        // The wheel scrolls over several frames, and one notch ends 115 to 120 pixels further down
        // the list.
        stage.Stage.Step(frames: 60);
        Assert.InRange(list.GetItemInListPos(0, null).Y, 1090 + 115, 1090 + 120);
    }

    [Fact]
    public void Lists_open_at_shutdown_log_nothing()
    {
        var queue = stage.OpenQueue();
        queue.EnqueueData(0, [ListStage.Text("a")]);
        var list = stage.OpenList();
        list.SetDynamicStyle("cell", ListStage.Level);
        list.AddDynamicContent([ListStage.Text("b")]);
        // Dots are shown on the list and on one of its cells so that shutdown has to release these
        // too.
        list.ShowPoint(3);
        stage.Stage.Step(frames: 5);
        list.GetContentElement(1, "b")!.ShowPoint(2);
        queue.UiPanel!.Recycle();
        // The new dot has requested its missing font again.
        stage.Stage.Step();
        // Errors logged so far, such as the missing font, are expected. Only those added by the
        // shutdown fail the test.
        var before = stage.Stage.Errors.ToArray();
        UIPool.Instance.Destory();
        UIManager.Instance.Destroy();
        stage.Stage.Step(frames: 2);
        Assert.Equal(before, stage.Stage.Errors);
        // Inactive objects are included, since pooled cells are hidden and would otherwise go
        // unnoticed.
        Assert.Empty(UIRoot.Instance.Object.GetAll<Text>(includeInactive: true));
    }
}
