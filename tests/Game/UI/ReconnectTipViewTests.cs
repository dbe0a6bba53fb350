/*
 * Tests the screens that MainUpdate draws over the game: the connecting indicator, the reconnect
 * spinner and the message box. Each test starts its own ScreenStage, calls the show and hide
 * methods, steps some frames and checks what the overlay drew or which answer came back.
 */
using Vorn.Core;
using Vorn.UI;

namespace Vorn.Game.Tests;

public class ReconnectTipViewTests
{
    [Fact]
    public void Connecting_indicator_appears_only_after_a_delay()
    {
        using var stage = new ScreenStage();
        stage.Main.HideLoading();
        stage.Main.ShowConnecting("first", 4);
        // The first request is still waiting and keeps its text and its delay, even though this
        // one asks for none.
        stage.Main.ShowConnecting("second", 0);
        var shown = new List<string?>();
        // Two GUI passes per frame.
        for (var i = 0; i < 3; i++)
        {
            stage.Step();
            shown.Add(stage.Overlay.DueConnectTip);
        }
        stage.Main.HideConnectTip();
        stage.Step();
        shown.Add(stage.Overlay.DueConnectTip);
        // The delay of 4 counts GUI passes: two frames use it up, and the third shows the text.
        Assert.Equal([null, null, "first", null], shown);
        Assert.Empty(stage.DrawnTextures);
    }

    [Fact]
    public void Regional_font_is_read_only_once()
    {
        using var stage = new ScreenStage();
        stage.Shell.Results["getPlatformId"] = "52";
        var font = LoadingResources.FindFont();
        Assert.NotNull(font);
        // The same object must come back, not a second font read from the same data.
        Assert.Same(font, LoadingResources.FindFont());
    }

    [Fact]
    public void Spinner_rotates_about_its_centre()
    {
        using var stage = new ScreenStage(1080, 1920);
        stage.Main.HideLoading();
        stage.Main.ShowReconnectTipView("正在重新连接…");
        // One degree per pass, two passes per frame: the top left corner is one degree short of (465, 720).
        stage.Step(frames: 180);
        // The corner has moved by about 1.2 on both axes. A turn about the corner itself would
        // have left it in place.
        Assert.StartsWith("reconnect_tip 463.8,721.2", Assert.Single(stage.DrawnTextures));
        stage.Main.HideReconnectTipView();
        stage.Step();
        Assert.Empty(stage.DrawnTextures);
    }

    /// <summary>
    /// Taps give 1 and 2 on the buttons and 0 outside the box. A tap inside the box but beside the
    /// buttons gives no answer, and the box stays open.
    /// </summary>
    [Theory]
    [InlineData(300, 744, 1)]
    [InlineData(470, 744, 2)]
    [InlineData(360, 1000, 0)]
    [InlineData(360, 600, null)]
    public void Message_box_captures_all_taps_and_reports_the_button(float x, float y, int? expected)
    {
        using var stage = new ScreenStage();
        int? result = null;
        var commands = new List<string>();
        foreach (var name in (string[])[NoticeCommand.COMMON_POP_UP_TIP_OPEN, NoticeCommand.COMMON_POP_UP_TIP_CLOSE])
        {
            NotificationManager.Instance.AddCommand(name, commands.Add);
        }
        // This dialog lies below the message box, and a tap that gets through to it fails the
        // test.
        stage.Main.ShowLoadingTip(LoadingView.ELoadTipType.PhpFile, () => Assert.Fail("The message box covers the dialog."));
        MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq { buttonCount = 2, clickCallback = button => result = button });
        stage.Step(frames: 2);
        stage.Tap(x, y);
        Assert.Equal(expected, result);
        Assert.Equal(expected == null, MsgBoxManager.Instance.Request != null);
        // A box still open has sent only the open command; an answered one has sent the close
        // command as well.
        Assert.Equal(expected == null ? 1 : 2, commands.Count);
        Assert.Empty(stage.Errors);
    }
}
