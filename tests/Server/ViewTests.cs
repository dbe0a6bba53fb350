/*
 * Checks what the server shows to a client: which actors are in view, how many messages it gets,
 * and what it learns after loading late. Tests move characters or bots on a MapStage, let ticks
 * pass with Wait, and read InView and the received messages of a RecordingClient. Each test
 * creates its own stage, since the number of bots differs. Outcomes are exact because the stage
 * runs on seeded random numbers and a clock that the test moves.
 */
using System.Numerics;
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class ViewTests
{
    [Fact]
    public async Task Actors_enter_at_22_m_and_leave_at_26_m()
    {
        using var stage = new MapStage();
        var (watcher, other) = (await stage.Join("Mira"), await stage.Join("Bo"));
        // Neither this player of another realm nor the one still loading may ever appear in the
        // view checked below.
        await stage.Join("Elsewhere", realm: 2);
        await stage.Join("Loading", loads: false);

        // The gap between the two limits prevents flicker at the edge. At 25 m the actor stays
        // because it was in view already, while at 23 m it stays out because it had left at 27 m.
        foreach (var (distance, isSeen) in new[] { (1, true), (25, true), (27, false), (23, false), (21, true) })
        {
            // Moves west from x = 1, where the field is open down to x = -40.
            other.Character.TeleportTo(watcher.Character.Position - new Vector3(distance, 0, 0));
            stage.Wait(0.1);
            Assert.Equal(isSeen ? [other.Character.Uid] : [], watcher.InView);
        }
        stage.Server.Core.Sessions.Detach(other);
        stage.Wait(0.1);
        Assert.Empty(watcher.InView);
    }

    [Fact]
    public async Task Crowd_stays_within_the_view_limit_and_the_message_budget()
    {
        using var stage = new MapStage(bots: 60);
        var watcher = await stage.Join("Mira");
        var crowd = watcher.Character.Map.Entities.OfType<Bot>().ToList();
        // Without their brains the bots walk only when the loop below tells them to.
        crowd.ForEach(static bot => bot.Brain = null);
        stage.Wait(1);
        watcher.Received.Clear();

        // Every bot changes its mind in every tick.
        for (var tick = 0; tick < 50; tick++)
        {
            crowd.ForEach(bot => bot.WalkTo(bot.Position + new Vector3(0, 0, tick % 2 == 0 ? 1 : -1)));
            stage.Wait(0.1);
        }

        Assert.Equal(30, watcher.InView.Distinct().Count());
        // With 60 bots turning 50 times there is more to tell than the budget allows. The lower
        // bound shows that the budget is used in full, the upper one that only a single burst
        // comes on top.
        Assert.InRange(watcher.Received.Count, 50 * Outbox.MessagesPerTick, (50 * Outbox.MessagesPerTick) + Outbox.Burst);
        // No bot in view may be starved by the budget: each must have had at least one of its
        // walks reported.
        Assert.Empty(watcher.InView.Except(watcher.All<StartMoveRsp>().Select(static walk => walk.uid)));
    }

    [Fact]
    public async Task Loading_client_gets_motions_and_active_nodes_only_once_it_has_started()
    {
        using var stage = new MapStage();
        var (walker, late) = (await stage.Join("Mira"), await stage.Join("Bo", loads: false));
        var map = walker.Character.Map;
        map.ActivateNode(40);
        map.ActivateNode(41);
        map.FinishNode(40);
        walker.Character.WalkTo(new Vector3(-15, 0, 1));
        stage.Wait(1);
        // The view is sent while the client loads, but neither the walk nor the nodes may follow
        // yet.
        Assert.Equal(EProtocol.EnterViewRsp, late.Received[^1].Id);

        late.Request(new WaitForStartReq());
        stage.Wait(0.3);

        // Node 40 was finished before the client started, so only 41 is still worth reporting.
        Assert.Equal(41, Assert.Single(late.All<DupActiveNodeRsp>()).nodeId);
        // The message gives the place the walker has reached and not where it set out: 1.3 s at 5
        // m/s from x = 1 is x = -5.5.
        Assert.Equal(-5.5, Assert.Single(late.All<StartMoveRsp>()).pos!.x, 0.01);
        Assert.Equal(40, Assert.Single(walker.All<DupFinishNodeRsp>()).nodeId);
    }

    [Fact]
    public async Task Monsters_wander_repeatably_within_their_spawn_and_are_replaced()
    {
        var (first, second) = (await Watch(), await Watch());
        Assert.Equal(first, second);
        Assert.InRange(first.Count, 10, 60);
        // The spawn has a radius of 5 m around (8, 0, 8); the check allows one more.
        Assert.All(first, static corner => Assert.InRange(corner.DistanceTo(new Vector3(8, 0, 8)), 0, 6));

        static async Task<List<Vector3>> Watch()
        {
            using var stage = new MapStage();
            var watcher = await stage.Join("Mira");
            watcher.Request(new TransferSceneReq { sceneId = TestWorld.Dungeon });
            watcher.Request(new WaitForStartReq());
            var map = watcher.Character.Map;
            // Of the three entities one is taken away. It must still be missing after 9 s and be
            // replaced by the time 60 s have passed.
            map.Remove(map.Entities[0]);
            stage.Wait(9);
            Assert.Equal(2, watcher.InView.Count);
            stage.Wait(51);
            Assert.Equal(3, watcher.InView.Count);
            return watcher.All<StartMoveRsp>().ConvertAll(static walk => walk.des.ToVector());
        }
    }
}
