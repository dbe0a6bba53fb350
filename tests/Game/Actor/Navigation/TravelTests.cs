/*
 * Tests journeys led by JumpPointManager: walks to a position or a node, changes of map and
 * teleports. A journey is started with a callback, the stage is stepped, and the results list then
 * shows whether the callback ran and with which outcome. IsJumping tells whether a journey is
 * still going on. ControlStage supplies the player, the maps and the requests sent to the server,
 * whose answers the tests hand in through Maps.Receive.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using static Vorn.Game.Tests.ControlStage;

namespace Vorn.Game.Tests;

public sealed class TravelTests : IDisposable
{
    readonly ControlStage stage = new();
    readonly List<bool> results = [];

    static JumpPointManager Travel => JumpPointManager.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Travel_leads_round_the_rock_and_its_callback_can_start_the_next()
    {
        var behindRock = new Vector3(-5, 1, 5);
        Travel.AddNavigationPos(behindRock, _ =>
        {
            stage.Player.AssertAt(behindRock, 1);
            // Starts the next journey from inside the callback of the first, so finishing the
            // first must not wipe out the second.
            Travel.AddNavigationPos(NodePos, results.Add);
        });
        // IsJumping may not drop between the two journeys, or the wait would end at the first
        // goal.
        stage.StepUntil(() => !Travel.IsJumping);

        stage.Player.AssertAt(NodePos, 1);
        Assert.Equal([true], results);
        // Asking uses up the answer, so the second call returns false.
        Assert.True(Travel.CheckCallback());
        Assert.False(Travel.CheckCallback());
    }

    [Theory]
    [InlineData(false, 3.5f)]
    [InlineData(true, 4)]
    public void Travel_to_a_node_keeps_its_radius_and_survives_an_interruption(bool isRandom, float distance)
    {
        stage.Player.ActData.Radius = 0.5f;
        // The task lists three numbers for each of two maps, and the player ends by the Valley
        // node.
        Travel.AddNavigationTask([MapStage.Cave, 1, 0, MapStage.Valley, Node, 3], results.Add, 0, isRandom);
        stage.Step(0.3f);
        // A plain stop interrupts the walk but not the journey, which sets the player going again.
        stage.Player.EnqueueCommand(new StopMotionCommand(0));
        stage.Step(3);

        Assert.Equal([true], results);
        Assert.InRange(Vector3.Distance(stage.Player.Pos, NodePos), isRandom ? 2 : distance - 0.1f, distance + 0.1f);
    }

    [Theory]
    [InlineData("wall", -1)]
    [InlineData("gap", -2)]
    [InlineData("no mesh", -5)]
    public void Travel_fails_where_the_way_to_its_goal_ends(string obstacle, float expectedZ)
    {
        if (obstacle == "wall") AreaNodeTests.RaiseWalls(new BlockWallVO { id = 1, dir = -Vector2.UnitY, width = 20 });
        if (obstacle == "gap")
            NavmeshManager.Instance.NavFinish("gap", new NavmeshVOData { serializer = NavmeshManagerTests.Gap });
        if (obstacle == "no mesh") NavmeshManager.Instance.DestroyNavRes();
        Travel.AddNavigationPos(NodePos, results.Add);
        stage.Step(5);

        Assert.Equal([false], results);
        Assert.Equal((false, ECharactorStateECont.IdleState), (Travel.IsJumping, stage.Player.State()));
        Assert.Equal(expectedZ, stage.Player.Pos.Z, 0.7f);
        // Failure must not end in a stream of stop requests, however long the stage runs on.
        Assert.InRange(stage.Sent<StopMoveReq>().Length, 1, 2);
    }

    [Fact]
    public void Player_input_cancels_a_travel_without_its_callback()
    {
        Travel.AddNavigationPos(NodePos, results.Add);
        stage.Step(0.5f);
        PlayerIToAController.Instance.PressJoystrick();
        var pos = stage.Player.Pos;
        stage.Step(2);

        stage.Player.AssertAt(pos);
        // The callback is not run at all, not even with false, unlike in a journey that fails.
        Assert.Empty(results);
    }

    /// <summary>The server would otherwise walk the player on to the last reported waypoint.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Walk_that_is_cut_short_is_reported(bool gathers)
    {
        Travel.AddNavigationPos(NodePos, results.Add);
        stage.Step(0.5f);
        Travel.Stop();
        if (gathers)
        {
            // Starts a new walk, so that here it is the gathering that cuts a walk short.
            stage.Player.EnqueueCommand(new MoveMotionCommand(0) { basePos = stage.Player.Pos, deltaPos = Vector3.UnitX * 5 });
            stage.Step(0.5f);
            StaticModuleFunc.StartCollectAction(1, null);
        }
        stage.Step(1);

        // Earlier stops may have been sent, so the last one is compared with where the player
        // really stands.
        stage.Player.AssertAt(ProtobufTool.ChangePVector3ToVector3(stage.Sent<StopMoveReq>()[^1].pos!));
    }

    [Theory]
    [InlineData("reconnect", true)]
    [InlineData("next map", false)]
    [InlineData("next role", false)]
    public void Interrupted_approach_leaves_the_automatic_battle_as_it_should_be(string interruption, bool expected)
    {
        var skills = SkillsOnPlayerManager.Instance;
        var isActive = false;
        NotificationManager.Instance.AddMessage(ENotificationInfo.AutoFightChange, (_, state) => isActive = state is true);
        // The callback ignores its result, so it switches the battle on even when the journey is
        // broken off.
        Travel.AddNavigationPos(NodePos, _ => skills.ChangeAIState(true, false));
        stage.Step(0.5f);

        if (interruption == "reconnect") stage.Maps.Receive(new EnterGameRsp());
        // Like a script that ends the battle with the map.
        if (interruption == "next map")
        {
            // Registered before the map changes, so that it runs when the map is left. Its request
            // to end the battle must win over the one from the journey's callback.
            NotificationManager.Instance.AddCommand(NoticeCommand.LeaveOutDoor, _ => skills.ChangeAIState(false, false));
        }
        if (interruption == "next role")
        {
            MainUpdate.Instance.ResetRole(openScene: true);
            stage.Step(0.5f);
            stage.Maps.Receive(new EnterGameRsp());
        }
        if (interruption != "reconnect") stage.Maps.Enter(MapStage.Cave);
        stage.Step(0.5f);

        Assert.False(Travel.IsJumping);
        // The agent comes only now, so the battle state asked for before was cached, and
        // ApplyCacheAIState brings it into effect.
        stage.Player.aiAgent = new PlayerAIAgent(stage.Player);
        skills.ApplyCacheAIState();
        Assert.Equal(expected, isActive);
    }

    [Fact]
    public void Travel_waits_while_the_player_is_stunned()
    {
        Travel.AddNavigationPos(NodePos, results.Add);
        stage.Step(0.3f);
        var pos = stage.Player.Pos;
        stage.Player.ActData.IsDizzy = true;
        stage.Player.EnqueueCommand(new StopMotionCommand(0));
        stage.Step(1);
        // For a whole second the stunned player stays where it was, though the journey is not
        // given up.
        stage.Player.AssertAt(pos, 0.2f);

        stage.Player.ActData.IsDizzy = false;
        // Clearing the flag is enough: the journey goes on without a new request.
        stage.StepUntil(() => !Travel.IsJumping);
        Assert.Equal([true], results);
    }

    [Fact]
    public void Unusable_goals_start_nothing()
    {
        Travel.AddNavigationPos(Vector3.Zero, results.Add);
        Travel.AddNavigationPos(Vector3.NaN, results.Add);
        // A complete entry has three numbers, so four do not make a usable task.
        Travel.AddNavigationTask([1, 2, 3, 4], results.Add, 0, false);

        Assert.False(Travel.HasNavMission());
        Assert.Contains("wrong NavigationTask ID", stage.Maps.Game.Stage.Errors);
    }

    [Fact]
    public void Travel_to_another_map_asks_once_and_fails_if_that_map_is_left_again()
    {
        // Lets more than a second pass first, because requests for another map are held back when
        // they come too close together.
        stage.Step(1.1f);
        Travel.AddNavigationPos(MapStage.Cave, NodePos, results.Add);
        // Two seconds of waiting for the map must not repeat the request.
        stage.Step(2);
        Assert.Equal(MapStage.Cave, Assert.Single(stage.Sent<TransferSceneReq>()).sceneId);
        stage.Maps.Enter(MapStage.Cave);
        stage.Step(0.2f);
        Assert.True(Travel.IsJumping);

        // Leaving the goal's map again ends the journey with false.
        stage.Maps.Enter(MapStage.Valley);
        Assert.Equal([false], results);
    }

    [Theory]
    [InlineData(9, 2.9f, true)]
    [InlineData(1, 3, false)]
    [InlineData(12, 0, false)]
    public void Teleport_succeeds_if_it_ends_near_the_node_in_time(float seconds, float distance, bool expected)
    {
        // Map 0 stands for the current one, so the request names the Valley.
        Travel.SendTeleportTask(0, Node, results.Add);
        Assert.True(stage.Player.IsTelePort);
        stage.Maps.Game.Step(seconds);
        // A refused teleport gets no position, and must not silence the player for good.
        Assert.Equal(seconds < 10, stage.Player.IsTelePort);
        var pos = NodePos + new Vector3(distance, 0, 0);
        stage.Maps.Receive(new TeleportPosRsp { pos = ProtobufTool.ChangeVector3ToPVector3(pos) });

        // The player is moved to the given position in all three cases, also when the callback
        // gets false.
        stage.Player.AssertAt(pos);
        Assert.Equal([expected], results);
        Assert.True(stage.Sent<TeleportReq>() is [{ dupId: MapStage.Valley, pointId: Node }]);
    }

    [Fact]
    public void Second_teleport_to_another_map_within_a_second_is_not_sent()
    {
        stage.Step(1.1f);
        Travel.SendTeleportTask(MapStage.Cave, 1, null);
        Travel.SendTeleportTask(MapStage.Cave, 2, null);
        // The first request is kept and the second dropped, so the point sent is 1.
        Assert.Equal(1u, Assert.Single(stage.Sent<TeleportReq>()).pointId);
    }
}
