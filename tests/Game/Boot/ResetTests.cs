/*
 * Tests that MainUpdate can undo what a run has built up: by resetting the role, the account or
 * the whole game, by a later hot update, by shutting down, and by restarting when memory runs out.
 * BootToLogin usually brings the game to the login view first. MarksSince then picks three known
 * log lines out of those written since a given point, so that a short string shows which stages
 * ended or began again, and in what order. State kept in the managers' singletons is checked
 * directly.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

public sealed class ResetTests : IDisposable
{
    const string Disconnected = "主动断开连接", LoginShown = "[启动-7] 登陆界面加载完毕.", TablesLoaded = "[启动-5] 配置表加载完毕.";

    readonly GameStage stage = new(static setup => setup with
    {
        Package = TablePackage.With(new DupConfigEContCS_Assemble { dupConfigEContCSList = { MapRows.Login } }),
    });

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The flag asks for the login view to be loaded again. Resetting only the role keeps the
    /// connection, so it leaves no disconnect mark.
    /// </summary>
    public static readonly TheoryData<Action<MainUpdate>, string> Resets = new()
    {
        { main => main.ResetRole(false), "" },
        { main => main.ResetRole(true), LoginShown },
        { main => main.ResetAccount(false), Disconnected },
        { main => main.ResetAccount(true), $"{Disconnected}|{LoginShown}" },
        // The reset removed all listeners, so none is notified of the login view.
        { main => main.ResetGame(), Disconnected },
    };

    string MarksSince(int line) => string.Join("|", stage.Lines.Skip(line).Select(entry => entry.Text)
        .Where(text => text is Disconnected or LoginShown or TablesLoaded));

    [Theory]
    [MemberData(nameof(Resets), DisableDiscoveryEnumeration = true)]
    public void Reset_goes_back_to_the_requested_stage_and_undoes_only_started_stages(Action<MainUpdate> reset, string expected)
    {
        // Nothing has been started yet, so the reset must not even write a log line.
        reset(MainUpdate.Instance);
        Assert.Empty(stage.Lines);
        var main = stage.BootToLogin();
        // This package has no files for the login map.
        LevelManager.Instance.Progresses[EdupTypeECont.Guide] = new EmptyMap();
        var before = stage.Lines.Count;
        reset(main);
        stage.Step();
        Assert.Equal(expected, MarksSince(before));
        Assert.True(main.IsGameInited());
        Assert.Empty(stage.Errors);
    }

    [Fact]
    public void Signing_out_ends_a_visit_to_another_server()
    {
        var main = stage.BootToLogin();
        LevelManager.Instance.Progresses[EdupTypeECont.Guide] = new EmptyMap();
        var cross = CrossManager.Instance;
        cross.serverId = 12;
        cross.serverType = 1;
        // Resetting the role keeps the visited server; only the account reset clears it.
        main.ResetRole(true);
        Assert.Equal((12, 1), (cross.serverId, cross.serverType));
        main.ResetAccount(true);
        Assert.Equal((0, 0), (cross.serverId, cross.serverType));
    }

    [Fact]
    public void Next_role_inherits_nothing()
    {
        const uint Uid = 1;
        var main = stage.BootToLogin();
        LevelManager.Instance.Progresses[EdupTypeECont.Guide] = new EmptyMap();
        var (actors, user) = (ActorManager.Instance, UserDataManager.Instance);
        actors.IsFirstRecharge = true;
        actors.PlayerSvipLvl = 3;
        actors.FreeVipHonorList = [];

        BagManager.Instance.HaveExpGuard = true;
        user.playerActorInfo.titleName = "crown";
        // The login figure below gets this same uid. Player stays null only if the reset has
        // forgotten the old role's uid; otherwise the figure would be taken for the own player.
        user.playeruid = Uid;

        main.ResetRole(true);
        LevelManager.Instance.OnReceiveRoleInitRsp(0, MessageCodec.Encode(new RoleInitRsp { nick = "Tao" }));
        // The figures on the login map have small uids.
        actors.CreateLoginPlayer(Uid, new PPlayerProp(), default, 0, 0);

        Assert.Equal((false, 0, null), (actors.IsFirstRecharge, actors.PlayerSvipLvl, actors.FreeVipHonorList));
        Assert.Equal((false, "Tao", null), (BagManager.Instance.HaveExpGuard, user.NickName, actors.Player));
    }

    [Fact]
    public void Later_hot_update_restarts_the_scripts_and_keeps_the_tables()
    {
        var main = stage.BootToLogin();
        var before = stage.Lines.Count;
        main.StartResServerUpdate();
        // Waits for the first mark; the three further frames leave time for the rest. TablesLoaded
        // is absent from the expected marks, which shows that the tables were not loaded again.
        stage.StepUntil(() => MarksSince(before) != "");
        stage.Step(frames: 3);
        Assert.Equal($"{Disconnected}|{LoginShown}", MarksSince(before));
        Assert.False(main.IsShowLoading());
    }

    [Fact]
    public void Game_restarts_when_its_memory_is_exhausted()
    {
        var main = stage.BootToLogin();
        // Half of what is already in use, so the limit is exceeded on the next frame.
        main.MaxHeapSize = GC.GetTotalMemory(true) / 2;
        stage.Step();
        Assert.Equal((false, App.RestartCode), (main.IsGameInited(), stage.App.ExitCode));
    }

    [Fact]
    public void Game_restarts_when_the_scripts_memory_is_exhausted()
    {
        var main = stage.BootToLogin();
        // In small steps, because a call that takes too long would be aborted.
        const string Fill = "for i = 1, 5 do all[#all + 1] = ('x'):rep(1 << 20) .. #all end";
        LuaManager.Instance.DoString(
            """
            all = {}
            StaticModuleFunc.AddDebugLogCallback(function(kind, text) all[#all + 1] = text .. #all end)
            function main() all[#all + 1] = ("x"):rep(1 << 25) end
            """);
        // 60 calls that each add 5 strings of 1 MiB keep 300 MiB alive through the global table.
        // The game must bear that, and only the second batch makes it restart.
        for (var i = 0; i < 60; i++) LuaManager.Instance.DoString(Fill);
        stage.Step(frames: 3);
        Assert.True(main.IsGameInited());
        for (var i = 0; i < 60; i++) LuaManager.Instance.DoString(Fill);
        stage.Step(frames: 3);
        Assert.Equal((false, App.RestartCode), (main.IsGameInited(), stage.App.ExitCode));

        // A new run must reach the login view again after the exhausted one.
        stage.Boot().SetDelayStartResServerUpdate();
        stage.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
    }

    [Fact]
    public void Shutdown_leaves_no_state_behind_and_the_game_can_restart()
    {
        var main = stage.BootToLogin();
        main.Destroy();
        // Calling Destroy again must neither throw nor log an error.
        main.Destroy();
        Assert.False(main.IsGameInited());
        stage.Step();
        Assert.Null(stage.App.World.Find(MainUpdate.DontDestroyGOName));

        var before = stage.Lines.Count;
        var next = stage.Boot();
        Assert.NotSame(main, next);
        // The host reports readiness only once per run.
        next.SetDelayStartResServerUpdate();
        stage.StepUntil(() => next.IsLoginViewLoaded);
        // Unlike after a hot update, the tables are loaded again.
        Assert.Equal($"{TablesLoaded}|{LoginShown}", MarksSince(before));

        // xUnit calls Dispose once more after the test, so GameStage has to accept a second call.
        stage.Dispose();
        Assert.Single(stage.Lines, line => line.Text == "OnApplicationQuit");
        Assert.Empty(stage.Errors);
    }

    [Theory]
    [InlineData(29.5, "")]
    [InlineData(30, Disconnected)]
    public void Game_reconnects_only_after_a_long_pause(double seconds, string expected)
    {
        var main = MainUpdate.Instance;
        stage.Step(0.5);
        stage.Window.Push(new WindowEvent(WindowEventKind.Minimised));
        stage.Step(0.5);
        Assert.True(main.bPause);
        stage.Window.Push(new WindowEvent(WindowEventKind.Restored));
        // The frame that handles the restore event carries the time that counts. The half second
        // before it adds nothing: 29.5 + 0.5 would otherwise reach the limit of 30 and disconnect.
        stage.Step(seconds);
        Assert.False(main.bPause);
        Assert.Equal(expected, MarksSince(0));
    }
}
