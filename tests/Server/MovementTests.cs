/*
 * Checks which reported moves the server accepts, shortens or puts back, and what the other
 * players are told. Most tests join a mover and a watcher, report moves at chosen times, and then
 * read both recordings. A refused move shows as SetIdleRsp at the mover, an accepted one as
 * StartMoveRsp or SyncRushRsp at the watcher. A walker covers 5 units per second and a rush 12,
 * and the waits are derived from these speeds.
 */
using System.Numerics;
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class MovementTests : IDisposable
{
    /// <summary>
    /// Where a newly joined role stands; moves reported from elsewhere need time to get there
    /// first.
    /// </summary>
    static readonly Vector3 Born = new(1, 0, 1);

    readonly MapStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public async Task Moves_are_relayed_to_the_others_under_the_senders_uid()
    {
        var (mover, watcher) = (await stage.Join("Mira"), await stage.Join("Bo"));
        stage.Wait(0.1);
        var goal = new Vector3(-19, 0, 1);
        // Carries the uid of the watcher on purpose: the server has to go by the connection.
        mover.Request(new StartMoveReq { uid = watcher.Character.Uid, pos = Born.ToMessage(), des = goal.ToMessage() });
        stage.Wait(2);
        // Two seconds at 5 units per second lead from x = 1 to x = -9, half of the way.
        Assert.Equal(-9, mover.Character.Position.X, 0.01);
        stage.Wait(2);
        mover.Stop(goal);
        stage.Wait(0.1);

        var walk = Assert.Single(watcher.All<StartMoveRsp>());
        Assert.Equal(mover.Character.Uid, walk.uid);
        Assert.Equal(0, goal.DistanceTo(walk.des.ToVector()), 0.01);
        Assert.Equal(0, goal.DistanceTo(Assert.Single(watcher.All<StopMoveRsp>()).pos.ToVector()), 0.01);
        Assert.Empty(mover.All<StartMoveRsp>());
        Assert.Empty(stage.Server.Log);
    }

    [Theory]
    [InlineData(-20, 0, 1, -20)] // too far, however long the role has stood
    [InlineData(11, 0, 1, 11)] // near, but behind the wall
    [InlineData(10, 0, 1, 10)] // inside the wall
    [InlineData(8, 3, 1, 8)] // in the air
    [InlineData(float.NaN, 0, 1, 8)]
    [InlineData(8, float.NaN, 1, 8)]
    [InlineData(8, 0, 1, float.NaN)]
    [InlineData(8, 0, 1, float.PositiveInfinity)]
    public async Task Impossible_move_is_put_back(float x, float y, float z, float goalX)
    {
        var (mover, watcher) = (await stage.Join("Mira"), await stage.Join("Bo"));
        var start = new Vector3(8, 0, 1);
        stage.Wait(2);
        mover.Stop(start);
        // A minute would be ample for the 28 units from x = 8 to x = -20, which take 5.6 seconds.
        // Time spent standing must not add up to such a leap.
        stage.Wait(60);

        mover.Walk(new Vector3(x, y, z), new Vector3(goalX, 0, 1));
        stage.Wait(1);

        // The mover is sent back to the last accepted position, not to the reported one.
        Assert.Equal(0, start.DistanceTo(Assert.Single(mover.All<SetIdleRsp>()).pos.ToVector()), 0.01);
        Assert.Empty(watcher.All<StartMoveRsp>());
        Assert.Contains("put back", Assert.Single(stage.Server.Log));
    }

    /// <summary>
    /// In 4 seconds a walk covers 20 units, the reports at speed 6 claim 24 and those at speed 9
    /// claim 36. The small excess is tolerated, the large one is not.
    /// </summary>
    [Theory]
    [InlineData(6, false)]
    [InlineData(9, true)]
    public async Task Frequent_reports_gain_no_speed(float speed, bool isPutBack)
    {
        var mover = await stage.Join("Mira");
        for (var tick = 1; tick <= 40; tick++)
        {
            stage.Wait(0.1);
            // Measured from the birthplace rather than from the last report: at speed 6, tick 10
            // is at x = -5.
            var position = Born - new Vector3(speed * tick / 10, 0, 0);
            mover.Walk(position, position - new Vector3(5, 0, 0));
        }
        Assert.Equal(isPutBack, mover.All<SetIdleRsp>().Count > 0);
    }

    [Fact]
    public async Task Steering_into_a_wall_is_relayed_as_a_walk_up_to_it()
    {
        var (mover, watcher) = (await stage.Join("Mira"), await stage.Join("Bo"));
        // Long enough for the 7 units to x = 8, which take 1.4 seconds.
        stage.Wait(2);
        mover.Walk(new Vector3(8, 0, 1), new Vector3(13, 0, 1));
        stage.Wait(2);
        // The goal at x = 13 lies beyond the wall, so the relayed one is cut to just before it.
        Assert.InRange(Assert.Single(watcher.All<StartMoveRsp>()).des!.x, 8.8, 9.5);
    }

    [Fact]
    public async Task Rush_is_as_fast_as_the_career_allows()
    {
        var (mover, watcher) = (await stage.Join("Mira"), await stage.Join("Bo"));
        var goal = Born - new Vector3(14, 0, 0);
        stage.Wait(0.1);
        // Claims a speed of 500, but 12 is relayed. At 12 the 14 units take about 1.17 seconds, so
        // the stop after 1.2 is in time.
        mover.Request(new RushReq { pos = Born.ToMessage(), des = goal.ToMessage(), speed = 500 });
        stage.Wait(1.2);
        mover.Stop(goal);

        Assert.Equal(12, Assert.Single(watcher.All<SyncRushRsp>()).speed);
        Assert.Empty(mover.All<SetIdleRsp>());
    }

    [Fact]
    public async Task Rush_around_the_end_of_a_wall_is_relayed_as_a_whole()
    {
        var (mover, watcher) = (await stage.Join("Mira"), await stage.Join("Bo"));
        var (start, goal) = (new Vector3(9, 0, 9), new Vector3(11, 0, 9));
        // Moves the character on the server too, or the rush would start far from its known
        // position.
        mover.Character.Displace(start);
        stage.Wait(0.1);
        mover.Request(new RushReq { pos = start.ToMessage(), des = goal.ToMessage() });
        stage.Wait(0.6);
        mover.Stop(goal);

        Assert.Equal(0, goal.DistanceTo(Assert.Single(watcher.All<SyncRushRsp>()).des.ToVector()), 0.01);
        Assert.Empty(watcher.All<StartMoveRsp>());
        Assert.Empty(mover.All<SetIdleRsp>());
    }

    [Theory]
    [InlineData(2.5, false)] // as from one target to the next
    [InlineData(0.5, true)]
    public async Task Rushes_cannot_be_chained(double interval, bool isPutBack)
    {
        var mover = await stage.Join("Mira");
        var (from, to) = (Born, Born - new Vector3(6, 0, 0));
        // Swaps the ends after each rush, so the next one starts where the last has stopped.
        for (var rush = 0; rush < 14; rush++, (from, to) = (to, from))
        {
            mover.Request(new RushReq { pos = from.ToMessage(), des = to.ToMessage() });
            stage.Wait(0.5);
            mover.Stop(to);
            // With an interval of 0.5 no time is left here, and the rushes average 12 units per
            // second. With 2.5 they average 2.4.
            stage.Wait(interval - 0.5);
        }
        Assert.Equal(isPutBack, mover.All<SetIdleRsp>().Count > 0);
    }

    [Fact]
    public async Task Path_is_sent_corner_by_corner_and_ends_without_a_stop()
    {
        var (walker, watcher) = (await stage.Join("Mira"), await stage.Join("Bo"));
        stage.Wait(0.1);
        // Started on the server, not by a request. The goal lies behind the wall, so the path has
        // to bend.
        walker.Character.WalkTo(new Vector3(14, 0, 1));
        stage.Wait(10);

        var corners = watcher.All<StartMoveRsp>().ConvertAll(static walk => walk.des.ToVector());
        Assert.InRange(corners.Count, 3, 6);
        // A corner beyond z = 10 shows that the path leads around the end of the wall.
        Assert.Contains(corners, static corner => corner.Z > 10);
        Assert.Equal(14, corners[^1].X, 0.01);
        Assert.Empty(watcher.All<StopMoveRsp>());
    }
}
