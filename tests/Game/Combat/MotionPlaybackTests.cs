/*
 * Checks how a motion group moves between its motions and how the animation, effect and sound
 * tracks inside a motion behave. The tests drive groups and tracks by hand: they start one, feed
 * it time through OnProcess and read its progress, the animator or the effects in the world. The
 * order of these calls matters, because a press or a released hit range is judged at the time the
 * group or track has reached so far. StartCombo and StartTrack build the two usual subjects on a
 * monster of size 2.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Game.Tests.MotionContent;

namespace Vorn.Game.Tests;

public sealed class MotionPlaybackTests : IDisposable
{
    readonly MotionStage stage;
    readonly Actor actor;

    public MotionPlaybackTests()
    {
        var content = new ContentStage();
        content.InstallEffect("spark");
        stage = new MotionStage(content.Stage);
        actor = stage.AddMonster();
        actor.ActData.Size = 2;
    }

    public void Dispose() => stage.Dispose();

    // The key frame is at 0.3 s, and the windows reach from 0.15 s to 0.45 s.
    [Theory]
    [InlineData(0.10f, EMotionCauseTime.Now, 0.10f, 0)]
    [InlineData(0.20f, EMotionCauseTime.Now, 0.01f, 1)]
    [InlineData(0.20f, EMotionCauseTime.AfterKeyTime, 0.05f, 0)]
    [InlineData(0.20f, EMotionCauseTime.AfterKeyTime, 0.15f, 1)]
    [InlineData(0.50f, EMotionCauseTime.Now, 0.05f, 0)]
    public void Press_before_the_key_frame_is_remembered(float pressTime, EMotionCauseTime when, float wait, int expectedMotion)
    {
        var group = StartCombo(when);
        // This first step moves the group to the moment of the press, since the press itself
        // carries no time.
        group.OnProcess(pressTime, -1);

        group.HandlePressDown(0);

        // A press at 0.20 lies inside the window. With Now the switch comes within the next 0.01
        // s. With AfterKeyTime it waits for 0.3, so 0.25 is too early and 0.35 is enough. Presses
        // at 0.10 and 0.50 fall outside and are dropped.
        Assert.Equal(0, group.OnProcess(wait, -1));
        Assert.Equal(expectedMotion, group.CurrentSkillIndex);
    }

    [Fact]
    public void Press_after_the_key_frame_ends_the_motion_until_the_cast_comes_back()
    {
        var group = StartCombo(EMotionCauseTime.Now);
        group.OnProcess(0.4f, -1);

        group.HandlePressDown(0);
        // The tuple is evaluated from left to right, so the index is read after the step. The
        // result 0 means that the group is still waiting, although a full motion length has
        // passed.
        Assert.Equal((0f, 0), (group.OnProcess(Length, -1), group.CurrentSkillIndex));
        group.StartPlayNewSkillByIndex(1);
        Assert.Equal((1f, 1), (group.OnProcess(Length, -1), group.CurrentSkillIndex));
    }

    [Fact]
    public void Group_finishes_if_the_cast_never_comes_back()
    {
        var group = StartCombo(EMotionCauseTime.Now);
        group.OnProcess(0.4f, -1);

        group.HandlePressDown(0);

        // The wait outlasts the first 0.2 s but not the second, when the group reports 1 and is
        // finished.
        Assert.Equal([0, 1], [group.OnProcess(0.2f, -1), group.OnProcess(0.2f, -1)]);
    }

    [Fact]
    public void Remembered_press_does_not_survive_a_restart()
    {
        var group = StartCombo(EMotionCauseTime.Now);
        group.OnProcess(0.2f, -1);
        group.HandlePressDown(0);

        // The press was remembered but not yet acted on. Stopping has to discard it, or the
        // restarted group could jump to the second motion.
        group.ForceStopPlay();
        group.StartGroup();
        group.OnProcess(0.1f, -1);

        Assert.Equal(0, group.CurrentSkillIndex);
    }

    [Theory]
    [InlineData("run", 0.25f, false)]
    [InlineData("attack", 1.25f, false)]
    [InlineData("story_1", 1.25f, true)]
    public void Animation_track_steps_the_animator_unless_it_plays_a_story(string name, float progress, bool runsByItself)
    {
        var animator = actor.InnerGO!.Add<Animator>();
        var clip = new AnimationClip { Length = Length };
        animator.Controller = new AnimatorController([new AnimatorState("rest", clip), new AnimatorState(name, clip)]);
        var track = new BaseAni(actor, Motion(name).currentMotionData);
        track.StartAni();

        track.OnProcess(Length / 2, out var early, -1);
        // Half a length plus three quarters makes 1.25. The run motion wraps this to 0.25, while
        // the others keep counting past 1. The end of the clip is reported for each of them.
        Assert.Equal(progress, track.OnProcess(Length * 0.75f, out var wrapped, -1), 0.001f);

        Assert.Equal((false, true, runsByItself), (early, wrapped, animator.Enabled));
        Assert.True(animator.CurrentState.IsName(name));
        // A story is left to the enabled animator, so the track must not advance it as well. For
        // the others the animator is disabled and gets its time from the track.
        Assert.Equal(runsByItself ? 0 : 1.25f, animator.CurrentState.NormalizedTime, 0.001f);
    }

    [Fact]
    public void Effect_fires_once_at_its_time_and_follows_its_bone()
    {
        var track = StartTrack(
            new() { effectName = "spark", castTime = 0.5f, parentBoneName = "skeleton", offsetPos = Vector3.UnitZ });

        track.OnProcess(0.4f, null);
        Assert.Empty(Effects());
        // The time goes from 0.4 to 0.6 and passes the cast time of 0.5, so the effect fires here.
        // The next step must not fire it again.
        track.OnProcess(0.2f, null);
        track.OnProcess(0.2f, null);
        actor.Pos = Vector3.One;
        actor.Rotation = Rotation.FromYaw(90);
        track.OnDelayUpdate();

        var effect = Assert.Single(Effects());
        // Yaw of 90 degrees turns the offset from z to x, so the actor at (1, 1, 1) gives (2, 1,
        // 1). The actor's size of 2 scales the effect but not the offset.
        Assert.True(Vector3.Distance(new Vector3(2, 1, 1), effect.Position) < 0.001f);
        Assert.Equal(new Vector3(2), effect.LocalScale);
    }

    [Fact]
    public void Effect_of_a_hit_range_fires_when_that_range_is_released()
    {
        var track = StartTrack(new() { effectName = "spark", belongskillID = 7 });

        // A full second passes here, but an effect bound to a range waits for that range and not
        // for the time. Range 7 listed twice in one step still fires it once.
        track.OnProcess(1, [8]);
        Assert.Empty(Effects());
        track.OnProcess(1, [7, 7]);
        Assert.Single(Effects());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Setting_hides_the_players_own_effects(int setting)
    {
        actor.IsUnderPlayControl = true;
        GameSetting.isShowOwnFX = setting;

        StartTrack(new() { effectName = "spark" }).OnProcess(1, null);

        // The setting is 0 or 1, which is also the expected number of effects.
        Assert.Equal(setting, Effects().Count);
    }

    [Fact]
    public void Hidden_player_shows_no_effects()
    {
        actor.IsHideModel = true;
        StartTrack(new() { effectName = "spark" }).OnProcess(1, null);
        Assert.Empty(Effects());
    }

    [Fact]
    public void Effect_that_the_pool_has_handed_on_is_not_stopped_by_its_former_track()
    {
        var track = StartTrack(new() { effectName = "spark", lastTime = 1 });
        track.OnProcess(0.1f, null);
        track.End();
        // The ended effect needs these frames to finish and go back to the pool, from which the
        // next request takes it.
        for (var frame = 0; frame < 120; frame++)
        {
            stage.Step();
            EffectManager.Instance.Update();
        }
        var reused = EffectManager.Instance.CreateSkillEffect("spark", 0, 0, -1);
        Assert.Same(reused, Assert.Single(Effects()).Object);

        track.EndAllEffect();

        // A stopped effect could be handed out again. Getting a different object here shows that
        // the former track left the reused one alone.
        Assert.NotSame(reused, EffectManager.Instance.CreateSkillEffect("spark", 0, 0, -1));
    }

    [Fact]
    public void Broken_records_are_logged()
    {
        _ = new BaseSoundEffect([new() { soundName = "cut" }, new()]);
        StartTrack(new() { isFXForTarget = true }).OnProcess(1, null);

        // The nameless sound adds no line of its own. The nameless target effect adds the last
        // two, so the order of the two statements above matters.
        string[] expected = ["音效：cut  长度为0", "受击特效名为空", $"空特效:,EntityID:{actor.EntityID},skillGroup:{SkillID}"];
        Assert.Equal(expected, stage.Game.Lines.TakeLast(3).Select(line => line.Text));
    }

    /// <summary>
    /// The root object may not exist before the first effect is created, and that counts as no
    /// effects.
    /// </summary>
    IReadOnlyList<Transform> Effects() => stage.Game.App.World.Find(EffectManager.EFFECT_ROOT_NAME)?.Transform.Children ?? [];

    BaseFxEffect StartTrack(BindArtEffectVO effect)
    {
        var track = new BaseFxEffect(actor, [effect], SkillID);
        track.Start();
        return track;
    }

    BaseGroup StartCombo(EMotionCauseTime when)
    {
        // The pair leads to the motion with id 5 in the same group, which sits at index 1. An
        // index of 1 in the tests therefore means that the switch took place.
        var pair = new MotionLogicPair
        {
            condition = new MotionCondition { conditionType = EMotionConditionType.Normal, parm = [0.15f, 0.15f] },
            cause = new MotionCause { toPlayGroupID = SkillID, toPlaySkillID = 5, motionCauseTime = when },
        };
        var group = new BaseGroup(actor, Group(SkillID, 3, Motion("cut") with { logicPair = [pair] }, Motion("chop", id: 5)), 0);
        group.StartGroup();
        return group;
    }
}
