/*
 * Follows skills from the button, the double tap or a direct AI cast to the request sent and the
 * motion played. Each test makes its own BattleStage, because some need another travel distance,
 * and disposes it at the end. It presses input and steps the stage, since a press only queues a
 * cast that a later frame carries out. The sent casts then show skill, motion, target and position
 * in order, and the player's state and position show the movement.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.Game.Tests.BattleStage;

namespace Vorn.Game.Tests;

/// <summary>From a skill button or a double tap to the request and the motion.</summary>
public sealed class SkillCastTests
{
    const int NoTargetText = 7023;

    [Fact]
    public void Attack_button_casts_in_the_next_frame_and_the_combo_follows_until_the_stick_is_touched()
    {
        using var stage = new BattleStage();
        // The monster stands to the side, so the cast direction of +X proves that the player turns
        // to its target.
        var monster = stage.AddMonster(ControlStage.Start + Vector3.UnitX);

        Assert.True(stage.Input.PressButtonDown(CutSlot));
        stage.Step();
        Assert.Equal(SkillState, stage.Player.State());
        stage.Step(1);
        stage.Input.PressJoystrick();
        // Two more seconds would bring further casts if the combo went on after the stick was
        // touched.
        stage.Step(2);

        var casts = stage.Casts;
        // The combo has two motions and starts over, so the third cast is motion 1 again.
        Assert.Equal([(Cut, 1), (Cut, 2), (Cut, 1)], casts.Select(static cast => (cast.skillId, cast.motionId)));
        Assert.Equal((stage.Player.GUID, monster.GUID, MapStage.Valley), (casts[0].uid, casts[0].targetId, casts[0].dupId));
        Assert.Equal(1, casts[0].dir!.x, 0.01f);
        Assert.Equal(IdleState, stage.Player.State());
        // A target that the button finds by itself must not count as one selected by hand.
        Assert.Null(BattleTargetManager.Instance.GetManualTarget);
    }

    [Fact]
    public void Skill_pressed_during_a_combo_is_cast_once_and_then_refused_until_its_cooldown_is_over()
    {
        using var stage = new BattleStage();
        stage.AddMonster(Ahead(1));
        stage.Input.PressButtonDown(CutSlot);
        stage.Step(0.2f);

        Assert.True(stage.Input.PressButtonDown(WhirlSlot));
        stage.Step(1.2f);

        // The press takes a single place in the combo, after which the cuts go on.
        Assert.Equal([Cut, Cut, Whirl, Cut], stage.Casts.Select(static cast => cast.skillId).Take(4));
        Assert.False(stage.Input.PressButtonDown(WhirlSlot));
        // The skill was pressed 1.2 seconds ago and cast at least 0.2 seconds ago, which bounds
        // what is left of the cooldown.
        Assert.InRange(StaticModuleFunc.GetSkillRemainCD(WhirlSlot), WhirlCooldown - 1.2f, WhirlCooldown - 0.2f);
        // Giving the skill the current time ends its cooldown without waiting for it.
        stage.Agent.SetSkillID(Whirl, TimeManager.Instance.NowTime);
        Assert.True(stage.Input.PressButtonDown(WhirlSlot));
    }

    [Fact]
    public void Morph_without_a_panel_keeps_the_attack_button_and_cooldowns_go_on_through_it()
    {
        using var stage = new BattleStage();
        stage.AddMonster(Ahead(1));
        Assert.True(stage.Input.PressButtonDown(WhirlSlot));
        stage.Step(0.1f);

        stage.Morph(true);
        // 0 means that the skill is ready and -1 that the slot has none, as for Whirl during the
        // morph.
        Assert.Equal((0, -1), (StaticModuleFunc.GetSkillRemainCD(CutSlot), StaticModuleFunc.GetSkillRemainCD(WhirlSlot)));
        Assert.True(stage.Input.PressButtonDown(CutSlot));
        stage.Step(0.1f);
        stage.Morph(false);

        Assert.Equal([Whirl, Cut], stage.Casts.Select(static cast => cast.skillId));
        // About 0.2 seconds have passed since the cast. The cooldown was neither lost nor
        // restarted by the morph.
        Assert.InRange(StaticModuleFunc.GetSkillRemainCD(WhirlSlot), WhirlCooldown - 0.5f, WhirlCooldown);
    }

    [Fact]
    public void Costume_without_skills_leaves_the_basic_attack_in_its_slot()
    {
        using var stage = new BattleStage();
        MotionContent.GiveModel(stage.Player, MotionContent.Entity(without: SkillState));
        // Makes the agent read the skills again from the model that has just been given.
        stage.Agent.UpdateData(stage.Player);
        Assert.Equal(Cut, SkillsOnPlayerManager.Instance.GetSkillIDByIndex(CutSlot));
    }

    [Theory]
    [InlineData(CutSlot)]
    [InlineData(WhirlSlot)]
    [InlineData(null)]
    public void Selected_friend_does_not_keep_the_buttons_or_automatic_battle_from_a_monster(int? slot)
    {
        using var stage = new BattleStage();
        var monster = stage.AddMonster(Ahead(1));
        // The friend is locked by hand, the strongest form of selection, yet it cannot be
        // attacked. Without a slot the case uses automatic battle.
        BattleTargetManager.Instance.HandSelectLockedTarget(stage.AddOtherPlayer(Ahead(-1)));

        if (slot is { } index) stage.Input.PressButtonDown(index);
        else stage.Input.AIButtonPress();
        stage.Step(0.2f);

        Assert.Equal([monster.GUID], stage.Casts.Select(static cast => cast.targetId));
    }

    /// <summary>
    /// The first two slots have a skill and lack only a target, which brings the warning. The
    /// others have no skill, and numbers outside the slots are treated like the empty one.
    /// </summary>
    [Theory]
    [InlineData(CutSlot, true)]
    [InlineData(WhirlSlot, true)]
    [InlineData(EmptySlot, false)]
    [InlineData(-1, false)]
    [InlineData(6, false)]
    public void Press_without_a_target_or_a_skill_is_refused(int slot, bool warns)
    {
        using var stage = new BattleStage();

        Assert.False(stage.Input.PressButtonDown(slot));
        // Time passes to show that a refused press is not kept and cast later.
        stage.Step(0.5f);

        Assert.Empty(stage.Casts);
        Assert.Equal(warns, stage.ShownTexts.Contains(NoTargetText));
        Assert.Equal(warns ? 0 : -1, StaticModuleFunc.GetSkillRemainCD(slot));
    }

    [Fact]
    public void Skill_without_a_motion_targets_the_player_and_is_not_lost_after_a_fight()
    {
        using var stage = new BattleStage();
        var monster = stage.AddMonster(Ahead(1));
        stage.Input.PressButtonDown(CutSlot);
        stage.Step();
        stage.Input.PressJoystrick();
        // Ends the fight, so the heal is pressed with a dead former target still around.
        monster.IsDead = true;
        stage.Step(1);
        // Drops the log lines of the fight, so that only errors from the heals count below.
        stage.Maps.Game.Stage.Lines.Clear();

        for (var i = 0; i < 2; i++)
        {
            Assert.True(stage.Input.PressButtonDown(HealSlot));
            stage.Step(0.1f);
        }

        // The first cast is the cut from the fight. The heals carry motion 0 and the player's own
        // GUID as their target.
        Assert.Equal([(Heal, 0, stage.Player.GUID), (Heal, 0, stage.Player.GUID)],
            stage.Casts[1..].Select(static cast => (cast.skillId, cast.motionId, cast.targetId)));
        Assert.Equal(IdleState, stage.Player.State());
        Assert.Empty(stage.Maps.Game.Stage.Errors);
    }

    [Fact]
    public void Repeated_time_stamp_is_logged_and_sent_all_the_same()
    {
        using var stage = new BattleStage();

        stage.Player.AICastSkill(0, 0);
        // No step lies between the casts, so both carry the same time. The second is logged but
        // must still be sent.
        stage.Player.AICastSkill(0, 1);

        Assert.Equal(2, stage.Casts.Length);
        Assert.Single(stage.Maps.Game.Stage.Errors, static line => line.Contains("技能时间过近"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Double_tap_dashes_forward_even_while_running_and_then_waits_for_its_cooldown(bool isStickHeld)
    {
        using var stage = new BattleStage();
        stage.Input.ClickGround(Ahead(10));
        stage.Step(0.2f);
        // Taken while the player is running, so the walk before the dash does not count.
        var start = stage.Player.Pos;

        stage.Input.DoubleClickGround(Ahead(10));
        if (isStickHeld) stage.Input.MoveJoystrick(Vector2.UnitY);
        else stage.Input.ReleaseJoystrick(false);
        stage.Step(1);
        stage.Input.DoubleClickGround(Ahead(10));
        stage.Step(1);

        Assert.Equal(Leap, Assert.Single(stage.Casts).skillId);
        // The player ends one leap from there: neither the old walk nor the second double tap,
        // which falls into the cooldown, adds any distance.
        stage.Player.AssertAt(start + (Vector3.UnitZ * LeapDistance), 0.1f);
    }

    /// <summary>
    /// The dash starts at Z 9.5. Without a mesh it runs its full length to 12.5; with one it must
    /// stop between 9 and 10.
    /// </summary>
    [Theory]
    [InlineData(true, 9, 10)]
    [InlineData(false, 12.5f, 12.5f)]
    public void Dash_off_the_mesh_ends_at_its_edge_unless_the_map_has_none(bool hasMesh, float min, float max)
    {
        using var stage = new BattleStage();
        stage.Player.Pos = new Vector3(5, 1, 9.5f);
        if (!hasMesh) NavmeshManager.Instance.DestroyNavRes();

        // The tapped point lies behind the player, but the dash goes the way the player faces.
        stage.Input.DoubleClickGround(default);
        stage.Step(1);

        Assert.InRange(stage.Player.Pos.Z, min, max);
    }

    [Fact]
    public void Travel_that_starts_during_a_dash_sets_off_from_its_end()
    {
        using var stage = new BattleStage();
        stage.Input.DoubleClickGround(Ahead(10));
        stage.Step(0.1f);
        // Comes in the middle of the dash. The player may start to walk only after the leap has
        // ended, or the position below would be short of it.
        JumpPointManager.Instance.AddNavigationPos(Ahead(8), null);
        stage.StepUntil(() => stage.Player.State() == MoveState);
        stage.Player.AssertAt(Ahead(LeapDistance), 0.2f);
    }

    [Fact]
    public void Walk_that_a_cast_has_ended_is_reported_again()
    {
        using var stage = new BattleStage();
        // The second click comes half a motion and 0.1 seconds after the cast; the step after it
        // passes the motion's end. The goal is the same both times, so a second report is sent
        // only if the cast has cleared the first.
        foreach (var seconds in (float[])[0.1f, MotionContent.Length / 2 + 0.1f])
        {
            stage.Input.ClickGround(Ahead(10));
            stage.Step(seconds);
            stage.Player.AICastSkill(0, 0);
            stage.Step(MotionContent.Length / 2 + 0.1f);
        }
        Assert.Equal(2, stage.Sent<StartMoveReq>().Length);
    }

    [Fact]
    public void Cast_at_a_distant_monster_travels_first_and_starts_from_where_the_player_arrives()
    {
        // The monster is 8 away, more than the travel distance of 3, so the cast has to wait for
        // the walk.
        using var stage = new BattleStage(travelDistance: 3);
        var monster = stage.AddMonster(Ahead(8));

        stage.Player.AICastSkill(0, 0);
        Assert.Empty(stage.Casts);
        stage.StepUntil(() => stage.Player.State() == SkillState);

        // The request must carry the place of arrival, not the one where the cast was ordered.
        Assert.Equal(monster.Pos.Z, stage.Casts[0].pos!.z, 1.1f);
        stage.Player.AssertAt(monster.Pos, 1.1f);
        // Automatic battle is on after the travel although no button was pressed.
        Assert.True(stage.Agent.IsAIButtonActive);
    }

    [Fact]
    public void Automatic_battle_resumes_when_the_travel_to_a_distant_monster_fails()
    {
        using var stage = new BattleStage(travelDistance: 3);
        stage.AddMonster(Ahead(8));
        stage.Player.AICastSkill(0, 0);
        stage.Step(0.1f);

        // Changing the map in the middle of the walk makes the travel fail, and the cast is given
        // up with it.
        stage.Maps.Level.CurrentDupID = MapStage.Cave;
        stage.Step();

        Assert.True(stage.Agent.IsAIButtonActive);
        Assert.Empty(stage.Casts);
    }

    [Fact]
    public void Quiz_map_casts_one_skill_for_each_press()
    {
        using var stage = new BattleStage();
        stage.Maps.Level.DupGroup = LevelManager.answerDupGroup;
        stage.AddMonster(Ahead(1));

        stage.Input.PressButtonDown(CutSlot);
        // Two seconds are enough for several cuts of a normal combo, so a single cast shows that
        // it does not continue here.
        stage.Step(2);

        Assert.Single(stage.Casts);
    }
}
