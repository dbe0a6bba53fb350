/*
 * Checks which queued commands an actor acts on in each pass, and how an actor without a model
 * still carries them out. Some tests use EnqueueCommand, where a command waits for its time and a
 * queue update; others use SimulateCmd, which acts at once. Actors come from the motion stage with
 * speed 5 on a field with a rock, and the Command helper turns the words of the theory into
 * commands that are due immediately.
 */
using System.Numerics;
using Vorn.Core;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.Game.Tests.MotionStage;

namespace Vorn.Game.Tests;

public sealed class CommandQueueTests : IDisposable
{
    readonly MotionStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// With "move knock stop" the first pass ends in the knock and leaves the stop for the second,
    /// which gives idle. With "fun move stop" a single pass already reaches the stop. A monster's
    /// skill gives way to a hurt, but the own player's skill and a relayed skill do not.
    /// </summary>
    [Theory]
    [InlineData(false, "fun move stop", IdleState, IdleState)]
    [InlineData(false, "move knock stop", KnockState, IdleState)]
    [InlineData(false, "move teleport move", IdleState, MoveState)]
    [InlineData(false, "move die relive", DieState, IdleState)]
    [InlineData(false, "knockGroup move", MoveState, MoveState)]
    [InlineData(false, "skill hurt", HitState, HitState)]
    [InlineData(false, "move hurt", MoveState, MoveState)]
    [InlineData(false, "relayedSkill hurt", SkillState, SkillState)]
    [InlineData(true, "move hurt", MoveState, MoveState)]
    [InlineData(true, "skill hurt", SkillState, SkillState)]
    [InlineData(true, "skill hurt move", MoveState, MoveState)]
    public void Pass_deals_the_newest_command_but_skips_no_key_motion(
        bool isPlayer, string commands, ECharactorStateECont afterFirst, ECharactorStateECont afterSecond)
    {
        var actor = isPlayer ? stage.AddPlayer() : stage.AddMonster();
        foreach (var name in commands.Split(' ')) actor.EnqueueCommand(Command(name));

        // All commands carry time 0 and are due now, so what is left for the second update was
        // held back by the queue, not by the clock.
        actor.ActKeyFrameQueue.Update();
        Assert.Equal(afterFirst, actor.State());
        actor.ActKeyFrameQueue.Update();
        Assert.Equal(afterSecond, actor.State());
    }

    [Fact]
    public void Stop_before_a_hurt_in_the_same_pass_ends_the_walk()
    {
        var monster = stage.AddMonster();
        monster.MoveBy(new Vector3(0, 0, 8));
        stage.Step(0.2f);
        // At speed 5 the walk has covered about 1 unit after 0.2 seconds, which is where the stop
        // puts the monster. If the hurt displaced the stop, the walk would go on towards 8 units
        // during the next second.
        monster.EnqueueCommand(new StopMotionCommand(0) { idlePos = Start + Vector3.UnitZ });
        monster.EnqueueCommand(new HurtMotionCommand(0));

        stage.Step(1);

        monster.AssertAt(Start + Vector3.UnitZ);
    }

    [Fact]
    public void Command_waits_for_its_time()
    {
        var actor = stage.AddMonster();
        actor.EnqueueCommand(new FunMotionCommand(stage.Game.App.Clock.Time + 1));

        // At 0.9 seconds the command, due after 1 second, must still wait; at 1.1 seconds it must
        // have been carried out.
        stage.Step(0.9f);
        Assert.Equal(IdleState, actor.State());
        stage.Step(0.2f);
        Assert.Equal(FunState, actor.State());
    }

