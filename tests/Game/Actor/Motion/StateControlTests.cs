/*
 * Checks which state of an actor may replace another, what follows when a state runs out, and how
 * gathering, meditation and mounts depend on the state. Requests reach an actor in three ways:
 * directly on its ActStateControl, where a bool tells whether the request was accepted, through
 * SimulateCmd, or through EnqueueCommand, after which the stage must be stepped. Many waits are
 * multiples or fractions of Length, so changing it shifts the moments at which these tests look.
 */
using System.Numerics;
using Vorn.Core;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.Game.Tests.MotionContent;

namespace Vorn.Game.Tests;

public sealed class StateControlTests : IDisposable
{
    /// <summary>
    /// xUnit creates the class anew for each test case, so no case sees the actors of another.
    /// </summary>
    readonly MotionStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Levels_decide_what_interrupts_a_skill()
    {
        var control = stage.AddPlayer().ActStateControl!;
        Assert.True(control.UseSkill(new SkillIDMotionCommand(0) { groupID = SkillID }));

        // An ordinary stop does not break off a skill that has just begun: the state stays and the
        // control still counts as busy.
        control.ForceStop(new StopMotionCommand(0));
        Assert.Equal((SkillState, false), (control.currentState, control.HasNoMissonToDo));
        Assert.False(control.UseSkill(new SkillIDMotionCommand(0) { groupID = OtherSkillID }));
        // Just past half of Length the skill gives way. A second skill that was refused a moment
        // ago is now accepted.
        stage.Step((Length / 2) + 0.05f);
        Assert.True(control.HasNoMissonToDo);
        Assert.True(control.UseSkill(new SkillIDMotionCommand(0) { groupID = OtherSkillID }));
        // The other skill has only just started and would refuse a plain request, so it is isForce
        // that lets this one in.
        Assert.True(control.UseSkill(new SkillIDMotionCommand(0) { groupID = SkillID, isForce = true }));
    }

    [Fact]
    public void Missing_states_and_groups_are_refused()
    {
        // Builds a monster whose entity lacks the knock state, to give the first request below
        // nothing to enter.
        var control = stage.AddMonster(Entity(without: KnockState)).ActStateControl!;

        Assert.False(control.ChangeCharactorState(KnockState, -1, isForce: true));
        Assert.False(control.ChangeCharactorState(NoneState, -1, isForce: true));
        // The monster has two skill groups, 0 and 1, so 2 is just past the end. Even isForce does
        // not get round a missing state or group.
        Assert.False(control.ChangeCharactorState(SkillState, 2, isForce: true));
        Assert.False(control.ChangeCharactorState(SkillState, -2, isForce: true));
        Assert.False(control.UseSkill(new SkillIDMotionCommand(0) { groupID = 7 }));
        Assert.Equal(IdleState, control.currentState);
        // Lookups in both directions answer -1 for something unknown.
        Assert.Equal((OtherSkillID, -1), (control.GetSkillID(1), control.GetSkillID(2)));
        Assert.Equal((1, -1), (control.GetSkillIndex(OtherSkillID), control.GetSkillIndex(7)));
        // Group 7 is asked for twice, by UseSkill and by GetSkillIndex, but exactly one line may
        // be logged.
        Assert.Single(stage.Game.Lines, line => line.Text == "groupID:7找不到");
    }

    [Theory]
    [InlineData(BornState, BornState)]
    [InlineData(CheerState, CheerState)]
    [InlineData(DieState, DieState)]
    [InlineData(HitState, IdleState)]
    [InlineData(FunState, IdleState)]
    [InlineData(StandState, IdleState)]
    public void Finished_state_leads_to_its_follow_up(ECharactorStateECont state, ECharactorStateECont followUp)
    {
        var monster = stage.AddMonster();
        // Index -1 names no particular group and is accepted here, unlike the -2 that is refused
        // above.
        Assert.True(monster.ActStateControl!.ChangeCharactorState(state, -1, isForce: false));

        // Steps 0.1 past Length, so that the state has run out and its follow-up, if there is one,
        // has begun.
        stage.Step(Length + 0.1f);

        Assert.Equal(followUp, monster.State());
    }

