/*
 * Runs clients against the server and compares what the two sides hold: who sees whom, what
 * remains after many map changes, and where actors stand. Server state comes from stage.Server and
 * the map's entities, client state from the static managers. With two clients, those managers must
 * be read through the client's own Run or Get. The tests let the stage run before they compare,
 * because messages and movement need time to arrive.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Server;
using Vorn.UI;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>Real clients against the real server, stepped together.</summary>
public sealed class SharedWorldTests
{
    const int FirstBornPoint = 10;

    [Fact]
    public void Map_changes_and_cut_connections_double_nobody_and_leak_nothing()
    {
        const int Rounds = 10;
        // Wandering creatures would make two censuses differ for reasons other than a leak.
        using var stage = new WorldStage(static settings => settings with { CreaturesWander = false });
        var (mira, bo) = (stage.Join("Mira"), stage.Join("Bo", career: 2));
        // Creates the canvas of notices. Otherwise the first notice, that of a lower display level, does so between two censuses.
        mira.Run(static () => WarningTextManager.Instance.Show("Welcome"));
        bo.Run(static () => WarningTextManager.Instance.Show("Welcome"));
        // The baseline for each client and map. The first census under a key is stored, and a
        // later one is compared with it.
        var secondVisits = new Dictionary<(string Name, int Map), Census>();
        var growth = new List<string>();
        AssertEachSeesTheOther();

        for (var round = 0; round < Rounds; round++)
        {
            bo.ChangeMap(Cave);
            bo.SkipStory();
            stage.Wait(0.5);
            Assert.DoesNotContain("Bo", PlayersSeenBy(mira));
            // Bo's second visit to the cave falls in round 1, but his second to the valley in
            // round 0, as he joined there. The last census of both is in round 9.
            if (round is 1 or Rounds - 1) TakeCensus(bo, "Bo", Cave);
            bo.ChangeMap(Valley);
            // Puts Bo at the same point after each return, so that the valley censuses are taken
            // from one place.
            bo.Await<TeleportPosRsp>(() => bo.Send(new TeleportReq { pointId = FirstBornPoint }));
            if (round is 0 or Rounds - 1)
            {
                TakeCensus(bo, "Bo", Valley);
                TakeCensus(mira, "Mira", Valley);
            }
            // Mira is cut in rounds 0, 2 and 4, Bo in 1 and 3. The server notices the cuts of
            // rounds 0 to 2, and rounds 5 to 9 run without one.
            if (round < 5) (round % 2 == 0 ? mira : bo).CutAndReconnect(serverNotices: round < 3);
            AssertEachSeesTheOther();
        }
        Assert.Empty(mira.Errors.Concat(bo.Errors));
        Assert.True(growth.Count == 0, string.Join('\n', growth));

        void TakeCensus(GameClient client, string name, int map)
        {
            // Lets the scenery finish streaming in and the effects of the arrival end.
            stage.Wait(5);
            var census = Census.Take(stage, client);
            if (secondVisits.TryAdd((name, map), census)) return;
            growth.AddRange(census.GrowthSince(secondVisits[(name, map)]).Select(line => $"{name} on map {map}: {line}"));
        }

        void AssertEachSeesTheOther()
        {
            stage.Wait(1);
            Assert.Single(PlayersSeenBy(mira), "Bo");
            Assert.Single(PlayersSeenBy(bo), "Mira");
        }
    }

    [Fact]
    public void Client_that_jumps_is_put_back()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        stage.Wait(1);
        var (player, far) = (ActorManager.Instance.Player!, stage.Server.Player("Mira").Visit!.Map.Data.Nodes.Points[0].Position);
        var start = player.Pos;

        // Moves the actor on the client alone and then reports the place as if it had walked
        // there, so the server has to send it back.
        player.Pos = far;
        client.Send(new StopMoveReq { pos = far.ToMessage() });
        stage.Wait(0.5);

        Assert.InRange(Vector3.Distance(start, player.Pos), 0, 0.1f);
    }

    [Fact]
    public void Beasts_and_bots_stay_on_the_mesh_and_near_where_the_server_has_them()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        var map = stage.Server.Player("Mira").Visit!.Map;
        var lastSeenWalking = new Dictionary<Creature, double>();
        for (var look = 0; look < 600; look++)
        {
            stage.Wait(0.1);
            foreach (var creature in map.Entities.OfType<Creature>())
            {
                if (ActorManager.Instance.GetActorByUID(creature.Uid) is not { } actor) continue;
                if (creature.IsMoving) lastSeenWalking[creature] = map.Now;
                // A creature not yet seen walking counts from time 0. One that stopped less than 2
                // s ago is still given a walker's tolerance, as its actor may be catching up.
                var isResting = map.Now - lastSeenWalking.GetValueOrDefault(creature) > 2;
                // A walker may trail by 0.3 s of its way, which is 1.2 m at 4 m/s.
                var (lag, allowed) = (creature.Position.DistanceTo(actor.Pos), isResting ? 0.5f : 0.3f * creature.Speed);
                Assert.True(!actor.IsEntityCreated || lag <= allowed, $"{creature} at {creature.Speed} m/s trails by {lag} m.");
                // A walker trails a little and heads straight for the next corner, so it may cut the one before.
                Assert.InRange(Vector3.Distance(actor.Pos, map.Ground.Nearest(actor.Pos)!.Value), 0, isResting ? 0.1f : 1);
            }
        }
        // The loop would also pass if nothing moved, so one walker of each kind is required.
        Assert.Contains(lastSeenWalking.Keys, static creature => creature is Bot);
        Assert.Contains(lastSeenWalking.Keys, static creature => creature is Monster);
        Assert.Empty(client.Errors);
    }

    static List<string> PlayersSeenBy(GameClient client) => client.Get(static () =>
        ActorManager.Instance.GetActorsByType(EActorType.OnLinePlayer)
            ?.Select(static actor => actor.ActData.NickName ?? "").ToList() ?? []);
}
