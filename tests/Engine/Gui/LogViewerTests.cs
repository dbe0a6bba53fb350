/*
 * Checks the filtering list behind the log window, then the window itself on a headless stage. The
 * constructor gives each test a fresh stage with a hidden viewer. Drawn lines are counted by the
 * colour of their quads, so most logged texts are single letters: one glyph and one quad per line.
 */
namespace Vorn.Engine.Tests;

public sealed class LogViewerTests : IDisposable
{
    readonly GuiStage stage = new();
    readonly LogViewer viewer = new();

    public LogViewerTests() => stage.Add("viewer", viewer);

    public void Dispose() => stage.Dispose();

    int CountOf(LogKind kind) => stage.Quads.Count(quad => quad.Color == (Color32)LogViewer.ColorOf(kind));

    [Fact]
    public void Search_and_kind_filters_apply_to_the_newest_lines()
    {
        var list = new LogList(limit: 100);
        for (var i = 0; i < 250; i++)
        {
            var kind = i % 10 == 0 ? LogKind.Warning : LogKind.Info;
            list.Add(new LogEntry(kind, $"Line {i}\nmore", ""));
        }
        // The list may overshoot its limit a little, so 250 lines leave between 100 and 110.
        Assert.InRange(list.Count, 100, 110);
        Assert.Equal("Line 249", list.TextAt(list.Count - 1));
        Assert.Equal(list.Count, list.CountOf(LogKind.Info) + list.CountOf(LogKind.Warning));

        // Case is ignored. Of the lines left, 240 to 249 match, and only 240 is a warning because
        // 240 % 10 is 0.
        list.Search = "LINE 24";
        Assert.Equal(10, list.Count);
        list.Show(LogKind.Info, false);
        Assert.Equal("Line 240", list.TextAt(0));
        var number = list.NumberAt(0);
        for (var i = 0; i < 60; i++) list.Add(new LogEntry(LogKind.Warning, $"line 24{i}", ""));
        Assert.Equal((61, number), (list.Count, list.NumberAt(0)));
        // Rows dropped before the filters changed no longer count, and the lines dropped since
        // then were hidden ones.
        Assert.Equal(0, list.TakeDiscardedRows());
        for (var i = 0; i < 60; i++) list.Add(new LogEntry(LogKind.Info, "", ""));
        // Hidden lines use up room too: 100 to 110 kept lines minus these 60 leave 40 to 50 rows,
        // and the discarded rows make up the rest of the 61.
        Assert.InRange(list.Count, 40, 50);
        Assert.Equal(61, list.Count + list.TakeDiscardedRows());
        list.Clear();
        list.Show(LogKind.Info, true);
        Assert.Equal(0, list.Count + list.CountOf(LogKind.Warning));
    }

    [Fact]
    public void Viewer_is_found_in_the_scene_and_captures_input_only_while_visible()
    {
        stage.Step();
        Assert.Same(viewer, stage.App.World.FindComponent<LogViewer>());
        Assert.False(viewer.Shown || stage.Gui.HitTest(new(300, 300)));
        viewer.Show();
        stage.Step();
        Assert.True(viewer.Shown && stage.Gui.HitTest(new(300, 300)));
        stage.Tap(680, 30);
        Assert.False(viewer.Shown);
    }

    [Fact]
    public void Viewer_added_later_shows_earlier_lines()
    {
        for (var i = 0; i < 5; i++) stage.App.Log.Write(new LogEntry(LogKind.Error, "e", ""));
        stage.Step();
        var late = new LogViewer();
        stage.Add("late", late);
        late.Show();
        stage.Step();
        // The viewer from the constructor is still hidden, so these quads come from the late one
        // alone.
        Assert.Equal(5, CountOf(LogKind.Error));
    }

    [Fact]
    public void Viewer_follows_the_log_until_dragged_and_shows_the_stack_of_a_tapped_line()
    {
        for (var i = 0; i < 5_000; i++) stage.App.Log.Write(new LogEntry(LogKind.Warning, "w", ""));
        for (var i = 0; i < 5_000; i++) stage.App.Log.Write(new LogEntry(LogKind.Error, "e", new string('s', 300)));
        stage.Step();
        viewer.Show();
        stage.Step();
        var rows = CountOf(LogKind.Error);
        Assert.InRange(rows, 30, 50);
        Assert.Equal(0, CountOf(LogKind.Warning));

        // The drag covers 6,000 * 28 = 168,000 pixels, enough to pass the 5,000 errors, and stops
        // the viewer from following new lines.
        stage.SendPointer(
            (WindowEventKind.PointerPressed, 300, 600), (WindowEventKind.PointerMoved, 300, 600 + (6_000 * 28)),
            (WindowEventKind.PointerReleased, 300, 600 + (6_000 * 28)));
        Assert.Equal(0, CountOf(LogKind.Error));
        Assert.InRange(CountOf(LogKind.Warning), rows, rows + 1);
        stage.App.Log.Write(new LogEntry(LogKind.Error, "e", ""));
        stage.Step(2);
        Assert.Equal(0, CountOf(LogKind.Error));

        // Scroll back to the end; the viewer then follows new lines again.
        stage.Window.Push(new WindowEvent(WindowEventKind.PointerMoved, 300, 600));
        stage.Window.Push(new WindowEvent(WindowEventKind.Wheel, Y: -10_000));
        stage.Step();
        stage.App.Log.Write(new LogEntry(LogKind.Error, "e", new string('s', 300)));
        stage.Step(2);
        Assert.Equal(rows, CountOf(LogKind.Error));
        var before = stage.Quads.Count;
        // The tap lands near the bottom edge, on the newest line, whose stack of 300 letters adds
        // about 300 glyph quads.
        stage.Tap(300, 1260);
        stage.Step();
        Assert.InRange(stage.Quads.Count, before + 250, before + 350);
    }
}
