/*
 * Tests the routes that RCNavmeshAgent makes for one actor and the move requests it sends to the
 * server about them. The constructor puts the actor into the move state and hands the field mesh
 * to the manager, as both are needed for a report. A test then calls GeneratePath one or more
 * times and reads the outcome with ReportedGoals, which steps the game and decodes what was sent.
 * Some tests turn the actor into a monster or another player first.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Navigation;
using Vorn.Net;

namespace Vorn.Game.Tests;

public sealed class NavmeshAgentTests : IDisposable
{
    /// <summary>
    /// The two places lie on opposite sides of the rock, so that the straight line between them is
    /// blocked.
    /// </summary>
    static readonly Vector3 Start = new(0, 1, -8), BehindRock = new(0, 1, 8);

    readonly ConnectedGame game = new();
    readonly Actor actor =
        new(7) { ActData = new OnLinePlayerData(7) { MoveSpeed = 5 }, Pos = Start, IsUnderPlayControl = true };
    readonly RCNavmeshAgent agent;

    public NavmeshAgentTests()
    {
        // An idle actor reports nothing, so the move state has to be entered before any path is
        // made.
        MotionContent.GiveModel(actor).ChangeCharactorState(ECharactorStateECont.MoveState, 0, isForce: false);
        agent = new RCNavmeshAgent(actor);
        NavmeshManager.Instance.NavFinish("field", new NavmeshVOData { serializer = NavmeshManagerTests.Field });
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void Each_corner_of_a_path_is_reported_once()
    {
        agent.GeneratePath(Start, BehindRock);
        // The same path is asked for twice, and the second request must add no reports. The copy
        // keeps the corners, which are dequeued next.
        var corners = agent.GeneratePath(Start, BehindRock).ToArray();
        var finished = corners.Select(_ => agent.Dequeue()).ToArray();

        Assert.True(agent.IsMultiWaypoint && corners.Length > 1);
        // Dequeue first returns true with the last corner, which marks the end of the route.
        Assert.Equal(corners.Length - 1, Array.IndexOf(finished, true));
        Assert.Equal(corners, ReportedGoals());
        Assert.Equal(Vector3.Zero, agent.NextPos);
    }

    [Theory]
    [InlineData(0.5, 30, 1)]
    [InlineData(0.5, 50, 2)]
    [InlineData(0.9, 0, 2)]
    public void Short_steps_are_reported_after_a_turn_or_a_pause(double seconds, float turn, int reports)
    {
        Assert.Single(agent.GeneratePath(Start, Start + new Vector3(0, 2, 1)));
        game.Step(seconds);
        agent.GeneratePath(Start, Start + Vector3.Transform(Vector3.UnitZ, Rotation.FromYaw(turn)));

        var goals = ReportedGoals();
        Assert.False(agent.IsMultiWaypoint);
        Assert.Equal(reports, goals.Count);
        // The step of one unit is reported as a goal 5 units ahead in the same direction, and its
        // height of 2 is left out.
        Assert.True(goals[0].Near(Start + new Vector3(0, 0, 5)));
    }

    [Theory]
    [InlineData("stop", 2)]
    [InlineData("other leg", 3)]
    public void Step_in_the_same_direction_is_reported_at_once_after(string interruption, int reports)
    {
        agent.GeneratePath(Start, Start + Vector3.UnitZ);
        if (interruption == "stop") agent.SetIdlePos(Start);
        // This leg of 2 units is reported itself, which is why this case expects three reports and
        // the stop only two.
        if (interruption == "other leg") agent.GeneratePath(Start, Start + (2 * Vector3.UnitX));
        agent.GeneratePath(Start, Start + Vector3.UnitZ);
        Assert.Equal(reports, ReportedGoals().Count);
    }

    [Fact]
    public void Leg_is_reported_again_after_a_short_step()
    {
        agent.GeneratePath(Start, Start + (2 * Vector3.UnitX));
        agent.GeneratePath(Start, Start + Vector3.UnitZ);
        // Equal to the first leg, but the short step in between has sent the server elsewhere, so
        // it must be told again.
        agent.GeneratePath(Start, Start + (2 * Vector3.UnitX));
        Assert.Equal(3, ReportedGoals().Count);
    }

    [Fact]
    public void Steering_into_a_wall_is_reported_once()
    {
        agent.GeneratePath(Start, Start + Vector3.UnitZ);
        for (var frame = 0; frame < 10; frame++) agent.GeneratePath(Start, Start + (0.01f * Vector3.UnitX));
        // The first step is reported as 5 units ahead. The ten steps of 0.01 hardly move, so they
        // give one report with Start as its goal.
        Assert.Equal([Start + (5 * Vector3.UnitZ), Start], ReportedGoals());
    }

    [Theory]
    [InlineData("teleporting")]
    [InlineData("idle")]
    [InlineData("stopped there")]
    [InlineData("no path")]
    public void Nothing_is_reported_when(string situation)
    {
        // The field ends at 10, so an offset of 50 has no path, while 3 is an ordinary leg.
        var goal = Start + new Vector3(situation == "no path" ? 50 : 3, 0, 0);
        actor.IsTelePort = situation == "teleporting";
        if (situation == "idle") actor.ActStateControl!.StartLoop();
        if (situation == "stopped there") agent.SetIdlePos(goal);

        agent.GeneratePath(Start, goal);

        Assert.Empty(ReportedGoals());
    }

    [Fact]
    public void Monster_walks_straight_and_reports_nothing()
    {
        actor.IsUnderPlayControl = false;
        actor.ActData = new OnLineMonsterData(7, null);

        // A monster gets just the two ends, straight through the rock.
        Assert.Equal([Start, BehindRock], agent.GeneratePath(Start, BehindRock));
        agent.ResetPeakPos(Vector3.One);
        Assert.Equal([Vector3.One, BehindRock], agent.Path);
        Assert.Empty(ReportedGoals());
    }

    [Fact]
    public void Other_player_walks_around_the_end_of_a_wall_even_for_a_short_step()
    {
        actor.IsUnderPlayControl = false;
        // The baker's point.Y is the world's Z. The wall is a strip without ground around x 0 for
        // negative z, so its free end is at z 0.
        var wall = NavMeshBaker.Bake(new(-5, -5, 10, 10), static point => Math.Abs(point.X) < 0.2f && point.Y < 0 ? null : 1);
        NavmeshManager.Instance.NavFinish("wall", new NavmeshVOData { serializer = wall! });
        var (left, right) = (new Vector3(-0.5f, 1, -1), new Vector3(0.5f, 1, -1));

        var route = agent.GeneratePath(left, right).ToArray();

        // The ends are one unit apart, but the first corner must lie near the end of the wall and
        // not on the direct line.
        Assert.InRange(route[0].Z, -0.1, 1);
        Assert.InRange(Vector3.Distance(route[^1], right), 0, 0.1);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void New_route_replaces_the_old_one_without_garbage(bool followsMesh)
    {
        actor.IsUnderPlayControl = false;
        if (!followsMesh) actor.ActData = new OnLineMonsterData(7, null);
        // The first route lets the agent's buffers grow, so that the second, measured one can
        // reuse them.
        var route = agent.GeneratePath(Start, BehindRock).ToArray();

        var before = GC.GetAllocatedBytesForCurrentThread();
        agent.GeneratePath(Start, BehindRock);

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
        Assert.Equal(route, agent.Path);
    }

    [Fact]
    public void Position_off_the_mesh_does_not_jump_to_an_earlier_search_result()
    {
        var outside = new Vector3(50, 1, 0);

        Assert.Equal(Start, agent.GetPosOnNav(Start with { Y = 3 }, useClamp: false));
        // The query before has left a found point behind. A position without a mesh below it must
        // come back unchanged and not as that point.
        Assert.Equal(outside, agent.GetPosOnNav(outside, useClamp: false));
    }

    /// <summary>
    /// Returns the goals of all move requests sent since the test began, in order. It steps the
    /// game first so that waiting packets go out.
    /// </summary>
    List<Vector3> ReportedGoals()
    {
        game.Step();
        var requests = game.Sent.Where(static sent => sent.Id == EProtocol.StartMoveReq)
            .Select(static sent => ProtobufTool.PDeserialize<StartMoveReq>(sent.Packet[6..])).ToList();
        // Holds for all callers because their reported paths start at Start, by actor 7.
        Assert.All(requests, static move => Assert.Equal((7u, Start.Z), (move.uid, move.pos!.z)));
        return requests.ConvertAll(static move => ProtobufTool.ChangePVector3ToVector3(move.des!));
    }
}
