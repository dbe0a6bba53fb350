/*
 * Moves players and monsters over a stage and checks where they end, which state they are in,
 * which callbacks ran and what the server was told. A test builds its own MotionStage, gives an
 * actor a move through MoveBy or EnqueueCommand, and then advances time with Step or StepUntil,
 * because nothing can be asserted about a move before frames have run. Expected positions are
 * written as offsets from Start, so the speed and the stepped time decide them.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.Game.Tests.MotionStage;

namespace Vorn.Game.Tests;

public sealed class MoveTests
{
    static readonly Vector3 North = new(0, 0, 5);

    [Fact]
    public void Player_walks_round_the_rock_and_reports_one_stop()
    {
        // The motion stage is built on the connected game's stage, so that the player's packets
        // end up in game.Sent.
        var game = new ConnectedGame();
        using var stage = new MotionStage(game.Stage);
        var (player, monster, goal) = (stage.AddPlayer(), stage.AddMonster(), new Vector3(-5, 1, 5));
        List<string> arrivals = [];
        monster.MoveBy(North);
        player.MoveBy(North, () => arrivals.Add("replaced"));
        stage.Step();
        // MoveBy takes a displacement, so the goal is measured from where the player stands after
        // one step. This second move replaces the first, whose callback must stay silent.
        player.MoveBy(goal - player.Pos, () => arrivals.Add("arrived"));

        stage.StepUntil(() =>
        {
            // Checked at each poll, so a path that cuts through the rock fails even if it ends at
            // the right place.
            Assert.True(player.Pos.Horizontal().Length() > 1.9f);
            return player.State() == IdleState;
        });
        // Gives a second, late stop request the time to show up before Assert.Single counts them.
        game.Step(0.5);

        player.AssertAt(goal);
        Assert.Equal(["arrived"], arrivals);
        var packet = Assert.Single(game.Sent, sent => sent.Id == EProtocol.StopMoveReq).Packet;
        // The protobuf body starts after the first six bytes of the packet.
        var stop = ProtobufTool.PDeserialize<StopMoveReq>(packet[6..]);
        Assert.Equal((player.GUID, player.Pos), (stop.uid, ProtobufTool.ChangePVector3ToVector3(stop.pos!)));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.5f)]
    public void Monster_arrives_facing_its_way_even_if_the_goal_is_above_the_mesh(float height)
    {
        using var stage = new MotionStage();
        var monster = stage.AddMonster();
        monster.MoveBy(new Vector3(3, height, 0));

        stage.Step(1);

        Assert.Equal(IdleState, monster.State());
        // The height of the goal is dropped: with 0.5 the monster still ends at Start + (3, 0, 0).
        monster.AssertAt(Start + new Vector3(3, 0, 0));
        Assert.True(monster.Trans!.Forward.AngleTo(Vector3.UnitX) < 1);
    }

    [Fact]
    public void Monster_whose_straight_way_crosses_an_obstacle_does_not_get_stuck_behind_it()
    {
        using var stage = new MotionStage();
        var monster = stage.AddMonster();
        monster.Pos = new Vector3(0, 1, -4);
        // From z -4 to z 4 along x 0, the straight line runs through the middle of the field.
        monster.MoveBy(new Vector3(0, 0, 8));

        stage.Step(2);

        monster.AssertAt(new Vector3(0, 1, 4));
    }

    [Fact]
    public void Rush_has_its_own_group_speed_and_callback()
    {
        using var stage = new MotionStage();
        var (player, arrived) = (stage.AddPlayer(), false);
        player.IsOnRider = true;
        // The command is queued directly, because a rush takes its base and displacement as they
        // are given here.
        player.EnqueueCommand(new RushMotionCommand(0) { basePos = Start, deltaPos = North, callback = () => arrived = true });

        stage.Step(0.3f);
        Assert.Equal((2, false), (player.PlayingGroup(), player.IsOnRider));
        // After 0.3 s the rush has covered 3 of its 5 units, about 10 a second. The next 0.3 s
        // would take it to 6, so it must have arrived by then.
        player.AssertAt(Start + new Vector3(0, 0, 3), tolerance: 0.2f);
        stage.Step(0.3f);
        Assert.True(arrived);
    }

    [Theory]
    [InlineData(30)]
    [InlineData(60)]
    public void Exact_about_turn_completes(float framesPerSecond)
    {
        using var stage = new MotionStage();
        var player = stage.AddPlayer();
        // The frame length is set before the move starts. Exactly opposite directions leave the
        // axis of the turn undefined, which is where an interpolated turn can stall.
        stage.Game.App.Clock.FixedDelta = 1 / framesPerSecond;
        player.MoveBy(-Vector3.UnitZ);

        stage.Step(0.2f);

        Assert.True(player.Trans!.Forward.AngleTo(-Vector3.UnitZ) < 1);
    }

    [Fact]
    public void Move_without_a_base_keeps_the_facing_and_never_ends()
    {
        using var stage = new MotionStage();
        var monster = stage.AddMonster();
        // No basePos is given, so the command has no place to count deltaPos from. The callback
        // fails the test if the move ever reports an arrival.
        monster.EnqueueCommand(new MoveMotionCommand(0) { deltaPos = North, callback = () => Assert.Fail("No arrival.") });

        stage.Step(2);

        Assert.Equal((MoveState, Vector3.UnitZ), (monster.State(), monster.Trans!.Forward));
        monster.AssertAt(Start);
    }

    [Fact]
    public void Move_that_waits_in_the_queue_survives_the_end_of_the_previous_move()
    {
        using var stage = new MotionStage();
        var monster = stage.AddMonster();
        monster.MoveBy(North);
        // Waits for the position and not for the state, so that the next MoveBy comes while the
        // first move has yet to end.
        stage.StepUntil(() => monster.Pos.Near(Start + North));

        monster.MoveBy(North);
        // In a crowd, several frames pass until it is this actor's turn.
        stage.Game.Step(frames: 3);
        stage.Step(0.5f);

        Assert.Equal((MoveState, 0), (monster.State(), monster.PlayingGroup()));
        // Half a second of the second move covers about 2.5 of its 5 units, which makes 1.5 times
        // North in total.
        monster.AssertAt(Start + (North * 1.5f), tolerance: 0.2f);
    }

    [Fact]
    public void Steering_and_running_make_no_garbage()
    {
        using var stage = new MotionStage();
        var (player, monster) = (stage.AddPlayer(), stage.AddMonster());
        // Suppresses the player's reports to the server, which are not sent every frame.
        player.IsTelePort = true;
        // The monster's 12.5 units outlast both rounds, so it is still running during the
        // measurement.
        monster.MoveBy(North * 2.5f);
        // The first round pays for compiled code and growing buffers, so that the second shows
        // what steering itself allocates.
        Steer();

        var before = GC.GetAllocatedBytesForCurrentThread();
        Steer();

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // The player gets a new one-unit goal in each of the 120 frames, yet its speed limits it
        // to 10 units.
        player.AssertAt(Start + (North * 2), tolerance: 0.1f);
        Assert.Equal(MoveState, monster.State());

        void Steer()
        {
            for (var frame = 0; frame < 60; frame++)
            {
                player.MoveBy(Vector3.UnitZ);
                stage.Step();
            }
        }
    }
}
