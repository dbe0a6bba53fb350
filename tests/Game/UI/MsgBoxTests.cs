/*
 * Tests the message box of MsgBoxManager and the dimming that BlackImgManager puts behind panels.
 * The constructor installs a msg_tip panel whose buttons have known places, so that tests can
 * answer it with taps at screen coordinates. Show passes results.Add as the callback, which makes
 * results the record of the answers in order. A box loads over several frames, so tests step the
 * stage before they tap.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class MsgBoxTests : IDisposable
{
    readonly PanelStage stage = new();
    readonly List<int> results = [];

    public MsgBoxTests()
    {
        // Element has no position member, so one is inserted before deltaSize. Positions count
        // from the screen centre: -150 puts ok_btn at x = 360 - 150 = 210.
        string Button(string id, int x) =>
            PanelStage.Element("button_1", id).Replace("\"deltaSize\"", $"\"position\": [{x}, 0, 0], \"deltaSize\"");
        string Label(string id) => PanelStage.Element("text_1", id, PanelStage.Text);
        // The background is enlarged to 500 x 300 and covers x from 110 to 610, so a tap at x = 20
        // falls beside it. The close button at 2000 is off the screen, out of reach of the taps.
        stage.Install(
            "msg_tip", PanelStage.Element("image_1", "bg_img").Replace("[100, 50]", "[500, 300]"), Button("ok_btn", -150),
            Button("cancel_btn", 150), Button("mid_ok_btn", 0), Label("ok_txt"),
            Label("cancel_txt"), Label("title_txt"), Label("content_txt"),
            Button("close_btn", 2000));
    }

    static UICompInstance? Panel => UICompInstanceManager.Instance.GetUsingUIPanel("msg_tip");

    /// <summary>
    /// Filters by Enabled, so a dimming image that exists but is switched off does not count.
    /// </summary>
    static IEnumerable<Image> Dimming =>
        UIRoot.Instance.Object.GetAll<Image>().Where(static image => image.Object.Name == "blackImage" && image.Enabled);

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Result 1 is the confirming button, whether on the left of two or alone in the middle, 2 is
    /// the cancel button, and 0 is a tap beside a box with one button.
    /// </summary>
    [Theory]
    [InlineData(2, 210, 1)]
    [InlineData(2, 510, 2)]
    [InlineData(1, 360, 1)]
    [InlineData(1, 20, 0)]
    public void Tap_closes_the_box_and_reports_the_button(int buttons, int x, int result)
    {
        Show(buttons, "first");
        // The second request replaces the first: there is one panel, one dimming image and, after
        // the tap, one answer.
        Show(buttons, "second");
        stage.Stage.StepUntil(() => Panel?.Status == UICompInstance.PanelStatus.Normal);
        Assert.Equal("second", Panel!.GetElement("content_txt")!.Object.Get<Text>()!.Content);
        Assert.Single(Dimming);
        // A box ignores taps just after it opens, as the next test shows with 3 frames, so this
        // waits until it accepts them.
        stage.Stage.Step(frames: 30);
        stage.Press(x, 640);
        stage.Release(x, 640);
        Assert.Equal([result], results);
        Assert.Null(Panel);
        Assert.Empty(Dimming);
    }

    [Fact]
    public void Tap_that_was_on_its_way_when_the_box_opened_does_not_close_it()
    {
        Show(2, "");
        stage.Stage.StepUntil(() => Panel?.Status == UICompInstance.PanelStatus.Normal);
        stage.Stage.Step(frames: 3);
        stage.Press(20, 640);
        stage.Release(20, 640);
        Assert.Empty(results);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void Box_can_be_answered_above_the_loading_screen_and_after_it(bool isOpenBefore, bool isAnsweredAfter)
    {
        var loading = MainUpdate.Instance.AddComponent<LoadingView>();
        if (isOpenBefore) ShowAndLoad();
        loading.ShowLoading(LoadingView.ViewType.Normal);
        if (!isOpenBefore) ShowAndLoad();
        if (isAnsweredAfter) loading.HideLoading();
        stage.Stage.Step(frames: 3);
        // While the loading screen is up, the button answers at 536, which is 104 below the
        // panel's own button at the centre.
        var y = isAnsweredAfter ? 640 : 536;
        stage.Press(360, y);
        stage.Release(360, y);
        Assert.Equal([1], results);
        Assert.Null(Panel);

        void ShowAndLoad()
        {
            Show(1, "");
            stage.Stage.Step(frames: 20);
        }
    }

    [Fact]
    public void Box_closed_while_loading_never_appears()
    {
        Show(1, "");
        // The panel is still loading here. When its load ends it must neither show nor dim the
        // screen, and no show or hide notification may appear.
        MsgBoxManager.Instance.Destroy();
        stage.Stage.Step(frames: 20);
        Assert.Empty(Dimming);
        Assert.Equal("", stage.Notices);
    }

    [Fact]
    public void Dimming_is_behind_the_latest_panel_and_then_behind_the_highest_remaining()
    {
        // Three calls of ShowBlackImg are matched by three of HideBlackImg, one of them during the
        // tutorial's lock, so the dimming goes only with the last. The 90 is none of the depths
        // passed in.
        var layer = BlackImgManager.Instance;
        layer.ShowBlackImg(100, "");
        layer.ShowBlackImg(50, "");
        Assert.Equal(50, Depth());
        layer.ShowGuideImg();
        layer.ShowBlackImg(120, "");
        layer.HideBlackImg();
        Assert.Equal(90, Depth());
        layer.HideGuideImg();
        Assert.Equal(90, Depth());
        layer.HideBlackImg();
        Assert.Equal(50, Depth());
        layer.HideBlackImg();
        Assert.Empty(Dimming);

        // Single also fails the test if two dimming images are enabled at once.
        static int Depth() => Dimming.Single().Transform.Parent!.Object.Get<Canvas>()!.SortingOrder;
    }

    [Fact]
    public void Dimming_covers_the_whole_screen()
    {
        BlackImgManager.Instance.ShowBlackImg(50, "");
        Assert.Equal(new Rect(0, 0, 720, 1280), Dimming.Single().Transform.Rect!.WorldArea);
    }

    [Fact]
    public void Dialog_closed_during_the_tutorials_lock_leaves_no_dimming()
    {
        var layer = BlackImgManager.Instance;
        layer.ShowBlackImg(50, "");
        layer.ShowGuideImg();
        layer.HideBlackImg();
        // The image that remains belongs to the tutorial, and it must go when the lock ends,
        // because the dialog has already closed.
        Assert.Single(Dimming);
        layer.HideGuideImg();
        Assert.Empty(Dimming);
    }

    [Fact]
    public void Reset_removes_all_dimming_and_the_lock()
    {
        var layer = BlackImgManager.Instance;
        layer.ShowBlackImg(50, "");
        layer.ShowGuideImg();
        layer.Reset();
        Assert.Empty(Dimming);
        // Dimming has to work again after a reset, with nothing left over from the lock.
        layer.ShowBlackImg(50, "");
        Assert.Single(Dimming);
    }

    void Show(int buttons, string content) => MsgBoxManager.Instance.ShowMsgBox(
        new ShowMsgBoxReq { buttonCount = buttons, content = content, clickCallback = results.Add });
}
