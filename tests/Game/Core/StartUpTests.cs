/*
 * Runs the game's start in a headless stage from MainEnter to the login view and reads the order
 * of its steps from the log. Boot only creates the first object; the frames run by the stage do
 * the rest. The second test varies the moment at which the host reports ready and checks on which
 * side of the resource request [启动-1] falls.
 */
using Vorn.Core;
using Vorn.Engine.Headless;
using Vorn.UI;

namespace Vorn.Game.Tests;

public class StartUpTests
{
    const string HostReady = """{"msgName":"INIT_CALLBACK","data":{}}""";

    /// <summary>
    /// Used only by the second test. xunit builds a new object for each case, so reports do not
    /// carry over.
    /// </summary>
    readonly FakeShell shell = new()
    {
        Answers = { ["GetApplicationData"] = "7", ["openDownload"] = null, ["openApplicationMarket"] = null },
    };

    [Fact]
    public void Leads_from_the_first_scene_to_the_login_view()
    {
        using var stage = new GameStage();
        // Writing both notifications to the log puts them in one sequence with the start's own
        // lines; they are registered before Boot to miss none.
        NotificationManager.Instance.AddMessage(ENotificationInfo.GAME_STAGE, (_, step) => stage.App.Log.Info($"[{step}]"));
        NotificationManager.Instance.AddCommand(NoticeCommand.LuaTableAllLoaded, name => stage.App.Log.Info($"[{name}]"));
        var main = Boot(stage);
        Assert.True(main.IsShowLoading());
        var progress = new List<float>();
        stage.StepUntil(() =>
        {
            // Sampled at each check, so the later comparison with the sorted list proves that
            // progress never falls.
            progress.Add(main.AddComponent<LoadingView>().Progress);
            return main.IsLoginViewLoaded;
        });

        Assert.Equal(
            "[分辨率] [启动-0] [启动-0] [启动-1] [CheckNetWork] [StartCheckRes] [启动-3] [ShowLoadingScreen] [InitAfterUpdateRes]"
            + " [启动-4] [LuaStart] [启动-5] [启动-6] [LuaTableAllLoaded] [启动-7] [HideLoadingScreen]",
            string.Join(" ", stage.Lines.Select(line => line.Text).Where(text => text[0] == '[').Select(text => text[..(text.IndexOf(']') + 1)])));
        Assert.Equal(["1", "2", "3", "4", "5", "6", "7"], InfoCollectionManager.Instance.Points);
        Assert.Equal(progress.Order(), progress);
        Assert.Equal(0.99f, progress[^1]);
        Assert.False(main.IsShowLoading());
        Assert.Null(stage.App.World.Find("MainEnter"));
        Assert.Empty(stage.Errors);
    }

    // The hot update waits for the framework and the host, and for the answer of the back end only when the host was first.
    [Theory]
    [InlineData("", "[启动-0] RequestResServerUpdat, isDelayStartResServerUpdate:True|[启动-1]")]
    [InlineData("[启动-0]", "[启动-1]|[启动-0] RequestResServerUpdat, isDelayStartResServerUpdate:False")]
    [InlineData("[启动-0] Request", "[启动-0] RequestResServerUpdat, isDelayStartResServerUpdate:False|[启动-1]")]
    public void The_hot_update_starts_once_whenever_the_host_gets_ready(string after, string expected)
    {
        using var stage = new GameStage(setup => setup with { Shell = shell });
        Boot(stage);
        // An empty text is met at once, so the host reports first. [启动-0] alone already matches a
        // line logged before the request.
        stage.StepUntil(() => after.Length == 0 || stage.Lines.Any(line => line.Text.StartsWith(after)));
        stage.Step(frames: after.Length == 0 ? 0 : 0);
        shell.Report(HostReady);
        // The repeated report must not start the update again: [启动-1] appears once in each
        // expected text.
        shell.Report(HostReady);
        stage.Step(frames: 5);
        var marks = stage.Lines.Select(line => line.Text).Where(text => text.StartsWith("[启动-0] Request") || text.StartsWith("[启动-1]"));
        // Request lines are compared whole because their flag matters; the other is cut to its
        // six-character mark.
        Assert.Equal(expected, string.Join("|", marks.Select(text => text.StartsWith("[启动-1]") ? text[..6] : text)));
    }

    static MainUpdate Boot(GameStage stage)
    {
        stage.App.World.Create("MainEnter").Add<MainEnter>();
        return MainUpdate.Instance;
    }
}
