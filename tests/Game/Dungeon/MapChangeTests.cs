/*
 * Drives map changes of a connected game from the server's side and checks what the level manager
 * does with them. A test sends a transfer and the player through MapStage, sets how far the scene
 * has loaded, and lets the start signal through or holds it back. MapStage.Enter runs that whole
 * sequence and itself asserts that the map runs, while Load stops before the start signal.
 * Game.Watch records notifications only from its call onwards, so it follows the setup and
 * precedes the step under test.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.UI;
using static Vorn.Game.Tests.MapStage;

namespace Vorn.Game.Tests;

public sealed class MapChangeTests : IDisposable
{
    /// <summary>
    /// Three different faults of the node file end in this one message: an unreadable bundle,
    /// broken JSON, and an asset of another type.
    /// </summary>
    const string NoNodes = "副本配置:dup/info/map2001.bndl获取不到";

    /// <summary>
    /// Attribute arguments cannot hold delegates, so the theory passes a key and looks the fault up
    /// here.
    /// </summary>
    static readonly Dictionary<string, Action<MapStage>> Faults = new()
    {
        ["no row"] = static stage => stage.Load(77),
        ["unsupported type"] = static stage => stage.Load(Unrunnable),
        ["no bundle"] = LoadCaveFrom([1, 2, 3]),
        ["broken record"] = LoadCaveFrom(Record("{ broken")),
        ["other asset"] = LoadCaveFrom(Record("text", type: "data")),
        ["no scene"] = static stage =>
        {
            // Replaces the scripted scene load that MapStage installed with the real one, which
            // finds no scene in the package.
            LoadFactoryManager.Instance.Use(LoadFactoryType.Scene, static () => new SceneLoadFactory());
            stage.Load(Cave);
        },
        ["player"] = static stage => stage.Receive(
            new TransferSceneRsp { sceneId = Cave }, new EnterDupRsp { role = Describe(1, EActorType.Hero, Vector3.NaN) }),
    };

    readonly MapStage maps = new();

    LevelManager Level => maps.Level;

    ConnectedGame Game => maps.Game;

    static bool IsLoadingShown => MainUpdate.Instance.IsShowLoading();

    public void Dispose() => maps.Dispose();

    [Fact]
    public void Change_exits_loads_waits_for_the_server_and_starts()
    {
        maps.Enter(Valley);
        // The last assertion compares the complete list, so a missing, repeated or reordered
        // command fails the test.
        string[] commands = ["LEAVESCENE", "ENTERLOADING", "DUP_POINT_INIT", "ENTERSCENE:OUTDOOR"];
        Game.Watch(commands);
        StaticModuleFunc.EnterDung(Cave);
        Game.Step();
        // Asking for a map only sends the request. Valley keeps running until the server answers
        // with a transfer.
        var request = Assert.Single(maps.Sent<TransferSceneReq>());
        Assert.Equal((Cave, 0, false), (request.sceneId, request.serverId, request.lineIndexSpecified));
        Assert.True(Level is { IsRunning: true, CurrentDupID: Valley });

        // Just short of 1 still counts as loading, so the count below stays at the one request
        // that entering Valley sent.
        maps.SceneProgress = 0.999f;
        maps.Load(Cave);
        Assert.True(Level is { status: LevelManager.Status.LoadingRes, BeingChangeDup: true, IsRunning: false });
        Assert.Equal(1, maps.CountSent(EProtocol.WaitForStartReq));

        maps.SceneProgress = 1;
        Game.Step(1);
        // A loaded map asks the server for permission to start, but the loading screen stays until
        // the reply.
        Assert.Equal(2, maps.CountSent(EProtocol.WaitForStartReq));
        Assert.True(IsLoadingShown && !Level.IsRunning);

        maps.Receive(new WaitForStartRsp());
        Assert.True(Level is { IsRunning: true, BeingChangeDup: false, CurrentDupID: Cave } && !IsLoadingShown);
        Assert.Equal(commands, Game.Commands);
    }

    [Fact]
    public void Target_row_sets_the_rules_of_the_map()
    {
        maps.Enter(Valley);
        // The only patrol row belongs to Cave, so Valley allows no patrol.
        Assert.False(PatrolTable.CheckCanPatrol());
        GameSetting.SetRideState(1);
        maps.Enter(Cave);
        Assert.True(Level is { RideForbit: true, AutoPickForbit: true, isInQuickPickMap: true, DupGroup: 2 });
        Assert.True(PatrolTable.CheckCanPatrol());
        // Entering a map that forbids riding also dismounts: the state set to 1 above is back at
        // 0.
        Assert.Equal(0, GameSetting.GetRideState());

        maps.Enter(OpenCave);
        // The row's type is Single, yet with group 3004 the map counts as Outdoor with PVP type 2.
        Assert.True(Level is { RideForbit: false, CurDupType: EdupTypeECont.Outdoor, PVPType: 2 });
        // A row without a radius keeps the previous map's.
        Assert.Equal(25, Config.playerAutoFindTargetDis);
    }

    /// <summary>
    /// Cave follows the player's setting. Arena and Locked are tried with the dynamic view on, so
    /// there the map's own mode has to win.
    /// </summary>
    [Theory]
    [InlineData(Cave, 0, ECamType.Follow)]
    [InlineData(Cave, 1, ECamType.Dynamic)]
    [InlineData(Arena, 1, ECamType.Static)]
    [InlineData(Locked, 1, ECamType.StaticConfig)]
    public void Map_and_dynamic_view_pick_the_camera_mode_also_after_a_story(int map, int dynamicView, ECamType mode)
    {
        maps.SetNodes(map, """ "camVOArray": [{ "id": 1, "fieldOfView": 40, "offsetPos": [0, 10, -10] }] """);
        GameSetting.SetUseDynamicView(dynamicView);
        maps.Enter(map);
        var cameras = CamManager.Instance;
        Assert.Equal(mode, cameras.GetCurrentCamType());

        // Loading the map again must not take the camera from a running story. The map's mode
        // comes back only with ReturnToMap.
        cameras.ChangeCamMode(ECamType.Story);
        // A reconnect.
        maps.Load(map);
        Assert.Equal(ECamType.Story, cameras.GetCurrentCamType());
        cameras.ReturnToMap();
        Assert.Equal(mode, cameras.GetCurrentCamType());
    }

    [Theory]
    [InlineData(Valley, Valley)]
    [InlineData(Valley, Mirror)]
    [InlineData(Mirror, Valley)]
    public void Same_map_or_mirror_is_reentered_in_place_and_can_be_left(int from, int to)
    {
        maps.Enter(from);
        var player = maps.Player;
        Game.Watch(NoticeCommand.ReEnterScene, NoticeCommand.LeaveOutDoor);
        maps.Load(to);
        Assert.True(Level is { IsSameDup: true, IsRunning: true } && !IsLoadingShown);
        // The scene was loaded once for both entries, but each entry sent its own start request.
        // The second one runs without waiting for the reply.
        Assert.Equal((to, 1, 2), (Level.CurrentDupID, maps.ScenesLoaded, maps.CountSent(EProtocol.WaitForStartReq)));
        Assert.Same(player, maps.Player);

        // The mirror has another type than the map that was really entered.
        maps.Enter(Cave);
        Assert.Equal(["ReEnterScene", "LEAVESCENE"], Game.Commands);
    }

    [Fact]
    public void Map_never_starts_before_it_has_loaded()
    {
        maps.Load(Valley);
        // Cave cannot finish loading from here on, so neither message below may start it.
        maps.SceneProgress = 0;
        maps.Load(Cave);
        // The valley's start signal comes late, and a reconnect sends the cave a second time.
        maps.Receive(new WaitForStartRsp(), new TransferSceneRsp { sceneId = Cave, reconnect = 1 });
        Assert.True(IsLoadingShown && !Level.IsRunning);
        // The single request is Valley's. Cave has not asked yet, even after its repeated
        // transfer.
        Assert.Equal(1, maps.CountSent(EProtocol.WaitForStartReq));

        maps.SceneProgress = 1;
        Game.Step(1);
        maps.Receive(new WaitForStartRsp());
        Assert.True(Level.IsRunning);
    }

    [Fact]
    public void Node_data_of_a_map_already_left_is_dropped()
    {
        // Both maps define point 1 at different positions, so the position found at the end tells
        // whose data was kept.
        maps.SetNodes(Valley, """ "virtualPointArray": [{ "id": 1, "position": [1, 0, 0] }] """);
        maps.SetNodes(Cave, """ "virtualPointArray": [{ "id": 1, "position": [2, 0, 0] }] """);
        Game.Watch(NoticeCommand.DUP_POINT_INIT);
        // Only sent, without a step, so Cave's transfer follows before Valley's node data can be
        // used.
        Game.SendToGame(new TransferSceneRsp { sceneId = Valley });
        maps.Enter(Cave);
        Assert.Single(Game.Commands);
        Assert.Equal(new Vector3(2, 0, 0), StaticModuleFunc.GetMissionPos(1));
    }

    [Fact]
    public void Refusal_keeps_the_current_map()
    {
        maps.Enter(Valley);
        Game.Watch(NoticeCommand.TRANSFER_SCENE_FAIL);
        maps.Receive(new TransferSceneRsp { sceneId = Cave, errCode = 9 });
        Game.Step();
        // Cave forbids riding. That RideForbit is still false shows that none of the refused map's
        // rules were taken over.
        Assert.True(Level is { IsRunning: true, CurrentDupID: Valley, RideForbit: false });
        Assert.Single(Game.Commands);
        Assert.Contains("[地图]地图切换失败!(error:9) 当前地图ID:1001 目标地图Id:2001 ", Game.Stage.Errors);
    }

    [Fact]
    public void Requests_are_throttled_until_the_interval_passes_or_a_map_starts()
    {
        maps.Enter(Valley);
        // Neither a map without a row nor one of an unsupported type sends a request or uses up
        // the interval, as Cave's request right after them still goes out.
        Level.TryChangeToLevel(77);
        Level.TryChangeToLevel(Unrunnable);
        StaticModuleFunc.EnterDung(Cave);
        // Comes too soon after Cave and is dropped, not postponed: it is still missing 0.6 seconds
        // later.
        StaticModuleFunc.EnterDung(Arena);
        Game.Step(0.6);
        Assert.Equal([Cave], maps.Sent<TransferSceneReq>().Select(static request => request.sceneId));

        // The 0.6 seconds that have passed are less than 1000 milliseconds but more than 500.
        Assert.False(Level.CanTransferScene(false, 1000));
        Assert.True(Level.CanTransferScene(false, 500) && Level.CanTransferScene(true, 500));
        Assert.Equal(500, Config.transferSceneTime);
        maps.Receive(new WaitForStartRsp());
        Assert.True(Level.CanTransferScene(false, 500));
    }

    [Theory]
    [InlineData("no row", "77在副本数据中找不到")]
    [InlineData("unsupported type", "Map 5001 has the unsupported type 5")]
    [InlineData("no bundle", NoNodes)]
    [InlineData("broken record", NoNodes)]
    [InlineData("other asset", NoNodes)]
    [InlineData("no scene", "scene/info/")]
    [InlineData("player", "Ignored actor 1")]
    public void Unplayable_map_returns_to_the_login_with_a_message(string fault, string error)
    {
        maps.Enter(Valley);
        Faults[fault](maps);
        Game.Step(1);
        AssertBackAtLogin();
        Assert.Contains(Game.Stage.Errors, line => line.Contains(error));
    }

    [Theory]
    [InlineData(9, "text 310040")] // The code has no text.
    [InlineData(7, "text 77")]
    public void Refused_first_map_ends_the_waiting_screen_and_gives_the_reason(int errCode, string message)
    {
        var row = new TableDataReq();
        row.SetUIntData("text", 77);
        // Only code 7 has a text row. Code 9 finds nothing and falls back to the general message.
        Shared.Of<ScriptTables>().Rows = (table, id) => table == 3 && id == 7 ? [row] : [];
        maps.Receive(new EnterGameRsp());
        Assert.True(IsLoadingShown);
        Game.Watch(NoticeCommand.TRANSFER_SCENE_FAIL);
        maps.Receive(new TransferSceneRsp { sceneId = Valley, errCode = errCode });
        Assert.Single(Game.Commands);
        Game.Step(1);
        AssertBackAtLogin(message);
    }

    [Fact]
    public void Map_that_failed_is_loaded_afresh_after_signing_in_again()
    {
        Faults["no bundle"](maps);
        AssertBackAtLogin();
        // Repairs the node file. The later Enter succeeds only if nothing of the failed load is
        // reused.
        maps.SetNodes(Cave, "");
        // A transfer of the ended session would never get its start signal.
        maps.Receive(new TransferSceneRsp { sceneId = Valley });
        Assert.NotEqual(Valley, LevelManager.Instance.CurrentDupID);
        Game.Connect();
        maps.Receive(new EnterGameRsp());
        maps.Enter(Cave);
    }

    [Fact]
    public void Stays_leave_no_handlers_or_asset_references_behind()
    {
        maps.Enter(Valley);
        // Counted in Valley, and the tour below ends in Valley again, so the same kind of stay is
        // compared.
        var handlers = RegisteredHandlers.Network.Count;
        foreach (var map in (int[])[Cave, Arena, Locked, Cave, Valley]) maps.Enter(map);
        Assert.Equal(handlers, RegisteredHandlers.Network.Count);
        Assert.Null(ScriptableObjLab.Instance.GetResLoader("dup/info/map2001.bndl"));
    }

    [Theory]
    [InlineData(1024, 1)]
    [InlineData(1025, 2)]
    public void Long_backlog_after_a_pause_reconnects(int backlog, int connections)
    {
        maps.Enter(Valley);
        for (var i = 0; i < backlog; i++) Game.SendToGame(EProtocol.ServerStopRsp);
        // Runs the network without stepping the game, so the messages pile up unhandled as they do
        // during a pause.
        Game.Network.RunUntil(Game.Network.Now + 0.1);
        Level.InOrOutBackground(isGoToToFront: true);
        Game.Step();
        // A backlog of 1024 is still worked off on the first connection; one message more opens a
        // second.
        Assert.Equal(connections, Game.Links.Count);
    }

    [Fact]
    public void Role_record_is_stored_before_scripts_are_notified()
    {
        var user = UserDataManager.Instance;
        object? received = null;
        // Reads the user data inside the handler. Values stored after the notification would be
        // missing here.
        NotificationManager.Instance.AddCommand(
            NoticeCommand.ROLE_INIT, _ => received = (user.DBID, user.NickName, user.PartnerName, user.Level, user.Exp));
        maps.Receive(new RoleInitRsp { id = 7, nick = "Mira", nickName = "Tao", level = 3, exp = 40 });
        Assert.Equal((7L, "Mira", "Tao", 3, 40L), received);
    }

    /// <summary>
    /// The bytes are made once for the class, but the file is installed when the case runs, because
    /// each test has its own stage.
    /// </summary>
    static Action<MapStage> LoadCaveFrom(byte[] nodeFile) => stage =>
    {
        stage.SetNodeFile(Cave, nodeFile);
        stage.Load(Cave);
    };

    void AssertBackAtLogin(string message = "text 310040")
    {
        // One assertion over a chain of alternatives: a single one that still holds, such as an
        // open connection, fails it.
        Assert.False(IsLoadingShown || Level.IsRunning || Level.BeingChangeDup || NetworkManager.Instance.IsConnect);
        Assert.Equal(message, MsgBoxManager.Instance.Request?.content);
    }
}
