/*
 * Checks the loading screen by what it draws: image layout, progress bar, status line, message
 * dialog, and when the screen appears and goes away. Tests change state through Main,
 * notifications or static Config values, step a ScreenStage and compare DrawnTextures, whose
 * entries read "name x,y widthxheight" in drawing order. Steps take seconds, so timeouts and image
 * changes are tested without waiting.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;
using static Vorn.UI.LoadingView;

namespace Vorn.Game.Tests;

public class LoadingViewTests
{
    /// <summary>
    /// The start image fills the height and is centred, so its sides are cut off. The bar scales
    /// with the width, here by 1080 / 720 = 1.5, and keeps its scaled distance from the bottom. The
    /// banner of 80 lifts it by half, 40 pixels: 2000 - 170 * 1.5 - 40 = 1705.
    /// </summary>
    [Theory]
    [InlineData(720, 1280, 0,
        "nalvi_start -135.6,0 991.3x1280|background_yinliangtiao 30,1110 660x42|"
        + "sign_yinliangtiao 87,1122 270x14|effect 210,1030 291x196")]
    [InlineData(1080, 2000, 80,
        "nalvi_start -234.4,0 1548.8x2000|background_yinliangtiao 45,1705 990x63|"
        + "sign_yinliangtiao 130.5,1723 405x21|effect 315,1585 436.5x294")]
    public void Layout_is_correct_on_every_screen_size(int width, int height, int banner, string expected)
    {
        using var stage = new ScreenStage(width, height);
        Config.bannerHeight = banner;
        // The banner height is set after the stage was built, so the view must refresh its layout
        // before drawing.
        stage.Loading.RefreshScreenSetting();
        stage.Main.SetLoadingProgress(0.5f);
        stage.Step();
        Assert.Equal(expected, string.Join('|', stage.DrawnTextures));
        Assert.Empty(stage.Errors);
    }

    [Fact]
    public void Scene_loading_bar_rises_gradually_and_drops_immediately()
    {
        using var stage = new ScreenStage();
        stage.Main.SetLoadingProgress(0.9f);
        stage.Step();
        Assert.Equal("486x14", Bar());
        // Showing the scene loading screen starts the bar from empty: the first width is 108,
        // although 486 was drawn before.
        stage.Main.ShowLoading(ViewType.Normal);
        stage.Main.SetLoadingProgress(0.5f);
        // Two GUI passes per frame, each adding a tenth of 540 pixels.
        Assert.Equal(["108x14", "216x14", "270x14"], Enumerable.Range(0, 3).Select(_ => StepBar()));
        stage.Main.SetLoadingProgress(0.3f);
        Assert.Equal("162x14", StepBar());

        string StepBar()
        {
            stage.Step();
            return Bar();
        }

        string Bar() => stage.DrawnTextures.Single(texture => texture.StartsWith("sign_yinliangtiao")).Split(' ')[2];
    }

    [Theory]
    [InlineData(0, ELoadTipType.Memery, false, "正在获取前往Ardelune的许可…")]
    [InlineData(0.5, ELoadTipType.Memery, false, "游戏资源更新中")]
    [InlineData(0.5, ELoadTipType.Memery, true, "正在解析资源，不消耗流量。")]
    [InlineData(1, ELoadTipType.NewVersion, false, "勇士，准备好进入Ardelune吧")]
    [InlineData(1, ELoadTipType.RepairRes, false, "正在修复本地资源")]
    [InlineData(1, ELoadTipType.ReadyEnter, false, "一切已经就绪，准备好进入Ardelune吧")]
    [InlineData(1, ELoadTipType.DealRes, false, "正在解析资源，不消耗流量。")]
    public void Status_line_shows_the_update_progress(float progress, ELoadTipType outcome, bool unpacking, string expected)
    {
        using var stage = new ScreenStage();
        stage.Main.ShowLoadingTip(outcome, null);
        // Hiding the dialog keeps the outcome, which selects the status line once progress reaches
        // 1. Below that, the text depends on progress and on whether resources are being unpacked.
        stage.Main.HideLoadingTip();
        NotificationManager.Instance.PostMessage(ENotificationInfo.LoadingObbState, unpacking);
        stage.Main.SetLoadingProgress(progress);
        stage.Step();
        Assert.Equal(expected, stage.Loading.Status.Text);
    }

    [Fact]
    public void Only_some_outcomes_open_the_dialog()
    {
        using var stage = new ScreenStage();
        // GetValues sorts by numeric value, so the expected texts follow that order and a new enum
        // member shifts them. The undefined 99 stands last and falls back to the network message.
        // One stage serves all types, so a null also shows that the previous message was cleared.
        var texts = Enum.GetValues<ELoadTipType>().Append((ELoadTipType)99).Select(type =>
        {
            stage.Main.ShowLoadingTip(type, null);
            return stage.Loading.Dialog.tipContent;
        });
        Assert.Equal(
            [
                GameTips.Memery, GameTips.ResHotFail, GameTips.ResOpInfoFail, GameTips.LoadInfoFailTip, GameTips.ResHotFail,
                GameTips.PhpFile, GameTips.PhpFile, GameTips.ForceResTip, null, GameTips.NoNetwork, null, null, null,
                GameTips.NoNetwork, GameTips.LoadTimeoutTip, GameTips.NoNetwork,
            ],
            texts.ToArray());
    }

    [Fact]
    public void Dialog_button_closes_the_dialog_only_when_it_has_an_action()
    {
        using var stage = new ScreenStage();
        var clicks = 0;
        stage.Main.ShowLoadingTip(ELoadTipType.PhpFile, null);
        stage.Step();
        Assert.Equal(["tipbg 120,463 500x312", "surebg 295,724 150x40"], stage.DrawnTextures[^2..]);
        // This is the centre of the button, 295 + 75 and 724 + 20. Without an action the tap
        // leaves the dialog open.
        stage.Tap(370, 744);
        Assert.NotNull(stage.Loading.Dialog.tipContent);
        stage.Main.ShowLoadingTip(ELoadTipType.PhpFile, () => clicks++);
        // The first tap lands on the dialog but above its button and does nothing. The second runs
        // the action and closes the dialog, so the third finds nothing to press.
        stage.Tap(370, 600);
        stage.Tap(370, 744);
        stage.Tap(370, 744);
        Assert.Equal((1, null), (clicks, stage.Loading.Dialog.tipContent));
    }

    [Fact]
    public void Slow_load_can_be_cancelled()
    {
        using var stage = new ScreenStage();
        // Even a long wait opens no dialog before a timeout is set and a load is shown.
        stage.Step(seconds: 1000);
        Assert.Null(stage.Loading.Dialog.tipContent);

        Config.LoadingTimeoutTime = 5;
        stage.Main.ShowLoading(ViewType.Hot);
        stage.Step(seconds: 4.9);
        Assert.Null(stage.Loading.Dialog.tipContent);
        stage.Step(seconds: 0.2);
        Assert.Equal(GameTips.LoadTimeoutTip, stage.Loading.Dialog.tipContent);
        // Confirming the timeout restarts the application while the login view is not loaded. Once
        // it is loaded, the same button sends the command to enter the login scene again.
        stage.Tap(370, 744);
        Assert.Contains("RestartApplication()", stage.Shell.Calls);

        var commands = new List<string>();
        NotificationManager.Instance.AddCommand(NoticeCommand.ReEnterLoginScene, commands.Add);
        stage.Main.IsLoginViewLoaded = true;
        stage.Step();
        stage.Tap(370, 744);
        Assert.Single(commands);
    }

    [Fact]
    public void The_back_end_can_hide_the_bar()
    {
        using var stage = new ScreenStage();
        stage.Main.SetLoadingProgress(0.5f);
        string[] responses =
            ["""{"state":"success","data":0}""", """{"state":"failed","data":1}""",
                "no JSON", """{"state":"success","data":1}"""];
        // The bar is drawn only after a successful reply with data 1. The failed and the
        // unreadable reply leave it hidden, and each logs its content as an error.
        var bars = responses.Select(response =>
        {
            NotificationManager.Instance.PostMessage(ENotificationInfo.GetServerScreen, response);
            stage.Step();
            return stage.DrawnTextures.Any(texture => texture.StartsWith("sign"));
        });
        // The query is lazy, so ToArray posts the replies here; the errors compared next do not
        // exist before this.
        Assert.Equal([false, false, false, true], bars.ToArray());
        Assert.Equal(responses[1..3].Select(response => "OnGetServerScreen:content=" + response), stage.Errors);
    }

    [Fact]
    public void View_stays_until_something_else_can_be_drawn_completely_but_not_forever()
    {
        using var stage = new ScreenStage { IsSceneIncomplete = true };
        // IsShowLoading turns false as soon as hiding is requested, but the view is still drawn
        // until the scene is complete.
        stage.Main.Delay(0, stage.Main.HideLoading);
        stage.Step();
        Assert.False(stage.Main.IsShowLoading());
        stage.Step();
        Assert.NotEmpty(stage.DrawnTextures);
        stage.IsSceneIncomplete = false;
        stage.Step();
        Assert.Empty(stage.DrawnTextures);

        stage.IsSceneIncomplete = true;
        stage.Main.ShowLoading(ViewType.Normal);
        stage.Main.HideLoading();
        // The scene stays incomplete this time, so the empty screen shows that the wait ends
        // within six seconds.
        stage.Step(6);
        Assert.Empty(stage.DrawnTextures);
    }

    [Fact]
    public void Available_start_images_rotate()
    {
        // The prepared draws choose nalvi_start3 and then nalvi_start. An image stays for 19
        // seconds and has changed after 21, and the same holds for the next one.
        using var stage = new ScreenStage(draws: [1, 0]);
        var shown = new List<string>();
        foreach (var seconds in (double[])[19, 2, 19, 2])
        {
            stage.Step(seconds);
            shown.Add(stage.DrawnTextures[0].Split(' ')[0]);
        }
        Assert.Equal(["nalvi_start", "nalvi_start3", "nalvi_start3", "nalvi_start"], shown);
    }

    [Fact]
    public void Scene_change_shows_a_screen_or_an_effect_and_notifies_for_both()
    {
        using var stage = new ScreenStage();
        var notices = new List<object?>();
        NotificationManager.Instance.AddMessage(ENotificationInfo.GAME_STAGE, (_, step) => notices.Add(step));
        LoadingScreenManager.Instance.HideLoadingScreen();
        // With false no loading screen appears, yet the stage notice is still sent, so listeners
        // cannot tell the two cases apart by it.
        LoadingScreenManager.Instance.ShowLoadingScreen(false, ViewType.Normal);
        Assert.False(stage.Main.IsShowLoading());
        LoadingScreenManager.Instance.ShowLoadingScreen(true, ViewType.Normal);
        Assert.True(stage.Main.IsShowLoading());
        var shown = GMComp.EStageType.ShowLoadingScreen;
        Assert.Equal([GMComp.EStageType.HideLoadingScreen, shown, shown], notices);
    }

    [Fact]
    public void Loading_scene_fills_within_a_second_and_does_not_destroy_shared_textures()
    {
        using var stage = new ScreenStage(draws: [700131, 700132, 700133]);
        var scene = stage.App.World.Create("between").Add<LoadingBetweenScene>();
        // A step of zero seconds runs a first frame before any time counts, so the next half
        // second gives exactly 50 percent. The long step after it stops at 100.
        stage.Step(seconds: 0);
        stage.Step(seconds: 0.5);
        Assert.Equal("50.00%", scene.progressText);
        stage.Step(seconds: 5);
        Assert.Equal("100.00%", scene.progressText);
        scene.DestroyNow();
        stage.Main.SetLoadingProgress(0.5f);
        stage.Step();
        // Four textures are the full set of the loading screen, so destroying the scene has not
        // taken any that the screen still draws.
        Assert.Equal(4, stage.DrawnTextures.Count);
        Assert.Empty(stage.Errors);
    }
}
