/*
 * Checks where panel elements end up on screen, how they react to touches, tweens and effects, and
 * what hiding, showing and recycling do to them. Each test installs JSON descriptions under the
 * name "bag", opens or requests that panel, acts on it and then reads transforms, statuses or
 * recorded taps. A description has to be installed before its panel is requested, and loading and
 * tweens progress only while the stage steps frames. Apart from the test with a larger screen, the
 * expected numbers rest on a screen whose centre is (360, 640).
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class ElementTests : IDisposable
{
    /// <summary>
    /// Both anchors sit in the bottom-left corner of the screen or parent, so a position of [10,
    /// 20, 0] lands 10 to the right of that corner and 20 above it.
    /// </summary>
    const string AtCorner = """ "anchorMin": [0, 0], "anchorMax": [0, 0] """;

    /// <summary>
    /// The tween starts 200 right of the centre, at x = 560, and lasts 0.2 seconds. Size and scale
    /// equal those at rest, so x alone tells the start from the end.
    /// </summary>
    const string EntersFromTheRight = """
        "enterRtCompData": { "isInited": true, "tweenTime": 0.2, "position": [200, 0, 0], "deltaSize": [100, 50],
          "anchorMin": [0.5, 0.5], "anchorMax": [0.5, 0.5], "scale": [1, 1, 1] }
        """;

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so cases do not share a stage.
    /// </summary>
    readonly PanelStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Anchors and the last argument are pasted in as raw JSON, so the latter must bring its own
    /// leading comma. The pivot is the centre, hence the position gives the middle of a 200 by 100
    /// box. A parentId of "0" refers to the element installed first.
    /// </summary>
    static string Placed(string position, string anchors, string more = "") => $$"""
        "elemType": "image_1", "rtCompData": { "isInited": true, "position": {{position}}, "deltaSize": [200, 100], {{anchors}},
          "pivot": [0.5, 0.5], "scale": [1, 1, 1] } {{more}}
        """;

    /// <summary>Positions are relative to anchors on the screen, or on the parent element if nested.</summary>
    [Theory]
    [InlineData("[100, -40, 0]", "\"anchorMin\": [0.5, 0.5], \"anchorMax\": [0.5, 0.5]", 690, 900)]
    [InlineData("[0, 0, 0]", "\"anchorMin\": [0, 0.2], \"anchorMax\": [1, 0.2]", 540, 384)]
    [InlineData("[0, -10, 0]", "\"anchorMin\": [0, 1], \"anchorMax\": [0, 1]", 0, 1785)]
    [InlineData("[0, 0, 0]", "\"anchorMin\": [0, 0.5], \"anchorMax\": [0, 1]", 0, 1440)]
    public void Element_is_positioned_as_described_on_any_screen(string position, string anchors, float x, float y)
    {
        // The default stage is closed before the larger one is built. Dispose runs on it again
        // after the test, so it has to tolerate a second call.
        stage.Dispose();
        using var large = new PanelStage(1080, 1920);
        // Described offsets and sizes are enlarged by 1.5 on this screen: in the first row x = 540
        // + 100 * 1.5 = 690 and y = 960 - 40 * 1.5 = 900.
        UIRoot.UpdateScaleFactor(0);
        // A notch takes 6% of the screen and affects only elements anchored at the very top.
        Config.hasBanner = true;
        Config.offsetPercent = 0.0625f;
        var child = Placed("[10, 20, 0]", AtCorner, ", \"parentId\": \"0\", \"customId\": \"child\"");
        large.Install("bag", Placed(position, anchors, ", \"customId\": \"a\""), child);
        var panel = large.Open("bag");
        var element = panel.GetElement("a")!;
        // Differing anchors count from their midpoint: 0.5 and 1 give 0.75 * 1920 = 1440, without
        // the notch. With both anchors at the top, the notch takes 0.0625 * 1920 = 120, so y =
        // 1920 - 10 * 1.5 - 120 = 1785.
        Assert.Equal(new Vector3(x, y, 0), element.Transform.Position);
        if (anchors.Contains("[0.5, 0.5]"))
        {
            // The size grows from 200 by 100 to 300 by 150. The child counts from its parent's
            // bottom-left corner, (x - 150, y - 75), and adds its own offset of 10 and 20,
            // enlarged to 15 and 30.
            Assert.Equal(new Vector2(300, 150), element.GetSize());
            Assert.Equal(new Rect(x - 150, y - 75, 300, 150), element.GetRect(true));
            Assert.Equal(new Vector3(x - 150 + 15, y - 75 + 30, 0), panel.GetElement("child")!.Transform.Position);
        }
    }

    [Fact]
    public void Hidden_element_moves_off_screen_and_returns_to_its_rest_position()
    {
        stage.Install(
            "bag", Placed("[0, 0, 0]", AtCorner, ", \"customId\": \"a\""),
            Placed("[10, 20, 0]", AtCorner, ", \"parentId\": \"0\", \"customId\": \"child\""));
        var panel = stage.Open("bag");
        var (element, child) = (panel.GetElement("a")!, panel.GetElement("child")!);
        element.SetPosition(10, 20, adaptResolution: false, directly: true);
        element.Hide();
        child.Hide();
        // Hiding adds 5000 to both axes of the element. The child's rect reads 10000 more than its
        // described (10, 20).
        Assert.Equal(new Vector3(5010, 5020, 0), element.Transform.Position);
        Assert.Equal(new Vector2(10010, 10020), child.Transform.Rect!.Position);
        // While the element is hidden, an absolute position is dropped but a delta is added to the
        // rest position, and null leaves its axis alone. After Show this gives x = 10 + 5 = 15 and
        // y = 20, with no trace of the 90.
        element.SetPosition(90, 90, adaptResolution: false, directly: true);
        element.SetDeltaPosition(5, null);
        Assert.Equal(Vector3.Zero, element.GetPosition(false));
        element.Show();
        child.Show();
        stage.Stage.Step();
        Assert.Equal(new Vector3(15, 20, 0), element.Transform.Position);
        // Moving a panel moves each of its elements exactly once.
        var before = child.Transform.Position;
        // The child already follows its parent. If the panel moved it as well, it would shift by
        // (200, 400).
        panel.SetGOPos(new Vector2(100, 200));
        Assert.Equal(new Vector3(115, 220, 0), element.Transform.Position);
        Assert.Equal(before + new Vector3(100, 200, 0), child.Transform.Position);
    }

    [Fact]
    public void Button_receives_taps_only_where_and_while_it_is_visible()
    {
        stage.Install("bag", PanelStage.Element("button_1", "a", "\"feedBackType\": 2"));
        var panel = stage.Open("bag");
        var taps = new List<Vector2>();
        panel.RegistButtonTrigger("a", 130, null, OnRelease: (_, at) => taps.Add(at));
        // An unknown element id must be reported as a single error instead of throwing.
        panel.RegistButtonTrigger("nobody", 130, null);
        Assert.Single(stage.Stage.Errors);
        var button = panel.GetElement("a")!;
        Tap(360, 640);
        button.Hide();
        Tap(360, 640);
        // Registering again on the hidden button must neither make it tappable nor add a second
        // callback: later taps are still recorded once each.
        panel.RegistButtonTrigger("a", 130, null, OnRelease: (_, at) => taps.Add(at));
        Tap(360, 640);
        button.Show();
        button.SetPosition(100, 100, adaptResolution: false, directly: false);
        stage.Stage.Step(frames: 2);
        Tap(360, 640);
        Tap(100, 100);
        panel.Hide();
        Tap(100, 100);
        panel.Show();
        Tap(100, 100);
        panel.Recycle();
        Tap(100, 100);
        // The taps that count are the first one, the one after the move to (100, 100) and the one
        // after the panel is shown again. Those at the old place, or while the button or panel is
        // hidden or recycled, leave no entry.
        Assert.Equal([new(360, 640), new(100, 100), new(100, 100)], taps);

        void Tap(float x, float y)
        {
            stage.Press(x, y);
            stage.Release(x, y);
        }
    }

    /// <summary>
    /// The test changes only the parent. The button sits at the centre of "page", so moving the
    /// page to (200, 300) takes the button there, and a tap at the old place has to miss.
    /// </summary>
    [Fact]
    public void Button_moves_and_hides_with_its_parent_for_taps_too()
    {
        stage.Install("bag", PanelStage.Element("image_1", "page"), PanelStage.Element("button_1", "ok", "\"parentId\": \"0\""));
        var panel = stage.Open("bag");
        var presses = new List<Vector2>();
        panel.RegistButtonTrigger("ok", 130, (_, at) => presses.Add(at));
        panel.SetIDActive("page", false);
        Tap(360, 640);
        panel.SetIDActive("page", true);
        panel.SetPosByID("page", new Vector2(200, 300), false);
        Tap(360, 640);
        Tap(200, 300);
        Assert.Equal([new Vector2(200, 300)], presses);

        void Tap(float x, float y)
        {
            stage.Stage.Step(frames: 2);
            stage.Press(x, y);
            stage.Release(x, y);
        }
    }

    /// <summary>Regression: a panel recycled while visible ignored touches when it was shown again later.</summary>
    [Fact]
    public void Panel_recycled_while_visible_receives_touches_again()
    {
        stage.Install("bag", PanelStage.Element("button_1", "a"));
        stage.Open("bag").Recycle();
        var panel = stage.Open("bag", show: false);
        var pressed = 0;
        // The callback is registered before Show, so the press is counted only if showing the
        // panel makes it touchable again.
        panel.RegistButtonTrigger("a", 130, (_, _) => pressed++);
        panel.Show();
        stage.Press(360, 640);
        Assert.Equal(1, pressed);
    }

    /// <summary>
    /// Feedback type 2 scales down to 0.85 in steps of 0.03, and type 1 darkens to 0.7 in steps of
    /// 0.06. The first frame after a press still reads 1, and recovery starts from the lowest
    /// value.
    /// </summary>
    [Fact]
    public void Pressed_element_shrinks_gradually_and_recovers()
    {
        stage.Install(
            "bag", PanelStage.Element("button_1", "a", "\"feedBackType\": 2"),
            PanelStage.Element("image_1", "b", $"\"feedBackType\": 1, {PanelStage.Image}"));
        var panel = stage.Open("bag");
        var (shrinking, darkening) = (panel.GetElement("a")!, panel.GetElement("b")!);
        // A release without a press must change nothing, which is why the first reading below is
        // still 1.
        shrinking.OnReleaseUp();
        Assert.Equal([1, 0.97f, 0.94f, 0.91f, 0.88f, 0.88f], Steps(shrinking.OnPressDown, () => shrinking.GetScale(false).X));
        Assert.Equal([0.85f, 0.88f, 0.91f, 0.94f, 0.97f, 1], Steps(shrinking.OnCancel, () => shrinking.GetScale(false).X));
        Assert.Equal([1, 0.94f, 0.88f, 0.82f, 0.76f, 0.76f], Steps(darkening.OnPressDown, () => darkening.GetColor(false).G));
        Assert.Equal([0.7f, 0.76f, 0.82f, 0.88f, 0.94f, 1], Steps(darkening.OnReleaseUp, () => darkening.GetColor(false).G));

        float[] Steps(Action touch, Func<float> read)
        {
            touch();
            // Spreading into an array runs the lazy query at once, one frame per reading. Rounding
            // removes float noise so the values can be compared exactly.
            return [.. Enumerable.Range(0, 6).Select(_ =>
            {
                stage.Stage.Step();
                return MathF.Round(read(), 3);
            })];
        }
    }

    [Fact]
    public void Enter_tween_starts_as_described_and_ends_immediately_on_hide()
    {
        const string From = """
            "enterRtCompData": { "isInited": true, "tweenTime": 1, "position": [0, -100, 0], "deltaSize": [50, 50],
              "anchorMin": [0.5, 0.5], "anchorMax": [0.5, 0.5], "scale": [2, 2, 2] }
            """;
        stage.Install("bag", PanelStage.Element("image_1", "a", From));
        var panel = UICompInstanceManager.Instance.RequestRes("bag", null, needSelfCanvas: true);
        panel.Show();
        stage.Stage.StepUntil(() => panel.Status == UICompInstance.PanelStatus.TweenPlaying);
        var element = panel.GetElement("a")!;
        // The described start lies 100 below the centre: 640 - 100 = 540, with a width of 50
        // instead of 100.
        Assert.Equal((new Vector3(360, 540, 0), 50), (element.Transform.Position, element.Transform.Rect!.SizeDelta.X));
        stage.Stage.Step(0.5);
        stage.Stage.Step();
        // After 0.5 seconds and one short frame, slightly over half of the one-second tween is
        // done: y is just past 540 + 50 = 590, and the scale just below 1.5.
        Assert.InRange(element.Transform.Position.Y, 590, 593);
        Assert.InRange(element.Transform.LocalScale.X, 1.45f, 1.5f);
        panel.Hide();
        // Hiding must finish the tween, not freeze it: size and scale jump to their values at
        // rest.
        Assert.Equal((UICompInstance.PanelStatus.Normal, ElementStatus.Normal), (panel.Status, element.Status));
        Assert.Equal((new Vector2(100, 50), Vector3.One), (element.Transform.Rect.SizeDelta, element.Transform.LocalScale));
    }

    [Fact]
    public void Button_receives_taps_where_the_enter_tween_of_its_parent_ends()
    {
        stage.Install(
            "bag", PanelStage.Element("image_1", "board", EntersFromTheRight),
            PanelStage.Element("button_1", "ok", "\"parentId\": \"0\""));
        var presses = new List<Vector2>();
        var panel = UICompInstanceManager.Instance.RequestRes(
            "bag", (_, loaded, _) => loaded.RegistButtonTrigger("ok", 130, (_, at) => presses.Add(at)), needSelfCanvas: true);
        panel.Show();
        stage.Stage.StepUntil(() => panel.Status == UICompInstance.PanelStatus.Normal);
        // The board starts at x = 560 and rests at 360. The callback was registered on load,
        // before the tween ended, so a touch area left at the start would wrongly accept this
        // press.
        stage.Press(560, 640);
        stage.Release(560, 640);
        stage.Press(360, 640);
        Assert.Equal([new Vector2(360, 640)], presses);
    }

    [Fact]
    public void Element_hidden_during_its_enter_tween_leaves_the_screen()
    {
        stage.Install("bag", PanelStage.Element("image_1", "a", EntersFromTheRight));
        var panel = UICompInstanceManager.Instance.RequestRes("bag", null, needSelfCanvas: true);
        panel.Show();
        stage.Stage.StepUntil(() => panel.Status == UICompInstance.PanelStatus.TweenPlaying);
        var element = panel.GetElement("a")!;
        element.Hide();
        // The offset of 5000 is added to the rest position (360, 640), not to the point the tween
        // had reached. Show can therefore return the element to its final place.
        Assert.Equal(new Vector3(5360, 5640, 0), element.Transform.Position);
        element.Show();
        stage.Stage.Step();
        Assert.Equal(new Vector3(360, 640, 0), element.Transform.Position);
    }

    [Fact]
    public void Panel_slides_with_its_elements_and_they_keep_the_final_position()
    {
        stage.Install("bag", PanelStage.Element("image_1", "a"));
        var panel = stage.Open("bag");
        var ended = new List<bool>();
        panel.LerpPosition(Vector2.Zero, new Vector2(0, 100), 0.1f, ended.Add);
        // Four frames of 0.1 seconds outlast the slide of 0.1 seconds, so the element must stay at
        // 640 + 100 = 740 and the callback must run just once.
        stage.Stage.Step(0.1, frames: 4);
        Assert.Equal([true], ended);
        Assert.Equal(new Vector3(360, 740, 0), panel.GetElement("a")!.Transform.Position);
        panel.LerpScale(1, 1.5f, 0.1f, ended.Add);
        stage.Stage.Step(0.1, frames: 4);
        Assert.Equal((1.5f, 2), (panel.GetScaleByID("a").X, ended.Count));
    }

    [Fact]
    public void Exit_tween_notifies_and_then_hides_the_element()
    {
        const string To = """ "exitRtCompData": { "isInited": true, "tweenTime": 0.1, "scale": [1, 1, 1] } """;
        stage.Install("bag", PanelStage.Element("image_1", "a", To));
        var element = stage.Open("bag").GetElement("a")!;
        ElementStatus? statusInCallback = null;
        Assert.True(element.PlayExitTween(() => statusInCallback = element.Status));
        // A second call is refused while the exit tween is running.
        Assert.False(element.PlayExitTween(null));
        stage.Stage.Step(0.1, frames: 2);
        // The callback runs while the status is still TweenExit, and the element becomes Recycled
        // one frame later.
        Assert.Equal((ElementStatus.TweenExit, ElementStatus.TweenExit), (statusInCallback, element.Status));
        stage.Stage.Step();
        Assert.Equal(ElementStatus.Recycled, element.Status);
    }

    [Fact]
    public void Element_shows_the_effects_set_last()
    {
        stage.Install("bag", PanelStage.Element("image_1", "a"));
        var panel = stage.Open("bag");
        uint[] ids = [3, 5, 7, 9];
        stage.Content.LoadEffectTables([.. ids.Select(static id => new UIFxECont { id = id, fx_cn_a = $"{id}" })]);
        panel.SetEffect("a", [5, 7]);
        panel.SetEffect("a", [3, 5, 3]);
        var element = panel.GetElement("a")!;
        element.CreateEffect(9);
        element.CreateEffect(9);
        // The second SetEffect replaces the first: 7 disappears, while 5 keeps the number 1 it got
        // at first, so it is not created anew. Repeated ids, 3 in the list and 9 in separate
        // calls, show one effect each.
        Assert.Equal(["Effect1_5", "Effect3_3", "Effect4_9"], Shown());
        element.CreateEffect(0);
        panel.Recycle();
        Assert.Empty(Shown());

        IEnumerable<string> Shown()
        {
            // Effects need some frames to load or vanish before the renderers are read. Names are
            // sorted because the order of the scene's roots does not matter here.
            stage.Stage.Step(frames: 30);
            var renderers = stage.App.World.Roots.SelectMany(static root => root.Object.GetAll<Renderer>());
            return renderers.Where(static one => one.Enabled).Select(static one => one.Transform.Parent!.Object.Name).Order();
        }
    }
}