    [Theory]
    [InlineData(SkillState, IdleState)]
    [InlineData(MoveState, IdleState)]
    [InlineData(KnockState, StandState)]
    public void Refused_hurt_right_after_a_state_does_not_freeze_the_pose(ECharactorStateECont state, ECharactorStateECont next)
    {
        var player = stage.AddPlayer();
        // A knock needs a speed and an end position, so it goes in as a command. The end is the
        // player's own place, which keeps it there.
        if (state == KnockState) player.SimulateCmd(new KnockIndexMotionCommand(0) { speed = 5, endPos = player.Pos });
        else player.ActStateControl!.ChangeCharactorState(state, -1, isForce: false);
        // A negative group means that nothing is playing. This stops in the gap between the end of
        // one state and the start of the next.
        stage.StepUntil(() => player.PlayingGroup() < 0);

        // Players refuse hits, so this command must not disturb the change to the next state,
        // which has to play its group 0.
        player.EnqueueCommand(new HurtMotionCommand(0));
        stage.Step(0.05f);

        Assert.Equal((next, 0), (player.State(), player.PlayingGroup()));
    }

    [Fact]
    public void Each_hit_restarts_the_flinch_unless_the_actor_rides()
    {
        var monster = stage.AddMonster();
        for (uint caster = 1; caster <= 3; caster++)
        {
            monster.EnqueueCommand(new HurtMotionCommand(0, new CatchResultVO { casterID = caster }));
            // Shorter than one flinch. Without a restart, the first flinch would run out during
            // the second wait, as two waits add up to 2 * Length - 0.2.
            stage.Step(Length - 0.1f);
            Assert.Equal(HitState, monster.State());
        }

        monster.IsOnRider = true;
        monster.EnqueueCommand(new HurtMotionCommand(0, new CatchResultVO { casterID = 4 }));
        // The third flinch has about 0.1 left. A fourth would still be playing after 0.2, so being
        // idle shows that the hit was ignored, and the last recorded caster is still 3.
        stage.Step(0.2f);
        Assert.Equal((IdleState, 3u), (monster.State(), monster.ActStateControl!.lastGetHurtVO.casterID));
    }

    [Fact]
    public void Players_immunity_to_hits_does_not_pass_on_with_a_pooled_model()
    {
        // The monster is added without a model, so that it can be given the one the player leaves
        // behind.
        var (control, monster) = (stage.AddPlayer().ActStateControl!, stage.AddMonster(withModel: false));
        var skills = control.GetSkillHandler();
        Assert.False(control.ChangeCharactorState(HitState, -1, isForce: true));

        // Ends the control's time with the player. Until it has a new owner it refuses to run.
        control.EndState();
        Assert.False(control.RunToward(new MoveMotionCommand(0)));
        GiveModel(monster, pooled: control);

        // The skill handler is reused with the pooled control, while the player's immunity must be
        // gone: the monster accepts the hit.
        Assert.Same(skills, control.GetSkillHandler());
        Assert.True(control.OnHurt(new HurtMotionCommand(0)));
    }

    [Fact]
    public void Death_while_standing_up_waits_for_the_end_of_that_state()
    {
        var monster = stage.AddMonster();
        monster.EnqueueCommand(new KnockIndexMotionCommand(0) { speed = 5, endPos = monster.Pos });
        // The knock runs out into the standing-up state, and the death is queued as soon as that
        // begins.
        stage.StepUntil(() => monster.State() == StandState);

        monster.EnqueueCommand(new DieMotionCommand(0));
        stage.Step(Length / 2);
        Assert.Equal(StandState, monster.State());
        // One and a half Lengths have now passed since the death was queued, so standing up is
        // over and the waiting death takes its turn.
        stage.Step(Length);
        Assert.Equal(DieState, monster.State());
    }

