/*
 * Checks the course of a knock and of a death for one monster: its state, its position and the
 * offset of its body. Commands go through SimulateCmd, so the state changes before the next frame,
 * and the stage is then stepped to chosen moments. A knock moves the actor itself, whereas a
 * deadly blow flings only the inner body and leaves the actor's position alone, which is why
 * BodyOffset is measured apart from it.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.Game.Tests.MotionContent;

namespace Vorn.Game.Tests;

public sealed class KnockAndDeathTests : IDisposable
{
    static readonly Vector3 Start = MotionStage.Start, End = Start + Vector3.UnitX;

    readonly MotionStage stage = new();
    readonly Actor actor;

    public KnockAndDeathTests() => actor = stage.AddMonster();

    /// <summary>
    /// The distance between the inner object and the actor. It is 0 while the body stands where the
    /// actor is.
    /// </summary>
    Vector3 BodyOffset => actor.InnerGO!.Transform.Position - actor.Pos;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Knocked_actor_rises_lands_on_the_ground_and_gets_up()
    {
        Knock(speed: 10);

        stage.Step(0.3f);
        // The way of 1 unit at speed 10 takes 0.1 seconds, so after 0.3 the actor is already above
        // the end point.
        actor.AssertAt(End + (Vector3.UnitY * 2.1f));
        Assert.Equal(0, actor.PlayingGroup());
        // The checks fall at 0.85, 0.95 and 1.05 seconds: group 1, then group 2, then back on the
        // ground.
        stage.Step(0.55f);
        Assert.Equal(1, actor.PlayingGroup());
        stage.Step(0.1f);
        Assert.Equal(2, actor.PlayingGroup());
        stage.Step(0.1f);
        actor.AssertAt(End);
        // No command is sent here; a knock with speed leads to standing up and idling on its own.
        stage.StepUntil(() => actor.State() == StandState);
        stage.StepUntil(() => actor.State() == IdleState);
        actor.AssertAt(End);
    }

    [Fact]
    public void Second_knock_starts_again_and_one_without_speed_waits_for_the_server()
    {
        Knock(speed: 10);
        stage.StepUntil(() => actor.PlayingGroup() == 2);

        Knock(speed: 0);
        Assert.Equal(0, actor.PlayingGroup());
        // Five seconds are far longer than the first knock took in all. With speed 0 the actor
        // must stay in group 1 at the start until the stand-up command arrives.
        stage.Step(5);
        Assert.Equal((KnockState, 1, Start), (actor.State(), actor.PlayingGroup(), actor.Pos));
        actor.SimulateCmd(new StandUpMotionCommand(0) { idlePos = Start });
        Assert.Equal((StandState, Start), (actor.State(), actor.Pos));
    }

    [Fact]
    public void Actor_that_dies_in_the_air_lies_on_the_ground()
    {
        Knock(speed: 10);
        stage.Step(0.5f);

        // The death position is taken in mid-air, so the actor must still come down to the ground
        // instead of staying at the given height.
        actor.SimulateCmd(new DieMotionCommand(0) { pos = actor.Pos });
        stage.Step(2);

        Assert.Equal((DieState, End), (actor.State(), actor.Pos));
    }

    /// <summary>
    /// A full-length death carries the body 2 units. One of 0.21 seconds ends just after the 0.2
    /// second check, so the body stays at 1.41. With fly 0 or killer 0 the body does not move.
    /// </summary>
    [Theory]
    [InlineData(1, 50, Length, 1.41f, 2)]
    [InlineData(1, 50, 0.21f, 1.41f, 1.41f)]
    [InlineData(1, 0, Length, 0, 0)]
    [InlineData(0, 50, Length, 0, 0)]
    public void Body_is_flung_and_returns_on_revival(uint killer, uint fly, float length, float halfway, float final)
    {
        var death = Motion("die", 9, 9);
        death.currentMotionData.aniTime = length;
        GiveModel(actor, EntityWith(DieState, Group(0, 9, death)));
        actor.ActData.DieFlyDis = 4;
        // The actor is turned by 40 degrees, so an offset straight along Z shows that the push
        // comes from the blow's centre, 3 units behind on Z, and not from the facing.
        actor.Rotation = Rotation.FromYaw(40);
        var blow = new CatchResultVO
        {
            casterID = killer,
            forceCenterPos = new Vector2(Start.X, Start.Z - 3),
            skillRange = new SkillEffectEContAfterOp(new SkillEffectEContCS { isfly = fly }),
        };

        actor.SimulateCmd(new DieMotionCommand(0) { pos = Start, catchResultVO = blow });
        stage.Step(0.2f);
        Assert.Equal(halfway, BodyOffset.Z, 0.01f);
        stage.Step(1);
        Assert.True(Vector3.Distance(Vector3.UnitZ * final, BodyOffset) < 0.01f);
        Assert.Equal((DieState, Start), (actor.State(), actor.Pos));

        // Revival must put the body back onto the actor at once, as no frame runs before the
        // check.
        actor.SimulateCmd(new ReliveMotionCommand(0) { basePos = End });
        Assert.Equal(0, BodyOffset.Length(), 0.001f);
    }

    [Fact]
    public void Actor_that_dies_out_of_view_keeps_the_last_pose_of_its_death()
    {
        // The clip lowers the body by 1 unit over its length, so the last pose is an offset of -1
        // on Y.
        var fall = new TransformTrack("") { Positions = [new(0, Vector3.Zero), new(Length, -Vector3.UnitY)] };
        var animator = actor.InnerGO!.Add<Animator>();
        animator.Controller = new AnimatorController([new("die", new AnimationClip { Length = Length, Transforms = [fall] })]);
        animator.SkipWhenInvisible = true;
        // Passes the actor's own state control again, so that Init runs once more now that the
        // animator and its controller exist.
        GiveModel(actor, pooled: actor.ActStateControl);

        actor.SimulateCmd(new DieMotionCommand(0) { pos = Start });
        stage.Step(1);

        Assert.Equal(-Vector3.UnitY, BodyOffset);
    }

    /// <summary>
    /// The start and end points are fixed, so a second knock also begins at Start wherever the
    /// actor is by then.
    /// </summary>
    void Knock(float speed) =>
        actor.SimulateCmd(new KnockIndexMotionCommand(0) { startPos = Start, endPos = End, speed = speed });
}
