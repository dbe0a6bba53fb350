/*
 * Checks how players change place: by portal, scene change, teleport, reconnection and switching
 * lines. The tests share a pattern: a RecordingClient sends a request, confirms with
 * WaitForStartReq where it has to load a map, and stage.Wait runs the ticks that fill its view.
 * AssertAt then compares the last scene and entry messages with the positions that TestWorld
 * defines. xUnit creates a new instance for each test, so no test sees another's stage.
 */
using System.Numerics;
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class TravelTests : IDisposable
{
    readonly MapStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public async Task Portal_works_only_nearby_and_leads_into_a_dungeon_of_ones_own()
    {
        var (mira, bo) = (await stage.Join("Mira"), await stage.Join("Bo"));
        // The player still stands at x = 1, which is 11 m from the portal. The request is refused,
        // and the last scene message is the one from joining.
        mira.Request(new TransPortalReq { portalId = 20 });
        Assert.Equal((1, TestWorld.Field), (mira.Last<TransPortalRsp>().errCode, mira.Last<TransferSceneRsp>().sceneId));

        foreach (var client in new[] { mira, bo })
        {
            client.Walk(client.Character.Position, new Vector3(-10, 0, 1));
            stage.Wait(2);
            client.Request(new TransPortalReq { portalId = 20 });
            client.Request(new WaitForStartReq());
            stage.Wait(0.1);
            Assert.Equal(TestWorld.Dungeon, client.Last<TransferSceneRsp>().sceneId);
        }
        // Each sees two monsters and one collectable. With a shared dungeon the same ids would
        // turn up in both views, and the players would see each other.
        Assert.Equal((3, 3), (mira.InView.Count, bo.InView.Count));
        Assert.Empty(mira.InView.Intersect(bo.InView));

        mira.Request(new LeaveBattleReq());
        // The way out leads to the field's point 11, the target of the dungeon's own portal, and
        // not to the spot where the player went in.
        AssertAt(mira, TestWorld.Field, -10, 5);
    }

    [Theory]
    [InlineData(TestWorld.ClosedMap)]
    [InlineData(999)]
    public async Task Closed_or_unknown_map_is_refused(int map)
    {
        var client = await stage.Join("Mira");
        client.Request(new TransferSceneReq { sceneId = map });
        Assert.Equal(1, client.Last<TransferSceneRsp>().errCode);
        Assert.Equal(TestWorld.Field, client.Character.Map.Id);
    }

    [Fact]
    public async Task Every_teleport_ends_with_a_position()
    {
        // The rows run in order on one client, so each starts where the last one ended. The
        // unknown point 77 and the closed map leave the player at (30, 0, 1), yet still answer
        // with a position. The NPC stands at z = 5 and faces south, so the player ends 1.5 m in
        // front of it, at z = 3.5.
        var client = await stage.Join("Mira");
        (Protocol.Message Request, Vector3 End)[] teleports =
        [
            (new TeleportReq { pointId = 1, dupId = TestWorld.Field }, new(30, 0, 1)),
            (new TeleportReq { pointId = 77 }, new(30, 0, 1)),
            (new TeleportReq { pointId = 10, dupId = TestWorld.ClosedMap }, new(30, 0, 1)),
            (new TeleportNpcReq { npcId = 1 }, new(5, 0, 3.5f)),
            (new TeleportReq { pointId = 50, dupId = TestWorld.Dungeon }, new(8, 0, 8)),
        ];
        foreach (var (request, end) in teleports)
        {
            client.Received.Clear();
            client.Request(request);
            // After a change of scene the client has to report that it has loaded; the single
            // position message is counted over both requests.
            if (client.All<TransferSceneRsp>().Count > 0) client.Request(new WaitForStartReq());
            Assert.Equal(0, end.DistanceTo(Assert.Single(client.All<TeleportPosRsp>()).pos.ToVector()), 0.01);
            // Stopping at the reported position must bring no SetIdleRsp, which shows that the
            // server has the character at the same place.
            client.Stop(end);
            Assert.Empty(client.All<SetIdleRsp>());
        }
    }

    [Fact]
    public async Task Reconnect_returns_to_the_same_dungeon_but_role_selection_ends_it()
    {
        var before = await stage.Join("Mira");
        before.Request(new TransferSceneReq { sceneId = TestWorld.Dungeon });
        before.Request(new WaitForStartReq());
        before.Walk(before.Character.Position, new Vector3(-20, 0, 2));
        stage.Wait(1);
        stage.Server.Core.Sessions.Detach(before);
        // The walk began at x = 2 and covered 5 m in one second. Detaching has to halt it at x =
        // -3, or these five seconds would carry the character on to x = -20.
        stage.Wait(5);

        var after = new RecordingClient(stage.Server, "Mira");
        after.Request(new ReconnectReq { session = before.Last<AuthRsp>().session });
        AssertAt(after, TestWorld.Dungeon, -3, 2);
        // Equal entity ids prove that this is the same dungeon and not a fresh copy.
        Assert.Equal(before.InView.Order(), after.InView.Order());

        after.Request(new RoleListReq());
        // Without this, AssertAt could find the messages of the reconnection instead of those of
        // the new entry.
        after.Received.Clear();
        after.Request(new SelectRoleReq { id = before.Last<CreateRoleRsp>().roleId });
        AssertAt(after, TestWorld.Field, -10, 5);
    }

    [Fact]
    public async Task Lines_separate_players_and_are_no_escape_from_a_fight()
    {
        var (mira, bo) = (await stage.Join("Mira"), await stage.Join("Bo"));
        var monster = stage.Spawn(7, bo, east: 2);
        stage.Hurt(monster, bo.Character, 1);
        // Bo is refused because the monster has just hurt him. For Mira, 0 and 3 are out of range
        // and 1 is the line she is already on.
        foreach (var (client, line) in new[] { (bo, 2), (mira, 0), (mira, 1), (mira, 3) })
        {
            client.Request(new SwitchLineReq { index = line });
            Assert.Equal(1, client.Last<SwitchLineRsp>().errCode);
        }

        mira.Request(new SwitchLineReq { index = 2 });
        mira.Request(new WaitForStartReq());
        mira.Request(new GetDupLineReq { dupId = TestWorld.Field });
        stage.Wait(0.1);
        AssertAt(mira, TestWorld.Field, 1, 1);
        // The value is the number of the new line. Her position stays as it was, and each line now
        // holds one player.
        Assert.Equal(2, Assert.Single(mira.Last<DupPropInitRsp>().prop!.playCount).value);
        Assert.Equal([(1, 1), (2, 1)], mira.Last<GetDupLineRsp>().lines.Select(static line => (line.index, line.playerNum)));
        Assert.Empty(mira.InView);
        Assert.Equal([monster.Uid], bo.InView);
    }

    /// <summary>
    /// Judges by the last messages the client received and not by the server's state, so the entry
    /// must already have been sent when this is called.
    /// </summary>
    static void AssertAt(RecordingClient client, int map, float x, float z)
    {
        Assert.Equal(map, client.Last<TransferSceneRsp>().sceneId);
        Assert.Equal(0, new Vector3(x, 0, z).DistanceTo(client.Last<EnterDupRsp>().role!.pos.ToVector()), 0.01);
    }
}
