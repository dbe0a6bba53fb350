/*
 * Drives immediate-mode controls with simulated pointer events and checks what they return and
 * where they are laid out. Each test assigns stage.Draw, a callback that issues the controls anew
 * in every GUI pass, and steps the stage once before it sends input. Button records a press in
 * taps, and Taps reads and empties that list, so each check sees only the presses since the
 * previous one.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class GuiControlTests : IDisposable
{
    const WindowEventKind Down = WindowEventKind.PointerPressed;
    const WindowEventKind Move = WindowEventKind.PointerMoved;
    const WindowEventKind Up = WindowEventKind.PointerReleased;

    static readonly Rect Area = new(100, 100, 80, 40);

    readonly GuiStage stage = new();
    readonly List<string> taps = [];

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The callback runs in several passes, and gui.Button returns true in just one of them per
    /// click; a second true would show up as a repeated name.
    /// </summary>
    void Button(Gui gui, string text, Rect area)
    {
        if (gui.Button(area, text)) taps.Add(text);
    }

    string Taps()
    {
        var all = string.Join(" ", taps);
        taps.Clear();
        return all;
    }

    [Fact]
    public void Button_fires_once_when_pressed_and_released_inside_it()
    {
        // The buttons cover X from 100 to 180 and from 200 to 280, which leaves a gap between
        // them.
        stage.Draw = gui =>
        {
            Button(gui, "a", Area);
            Button(gui, "b", Area with { X = 200 });
        };
        stage.Step();
        stage.SendPointer((Down, 110, 110));
        Assert.Equal("", Taps());
        stage.SendPointer((Move, 120, 120), (Up, 120, 120));
        Assert.Equal("a", Taps());
        // Another draw pass and another frame must not report the finished click again; the next
        // check would find it.
        stage.Gui.RunPass(GuiPass.Draw);
        stage.Step();
        // Neither a press on "a" released over "b" nor one that began on empty ground counts as a
        // click on "b".
        stage.SendPointer((Down, 110, 110), (Move, 210, 110), (Up, 210, 110));
        stage.SendPointer((Down, 10, 110), (Move, 210, 110), (Up, 210, 110));
        Assert.Equal("", Taps());
        stage.SendPointer((Down, 210, 110));
        // Losing the focus drops the press, so the later release on the same button does nothing.
        stage.Window.Push(new WindowEvent(WindowEventKind.Unfocused));
        stage.Step();
        stage.SendPointer((Up, 210, 110));
        Assert.Equal("", Taps());
    }

    /// <summary>
    /// A smaller depth lies on top, and at equal depth the later control does. At (110, 110) three
    /// buttons overlap and "above" wins; at (250, 110) only the wide "deep" one is left.
    /// </summary>
    [Fact]
    public void Only_the_topmost_control_under_the_finger_is_pressed()
    {
        stage.Draw = gui =>
        {
            gui.Depth = 1;
            Button(gui, "deep", Area with { Width = 200 });
            gui.Depth = 0;
            Button(gui, "below", Area);
            Button(gui, "above", Area);
            using (gui.Rotated(90, new Vector2(300, 300))) Button(gui, "turned", new Rect(300, 300, 100, 10));
        };
        stage.Step();
        stage.Tap(110, 110);
        stage.Tap(250, 110);
        // Turned clockwise about its corner, the button covers X 290 to 300 and Y 300 to 400. This
        // tap hits it, while the next one lies in the unturned rectangle and hits nothing.
        stage.Tap(295, 390);
        stage.Tap(390, 305);
        Assert.Equal("above deep turned", Taps());
        // HitTest counts Y from the bottom of the 1280 high screen, whereas pointer events count
        // from the top.
        Assert.True(stage.Gui.HitTest(new Vector2(110, 1280 - 110)));
        Assert.False(stage.Gui.HitTest(new Vector2(110, 110)));
    }

    [Fact]
    public void Press_stays_on_its_control_when_others_are_added_or_removed_between_passes()
    {
        var pass = 0;
        stage.Draw = gui =>
        {
            // The toggle comes and goes with each pass, the label joins from the fifth pass on,
            // and the caption changes each time. A press can therefore be matched to its button
            // neither by call order alone nor by caption.
            if (pass++ % 2 == 0) gui.Toggle(new Rect(0, 0, 50, 50), true, "only in the layout pass");
            if (pass > 4) gui.Label(new Rect(0, 0, 50, 50), "late");
            Button(gui, $"caption {pass}", Area);
        };
        stage.Step();
        stage.Tap(110, 110);
        Assert.StartsWith("caption", Taps());
    }

    [Fact]
    public void Toggle_and_slider_return_their_new_value()
    {
        var (on, value) = (false, -1000f);
        stage.Draw = gui =>
        {
            on = gui.Toggle(new Rect(0, 0, 100, 30), on, "调试");
            value = gui.Slider(new Rect(0, 100, 414, 30), value, -1000, 1000);
        };
        stage.Step();
        stage.Tap(50, 15);
        Assert.True(on);
        // The value runs over 400 of the 414 pixels, from X = 7 to 407. So 207 is the middle, 0,
        // and 307 gives (300 / 400) * 2000 - 1000 = 500.
        stage.SendPointer((Down, 207, 115));
        Assert.Equal(0, value);
        // Y = 500 is far below the slider, which keeps following the pointer while it is held.
        stage.SendPointer((Move, 307, 500));
        Assert.Equal(500, value);
        stage.SendPointer((Up, 900, 115), (Move, 50, 115));
        // The release at 900 may count, limited to 1000, or be ignored, leaving 500. The move to
        // 50 comes after it and must have no effect.
        Assert.True(on && value is 500 or 1000);
    }

    [Fact]
    public void Rows_and_columns_lay_out_controls_by_width_and_spacing()
    {
        // The fill gives each label a background in a colour of its own, by which the loop below
        // tells it from the glyphs.
        var style = new GuiStyle { Size = 20, Fill = Color.Black };
        var tall = style with { Size = 40 };
        var areas = new List<Rect>();
        stage.Draw = gui =>
        {
            gui.Label("中文", style: style);
            using (gui.Row())
            {
                gui.Label("ab", 120, style);
                gui.Gap(124);
                gui.Label("c", style: tall);
                using (gui.Column(width: 100))
                {
                    gui.Label("d", style: style);
                    gui.Label("e", style: style);
                }
                gui.Label("f", style: style);
            }
            using (gui.Area(new Vector2(300, 500))) gui.Label("g", style: style);
            gui.Label("h", style: style);
        };
        stage.Step(2);
        foreach (var quad in stage.Quads)
        {
            if (quad.Color == (Color32)Color.Black) areas.Add(quad.Area);
        }
        // Controls are 4 apart and centred vertically in a row. The row starts at 22 + 4 = 26 and
        // is 48 high, so a label of 22 sits at 26 + 13 = 39. The gap of 124 puts "c" at 120 + 124
        // + 4 = 248. The separate area leaves the flow untouched, and "h" follows at 26 + 48 + 4 =
        // 78.
        Assert.Equal(
            [
                new Rect(0, 0, 40, 22),
                // The row is as high as its column: 22 + 4 + 22.
                new Rect(0, 39, 120, 22), new Rect(248, 28, 20, 44), new Rect(272, 26, 10, 22), new Rect(272, 52, 10, 22),
                new Rect(376, 39, 10, 22), new Rect(300, 500, 10, 22), new Rect(0, 78, 10, 22),
            ],
            areas);
    }

    [Fact]
    public void Idle_frame_does_not_allocate()
    {
        var style = new GuiStyle { Size = 26 };
        var texture = new Texture2D(4, 4);
        stage.Draw = gui =>
        {
            gui.DrawTexture(Area, texture);
            using (gui.Row())
            {
                gui.Label("一些文字", style: style);
                gui.Button("请求");
                gui.TextField("1001", 120);
                gui.Slider(3, 0, 10, 400, 30);
            }
            gui.TextField(Area, "secret", password: true);
        };
        var viewer = new LogViewer();
        stage.Add("viewer", viewer);
        viewer.Show();
        for (var i = 0; i < 100; i++) stage.App.Log.Info($"Line {i}");
        stage.Step(10);
        stage.Tap(300, 75);
        // Proves that the tap opened text input, so the measured frames include a field being
        // edited.
        Assert.NotNull(stage.Window.TextArea);
        // Lets caches and buffers fill after the tap, so that only the steady state is measured.
        stage.Step(100);
        var before = GC.GetAllocatedBytesForCurrentThread();
        stage.Step(100);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