    [Fact]
    public void Actor_without_a_model_glides_and_a_late_model_takes_over()
    {
        var (unseen, late) = (stage.AddMonster(withModel: false), stage.AddMonster(withModel: false));
        var move = new MoveMotionCommand(0) { basePos = Start, deltaPos = new Vector3(0, 0, 10) };
        unseen.SimulateCmd(move);
        late.SimulateCmd(move);
        // Without a model the hurt must not end the glide, which the positions below confirm.
        unseen.SimulateCmd(new HurtMotionCommand(0));

        stage.Step();
        // One frame at speed 5 would cover only about 0.08 units, yet a whole unit is expected, so
        // the glide starts with a jump rather than moving frame by frame.
        unseen.AssertAt(Start + Vector3.UnitZ);
        stage.Step(1);
        unseen.AssertAt(Start + (move.deltaPos / 2));
        // The model arrives about halfway through a move of 10 units, which takes 2 seconds. The
        // new state control must carry on the move and reach the same goal as the gliding actor.
        MotionContent.GiveModel(late);
        stage.Step(0.5f);
        Assert.Equal(MoveState, late.State());
        stage.Step(0.7f);
        unseen.AssertAt(Start + move.deltaPos);
        late.AssertAt(Start + move.deltaPos);
    }

    [Fact]
    public void Player_whose_model_is_replaced_does_not_cross_the_rock_meanwhile()
    {
        var player = stage.AddPlayer();
        player.MoveBy(new Vector3(-10, 0, 10));
        stage.Step(0.5f);
        // Imitates the gap while a model is replaced: the entity counts as not created and the
        // state control is off. The straight line from (5, -5) to (-5, 5) runs through the middle,
        // where the rock is, so gliding along it would be wrong.
        player.IsEntityCreated = false;
        player.ActStateControl!.Enabled = false;
        var stop = player.Pos;
        stage.Step(1);
        player.AssertAt(stop);

        player.ActStateControl!.Enabled = player.IsEntityCreated = true;
        // The straight way is about 14.1 units, or 2.8 seconds at speed 5. Four more seconds leave
        // room for the way round the rock.
        stage.Step(4);
        player.AssertAt(Start + new Vector3(-10, 0, 10));
    }

    /// <summary>
    /// Length divided by speed is 0/0, infinite and 0 in these cases. Each must still end at the
    /// goal after one frame.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(0, 3)]
    [InlineData(Speed, 0)]
    public void Glide_without_speed_or_length_ends_at_its_goal(float speed, float length)
    {
        var actor = stage.AddMonster(withModel: false);
        actor.ActData.MoveSpeed = speed;
        actor.SimulateCmd(new MoveMotionCommand(0) { basePos = Start, deltaPos = Vector3.UnitZ * length });

        stage.Step();

        actor.AssertAt(Start + (Vector3.UnitZ * length));
    }

    [Fact]
    public void Actor_that_died_unseen_appears_dead()
    {
        var actor = stage.AddMonster(withModel: false);
        actor.ActData.MaxHP = 10;
        // Starts with health so that the 0 checked below must come from the death command.
        actor.ActData.HP = 10;
        actor.SimulateCmd(new DieMotionCommand(0) { pos = Start + Vector3.UnitX });

        // The death was received without a model, so the new state control has to take up the dead
        // state by itself.
        MotionContent.GiveModel(actor);
        stage.Step(0.1f);

        Assert.Equal((true, 0ul, DieState), (actor.IsDead, actor.ActData.HP, actor.State()));
        actor.AssertAt(Start + Vector3.UnitX);
    }

    /// <summary>
    /// A word that is not listed becomes a relive, so a misspelt command does not throw. The
    /// "skill" command leaves its index at the default, while "relayedSkill" names a group id that
    /// must exist in the entity.
    /// </summary>
    static IBaseMotionCommand Command(string name) => name switch
    {
        "move" => new MoveMotionCommand(0) { basePos = Start, deltaPos = Vector3.UnitZ },
        "stop" => new StopMotionCommand(0),
        "fun" => new FunMotionCommand(0),
        "skill" => new SkillIndexMotionCommand(0),
        "relayedSkill" => new SkillIDMotionCommand(0) { groupID = MotionContent.SkillID },
        "hurt" => new HurtMotionCommand(0),
        "knock" => new KnockIndexMotionCommand(0),
        "knockGroup" => new KnockGroupMotionCommand(0),
        "teleport" => new TeleportMotionCommand(0),
        "die" => new DieMotionCommand(0),
        _ => new ReliveMotionCommand(0),
    };
}
