/*
 * Drives the player's automatic battle through a simulated stage and checks the states, positions
 * and requests that result. A test places monsters or a travel goal, presses the AI button or uses
 * the switch, and then steps time. The stage's server never responds, so server-side changes such
 * as a revival or a ride state are fed in by hand. Distances are measured north from the player's
 * start.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.Game.Tests.BattleStage;

namespace Vorn.Game.Tests;

public sealed class AutoBattleTests : IDisposable
{
    /// <summary>
    /// The area skill Whirl comes first in the priority list and Cut second. The field is replaced
    /// by the patrol test, so Player and Dispose go through it each time.
    /// </summary>
    BattleStage stage = new(autoSkills: "[[1004],[1001]]");

    static NotificationManager Bus => NotificationManager.Instance;

    Actor Player => stage.Player;

    public void Dispose() => stage.Dispose();

    // The rush band reaches from the skill's reach to 7 m, and targets are sought within 10 m.
    [Theory]
    [InlineData(2f, EAIState.Attack)]
    [InlineData(2.1f, EAIState.Rush)]
    [InlineData(7f, EAIState.Rush)]
    [InlineData(7.1f, EAIState.Move)]
    [InlineData(10.1f, EAIState.Idle)]
    public void Distance_to_the_target_decides_the_first_state(float distance, EAIState expected)
    {
        stage.AddMonster(Player.Pos + (Vector3.UnitZ * distance));

        stage.Input.AIButtonPress();
        stage.Step();

        Assert.Equal(expected, stage.Agent.CurrentState);
    }

    [Fact]
    public void Player_closes_in_casts_by_priority_and_turns_to_the_next_target()
    {
        // At 13 m the second monster is outside the 10 m search range at first, so the nearer one
        // must be chosen.
        var (first, second) = (stage.AddMonster(Ahead(9)), stage.AddMonster(Ahead(13)));

        stage.Input.AIButtonPress();
        stage.StepUntil(() => Player.State() == SkillState);
        // The rush ends 1 m inside the skill's reach: 9 - 2 + 1 = 8 m from the start.
        Player.AssertAt(Ahead(9 - Reach + 1), 0.2f);
        stage.Step(0.6f);
        // Whirl is still on its 6 s cooldown when the second target's turn comes, so that one gets
        // only Cut.
        first.IsDead = true;
        stage.Step(2);

        // Cut is a combo and may send several requests for one target; Distinct leaves one of each
        // pair.
        var casts = stage.Casts.Select(static cast => (cast.skillId, cast.targetId)).Distinct();
        Assert.Equal([(Whirl, first.GUID), (Cut, first.GUID), (Cut, second.GUID)], casts);
        // One rush for each target: from 8 m the second monster is 5 m away, inside the rush band.
        Assert.Equal(2, stage.Sent<RushReq>().Length);
    }

    [Fact]
    public void Skill_that_waits_for_the_last_motion_is_not_cast_once_its_target_has_fled()
    {
        var monster = stage.AddMonster(Ahead(1));
        stage.Input.AIButtonPress();
        stage.Step(0.1f);

        // Whirl's motion is still running, so Cut is waiting. At 9 m the target is beyond reach
        // and beyond the rush band, which leaves walking.
        monster.Pos = Ahead(9);
        stage.Step(0.5f);

        Assert.Equal(Whirl, Assert.Single(stage.Casts).skillId);
        Assert.Equal(MoveState, Player.State());
    }

    [Fact]
    public void Rush_that_waits_for_the_last_motion_is_dropped_once_its_target_has_come_near()
    {
        var monster = stage.AddMonster(Ahead(1));
        stage.Input.AIButtonPress();
        stage.Step();
        monster.Pos = Ahead(5);
        // The agent has decided on the rush, but Whirl's motion still holds it back.
        stage.StepUntil(() => stage.Agent.CurrentState == EAIState.Rush);

        // Now within the reach of 2 m, so Cut must follow without any rush request.
        monster.Pos = Ahead(0.5f);
        stage.Step(1);

        Assert.Empty(stage.Sent<RushReq>());
        Assert.Contains(stage.Casts, static cast => cast.skillId == Cut);
    }

    [Fact]
    public void Chase_resumes_after_a_knock()
    {
        // Within the search range of 10 m but beyond the 7 m rush band, so the chase begins on
        // foot.
        stage.AddMonster(Ahead(9.9f));
        stage.Input.AIButtonPress();
        stage.Step(0.1f);

        // Ends where the player stands, so the knock interrupts the chase without moving the
        // player.
        Player.EnqueueCommand(new KnockIndexMotionCommand(0) { speed = 5, endPos = Player.Pos });

        stage.StepUntil(() => Player.State() == KnockState);
        stage.StepUntil(() => Player.State() == SkillState);
    }

    // From the wall, the first target is to be walked to and the second is near enough for a rush.
    [Theory]
    [InlineData(9.9f)]
    [InlineData(8f)]
    public void Chase_waits_at_a_raised_wall_and_resumes_when_the_wall_falls(float distance)
    {
        // The player halts 1 m before the wall, at 2 m. From there the targets are 7.9 m and 6 m
        // away, on either side of the 7 m rush limit.
        var walls = AreaNodeTests.RaiseWalls(new BlockWallVO { id = 1, position = Ahead(3), dir = -Vector2.UnitY, width = 20 });
        stage.AddMonster(Ahead(distance));
        stage.Input.AIButtonPress();
        stage.Step(3);
        Player.AssertAt(Ahead(2), 0.1f);
        // The upper limits show that a blocked player does not repeat its requests in each of the
        // frames of these 3 s.
        Assert.InRange(stage.Sent<StopMoveReq>().Length, 1, 2);
        Assert.InRange(stage.Sent<RushReq>().Length, 0, 1);

        walls.OnServerFinishNode(1);
        stage.StepUntil(() => Player.State() == SkillState);
    }

    [Fact]
    public void Switch_notifies_once_and_stops_the_player_and_the_stick_only_pauses_the_battle()
    {
        List<object?> notices = [];
        Bus.AddMessage(ENotificationInfo.AutoFightChange, (_, state) => notices.Add(state));
        stage.AddMonster(Ahead(9.9f));

        StaticModuleFunc.ChangeAIState(true);
        // Switching on again is no change and must add no notice.
        StaticModuleFunc.ChangeAIState(true);
        stage.Input.PressJoystrick();
        Assert.False(StaticModuleFunc.IsAIActive());
        // The pause by the stick wears off within 0.2 s, and the chase goes on. It leaves no trace
        // in the notices below.
        stage.Step(0.2f);
        Assert.Equal((true, MoveState), (StaticModuleFunc.IsAIActive(), Player.State()));
        StaticModuleFunc.ChangeAIState(false);
        stage.Step();

        Assert.Equal([true, false], notices);
        Assert.Equal(IdleState, Player.State());
        Assert.Equal(Player.Pos.Z, Assert.Single(stage.Sent<StopMoveReq>()).pos!.z, 0.01f);
    }

    [Fact]
    public void Switch_used_by_a_dead_player_takes_effect_with_the_revival()
    {
        // The press is remembered rather than lost: the button counts as active only once the
        // revival message arrives.
        Player.IsDead = true;
        stage.Input.AIButtonPress();
        Assert.False(stage.Agent.IsAIButtonActive);

        stage.Maps.Receive(new SyncActorReliveRsp { uid = Player.GUID });
        Assert.True(stage.Agent.IsAIButtonActive);
    }

    [Theory]
    [InlineData(EdupTypeECont.Outdoor, false)]
    [InlineData(EdupTypeECont.Single, true)]
    public void Travel_goal_comes_before_a_fight_only_in_the_wild(EdupTypeECont map, bool fights)
    {
        // Outdoors the player walks the 12 m, ignores the monster 1 m behind and clears the goal
        // to zero. In a single-player map it fights on the spot and the goal stays stored.
        stage.Maps.Level.CurDupType = map;
        stage.AddMonster(Ahead(-1));
        JumpPointManager.Instance.CacheAINavPos = Ahead(12);

        stage.Input.AIButtonPress();
        stage.Step(3);

        Assert.Equal(fights, stage.Casts.Length > 0);
        Assert.Equal(fights ? Ahead(12) : Vector3.Zero, JumpPointManager.Instance.CacheAINavPos);
        Player.AssertAt(Ahead(fights ? 0 : 12), 0.2f);
    }

    [Fact]
    public void Goal_that_is_too_near_for_a_move_counts_as_reached()
    {
        // No walk starts over 0.2 m, so the agent itself has to clear the goal.
        JumpPointManager.Instance.CacheAINavPos = Ahead(0.2f);

        stage.Input.AIButtonPress();
        stage.Step(0.1f);

        Assert.Equal((EAIState.Idle, Vector3.Zero), (stage.Agent.CurrentState, JumpPointManager.Instance.CacheAINavPos));
    }

    [Fact]
    public void Player_patrols_while_there_is_no_target()
    {
        // The old stage goes first because both use the same global managers.
        stage.Dispose();
        stage = new BattleStage(patrols: true);

        stage.Input.AIButtonPress();
        stage.Step(3);

        Player.AssertAt(ControlStage.NodePos, 0.2f);
    }

    [Fact]
    public void Player_mounts_after_a_rest_and_dismounts_near_a_boss()
    {
        Player.ActData.ChModel = 0;
        FuncManager.Instance.SetClientFuncState(301, true);

        // The rest needed before mounting lies between 1.2 s and 2.2 s.
        stage.Step(1.2f);
        Assert.Empty(stage.Sent<RideMountReq>());
        stage.Step(1);
        Assert.Single(stage.Sent<RideMountReq>());

        // Stands in for the server's answer, without which the player would not count as mounted.
        GameSetting.SetRideState(1);
        Bus.PostMessage(ENotificationInfo.UpdateNearBossState, true);
        stage.Step(1);
        Assert.Single(stage.Sent<DownMountReq>());

        GameSetting.SetRideState(0);
        stage.Step(2);
        // The list covers the whole test, so a single entry means that the nearby boss prevented a
        // second mount.
        Assert.Single(stage.Sent<RideMountReq>());
    }

    [Fact]
    public void End_of_the_battle_leaves_the_camera_mode_alone()
    {
        CamManager.Instance.ChangeCamMode(ECamType.StaticConfig);
        // The first press starts the battle and the second ends it.
        stage.Input.AIButtonPress();
        stage.Input.AIButtonPress();
        Assert.Equal(ECamType.StaticConfig, CamManager.Instance.GetCurrentCamType());
    }

    [Fact]
    public void Destroyed_agent_no_longer_listens()
    {
        stage.Agent.autoFightExpSum = 50;
        stage.Agent.addExpRate = 10;
        Bus.PostCommand(NoticeCommand.RESETAUTOFIGHTEXP);
        // Shows that the agent does listen while it exists: the sum is reset and the rate is kept.
        Assert.Equal((0, 10), (StaticModuleFunc.GetAutoFightExpSum(), StaticModuleFunc.GetAutoFightAddExpRate()));
        stage.Agent.autoFightExpSum = 50;

        Player.DestroyAIAgent();
        Bus.PostCommand(NoticeCommand.RESETAUTOFIGHTEXP);
        Bus.PostMessage(ENotificationInfo.UpdateNearBossState, true);

        // Both values would have changed if either subscription had outlived the agent.
        Assert.Equal((50, false), (stage.Agent.autoFightExpSum, Player.IsNearBoss));
    }
}
