/*
 * Runs the game's start-up on a headless stage and checks the order of its log marks, its loading
 * progress and the ways it can end early. Boot starts the main object, and stepping the stage then
 * advances start-up until the login view is loaded or the game quits. Where a test needs a host
 * that it controls, it passes in the fake shell and plays the host by reporting JSON messages.
 * Results are read back from the stage's log lines and errors, the shell's recorded calls and the
 * objects left in the world.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine.Headless;
using Vorn.UI;

namespace Vorn.Game.Tests;

public class StartUpTests
{
    const string HostReady = """{"msgName":"INIT_CALLBACK","data":{}}""";
    /// <summary>
    /// Requested is a prefix that the log completes with True or False, so the expected strings
    /// append that flag themselves.
    /// </summary>
    const string Requested = "[启动-0] RequestResServerUpdat, isDelayStartResServerUpdate:", Started = "[启动-1]";

    /// <summary>
    /// xUnit builds a new instance of the class for each case, so calls recorded by one case do not
    /// reach the next.
    /// </summary>
    readonly FakeShell shell = TestHost.Create();

    [Fact]
    public void Start_up_runs_from_the_first_scene_to_the_login_view()
    {
        using var stage = new GameStage();
        // Each mode of the loading view has its own progress bar.
        List<List<float>> bars = [[]];
        NotificationManager.Instance.AddMessage(ENotificationInfo.GAME_STAGE, (_, step) =>
        {
            stage.App.Log.Info($"[{step}]");
            // The first bar is open from the start, and each ShowLoadingScreen step opens another.
            // Samples go to the last bar, so one bar's restart from a low value does not break the
            // order check of the other.
            if (step is GMComp.EStageType.ShowLoadingScreen) bars.Add([]);
        });
        NotificationManager.Instance.AddCommand(NoticeCommand.LuaTableAllLoaded, name => stage.App.Log.Info($"[{name}]"));
        var main = stage.Boot();
        Assert.True(main.IsShowLoading());
        stage.StepUntil(() =>
        {
            // The sample is taken before the exit test, so the last value belongs to the very
            // check that finds the login view loaded.
            bars[^1].Add(main.AddComponent<LoadingView>().targetProgress);
            return main.IsLoginViewLoaded;
        });

        var lines = stage.Lines.Select(line => line.Text).ToArray();
        // Lines written to the log file have their own prefix.
        var marks = lines.Where(text => text[0] == '[' && !text.StartsWith("[Info]"))
            .Select(text => text[..(text.IndexOf(']') + 1)]);
        Assert.Equal(
            "[启动-0] [启动-0] [启动-1] [CheckNetWork] [StartCheckRes] [启动-2] [启动-3] [ShowLoadingScreen] [InitAfterUpdateRes]"
            + " [启动-4] [LuaStart] [启动-5] [启动-6] [LuaTableAllLoaded] [启动-7] [HideLoadingScreen]",
            string.Join(" ", marks));
        const string report = "StartSendPointInfo:";
        var reports = lines.Where(text => text.StartsWith(report)).Select(text => text[report.Length..]);
        Assert.Equal("1 204 4 5 6 7", string.Join(" ", reports));
        Assert.Equal(2, bars.Count);
        // Equality with its own sorted copy means that a bar never moves backwards, though it may
        // stand still.
        Assert.All(bars, bar => Assert.Equal(bar.Order(), bar));
        Assert.Equal(0.99f, bars[1][^1]);
        Assert.False(main.IsShowLoading());
        Assert.Null(stage.App.World.Find("MainEnter"));
        Assert.Empty(stage.Errors);
    }

    // The hot update waits for the framework and the host. It waits for the back end only if the host was ready first.
    [Theory]
    [InlineData("", $"{Requested}True {Started}")]
    [InlineData("[启动-0]", $"{Started} {Requested}False")]
    [InlineData(Requested, $"{Requested}False {Started}")]
    public void Hot_update_starts_once_regardless_of_when_the_host_is_ready(string after, string expected)
    {
        // The empty case reports before any mark is awaited and gives True. The other two wait for
        // a mark first and give False. They differ in whether the update has started by the time
        // the request is logged.
        using var stage = new GameStage(setup => setup with { Shell = shell });
        var main = stage.Boot();
        stage.StepUntil(() => after == "" || Marks().Any(mark => mark.StartsWith(after)));
        shell.Report(HostReady);
        // The repeated report must change nothing: each expected string holds one request and one
        // start.
        shell.Report(HostReady);
        stage.StepUntil(() => main.IsLoginViewLoaded);
        var marks = Marks().Where(mark => mark.StartsWith(Requested) || mark.StartsWith(Started));
        Assert.Equal(expected, string.Join(" ", marks.Select(mark => mark.StartsWith(Started) ? Started : mark)));

        IEnumerable<string> Marks() => stage.Lines.Select(line => line.Text);
    }

    [Theory]
    [InlineData("https://store.example/vorn", true, true)]
    [InlineData("", false, false)]
    [InlineData("file:///bin/sh", true, false)]
    public void Outdated_client_exits_to_the_store_if_there_is_one(string url, bool leaves, bool opensStore)
    {
        using var stage = new GameStage(setup => setup with { Shell = shell });
        var main = stage.Boot();
        // An empty address neither quits nor calls the shell. The file address quits too, but no
        // market call for it may reach the shell.
        ForceUpdate.OpenStoreAndQuit(url, static () => { });
        Assert.Equal(leaves, stage.App.Quitting);
        Assert.Equal(opensStore, shell.Calls.Contains($"openApplicationMarket({url})"));
        // Quitting is set at once, but the persistent object is looked for only after one more
        // step.
        stage.Step();
        Assert.Equal(leaves, stage.App.World.Find(MainUpdate.DontDestroyGOName) == null);
    }

    [Theory]
    [InlineData("8193", true)]
    [InlineData("8192", false)]
    [InlineData("enough", false)]
    [InlineData(null, false)]
    public void Low_memory_warning_reappears_after_each_click(string? minimum, bool isWarned)
    {
        // The device has 8192, so a minimum of 8193 warns and an equal one does not. Text that is
        // not a number, or no text, gives neither a warning nor an error.
        var constants = new ConstECont_Assemble { constEContList = { new ConstECont { id = 26001, content = minimum } } };
        using var stage = new GameStage(setup =>
            setup with { Device = new FakeDevice(memorySize: 8192), Package = TablePackage.With(constants) });
        stage.BootToLogin();
        // The second round finds the box again after it was closed with result 1. In the cases
        // without a warning, closing with no request open must not log an error.
        for (var click = 0; click < 2; click++)
        {
            Assert.Equal(isWarned, MsgBoxManager.Instance.Request != null);
            MsgBoxManager.Instance.CloseWithResult(1);
        }
        Assert.Empty(stage.Errors);
    }

    [Fact]
    public void Start_up_video_that_never_finishes_times_out()
    {
        using var stage = new GameStage();
        var main = MainUpdate.Instance;
        main.PlayCGVideo();
        // After two steps of 7 the video still holds back the loading view. One further step of 1
        // reaches the limit, and start-up then carries on to the login view.
        stage.Step(7, frames: 2);
        Assert.False(main.IsVideoFinish || main.IsShowLoading());
        stage.Step(1);
        Assert.True(main.IsVideoFinish && main.IsShowLoading());
        stage.StepUntil(() => main.IsLoginViewLoaded);
        Assert.Empty(stage.Errors);
    }

    [Fact]
    public void Host_failure_quits_the_game()
    {
        using var stage = new GameStage(setup => setup with { Shell = shell });
        stage.Boot();
        shell.Report("""{"msgName":"INIT_FAILURE"}""");
        stage.Step();
        Assert.True(stage.App.Quitting);
        Assert.Equal(["SDK初始化失败,关闭游戏"], stage.Errors);
    }
}