    [Theory]
    [InlineData(false, DieState)]
    [InlineData(true, IdleState)]
    public void Death_is_deferred_by_a_stronger_skill_and_cancelled_by_a_revival(bool revive, ECharactorStateECont expected)
    {
        var monster = stage.AddMonster();
        monster.SimulateCmd(new SkillIndexMotionCommand(0) { groupIndex = 1 });
        // The skill outranks the death, so the state does not change yet. The death is kept until
        // the skill ends, unless a revival drops it first.
        monster.SimulateCmd(new DieMotionCommand(0));
        Assert.Equal(SkillState, monster.State());

        if (revive) monster.SimulateCmd(new ReliveMotionCommand(0));
        stage.Step(Length + 0.2f);

        Assert.Equal(expected, monster.State());
    }

    [Fact]
    public void Monster_without_a_die_state_is_destroyed()
    {
        var monster = stage.AddMonster(Entity(without: DieState));

        monster.SimulateCmd(new DieMotionCommand(0));

        // No step is needed: the command itself removes the actor from the manager.
        Assert.Null(ActorManager.Instance.GetActorByUID(monster.GUID));
    }

    [Theory]
    [InlineData(0.4f, "hurt", true)]
    [InlineData(0.6f, "", false)]
    [InlineData(0, "move", false)]
    public void Gathering_completes_only_while_idle_and_in_place(float shift, string disturbance, bool completes)
    {
        List<bool> results = [];
        // There is no player yet, so this call fails and supplies the first false in the results.
        StaticModuleFunc.StartCollectAction(3, results.Add);
        var player = stage.AddPlayer();
        StaticModuleFunc.StartCollectAction(3, results.Add);
        stage.Step(1);

        // The rise of 5 must not matter: the distance from the starting place is judged without
        // height.
        player.Pos += new Vector3(shift, 5, 0);
        if (disturbance == "hurt") player.EnqueueCommand(new HurtMotionCommand(0));
        if (disturbance == "move") player.MoveBy(Vector3.UnitZ * 0.2f);
        // With the second before the disturbance this makes 4 s, enough for a gathering of 3 s to
        // finish.
        stage.Step(3);

        Assert.Equal([false, completes], results);
    }

    [Theory]
    [InlineData(EdupTypeECont.Outdoor, 1)]
    [InlineData(EdupTypeECont.Single, 0)]
    public void Idle_player_is_asked_to_meditate_outdoors(EdupTypeECont dupType, int expected)
    {
        var asked = 0;
        // Two idle seconds are needed, so nothing may come after 1.5. By 4.5 the wait would have
        // passed twice, yet the player is asked once.
        Shared.Of<ConstValues>().enterBattleTime = 2;
        LevelManager.Instance.CurDupType = dupType;
        NotificationManager.Instance.AddCommand(NoticeCommand.ENTER_THINKING, _ => asked++);
        stage.AddPlayer();

        stage.Step(1.5f);
        Assert.Equal(0, asked);
        stage.Step(3);
        Assert.Equal(expected, asked);
    }

    [Fact]
    public void Meditation_switches_the_idle_group()
    {
        var player = stage.AddPlayer();

        player.SetThingking(true);
        stage.Step(0.1f);
        // Group 7 is the idle group during meditation, and 0 is the usual one.
        Assert.Equal(7, player.PlayingGroup());
        player.SetThingking(false);
        stage.Step(0.1f);
        Assert.Equal(0, player.PlayingGroup());
    }

    [Fact]
    public void Mount_follows_the_record()
    {
        var player = stage.AddPlayer();
        (int Mount, bool Rides, bool Flies)[] steps =
            [(-10, false, false), (119, true, true), (-10, true, true), (3, true, false), (-1, false, false)];

        foreach (var (mount, rides, flies) in steps)
        {
            player.ActData.MountID = mount;
            player.ActStateControl!.SynMountState();
            Assert.Equal((rides, flies), (player.IsOnRider, player.IsFlyRider));
        }
    }
}
