/*
 * Plays skills on a monster and checks when they end, warn and hit, then tests the release
 * schedule of BaseSkillRanges on its own. The first tests send a SkillIndexMotionCommand through
 * SimulateCmd and step the stage, so motion, dash, warning and strike run together. The others
 * build ranges straight from effect rows, call Start and feed OnProcess with time steps, which
 * shows exactly which step releases. Effect rows must be loaded before the ranges or the cast that
 * use them.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.Game.Tests.HitStage;

namespace Vorn.Game.Tests;

public sealed class SkillHandlerTests : IDisposable
{
    static readonly Vector3 Start = MotionStage.Start;

    readonly HitStage stage = new();

    Actor Monster => stage.Monster;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Without a dash the motion's length decides, halved at double attack speed. With one, 2 units
    /// at speed 10 take 0.2 s, or 0.1 s at double speed, over the same distance.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0, MotionContent.Length)]
    [InlineData(0, 2, 0, MotionContent.Length / 2)]
    [InlineData(10, 1, 2, 0.2f)]
    [InlineData(10, 2, 2, 0.1f)]
    public void Skill_ends_with_its_motion_or_its_dash(float dashSpeed, float attackSpeed, float distance, float duration)
    {
        // The inverse power cancels the exponent applied to attack speed, so the motion really
        // runs attackSpeed times as fast.
        Monster.ActData.AttackSpeed *= MathF.Pow(attackSpeed, 1 / Config.AttackSpeedPowNum);
        var dash = new Vector3(-2, 0, 0);
        Monster.SimulateCmd(new SkillIndexMotionCommand(0) { startPos = Start, dir = dash, speed = dashSpeed, targetID = 7 });

        // One frame before the expected end the skill must still run; two frames after it the
        // monster must be idle.
        stage.Step(duration - MotionStage.Frame);
        Assert.Equal((SkillState, 7u), (Monster.State(), Monster.SkillTarget));
        stage.Step(3 * MotionStage.Frame);

        Assert.Equal(IdleState, Monster.State());
        Monster.AssertAt(Start - (Vector3.UnitX * distance), 0.15f);
        // The monster turns towards the command's direction even when the dash speed is zero.
        Assert.Equal(-1, Monster.Trans!.Forward.X, 0.001f);
    }

    [Fact]
    public void Cast_warns_until_its_strike_and_then_hits()
    {
        stage.LoadEffects(Attack(ESkillRangeType.Square, 0, 4, 1));
        stage.TeachMonster(strikeTime: 0.3f);
        stage.ShowWarnings();
        stage.Player.Pos = Start - (Vector3.UnitX * 3);
        // The steep Y part of the direction must be ignored: the warning checked below still
        // points level along negative X.
        Monster.SimulateCmd(new SkillIndexMotionCommand(0) { timeStamp = 1, startPos = Start, dir = new Vector3(-1, 5, 0) });

        // The strike is at 0.3 s, so this stops just before it, and the next quarter second passes
        // it.
        stage.Step(0.25f);
        var warning = Assert.Single(stage.Warnings());
        Assert.True(Vector3.Distance(Start - Vector3.UnitX, Vector3.Transform(Vector3.UnitZ, warning.ToWorld)) < 0.1f);
        Assert.True(stage.Player.ActStateControl!.lastGetHurtVO.IsNull);
        stage.Step(0.25f);
        Assert.Empty(stage.Warnings());
        Assert.Equal(Monster.GUID, stage.Player.ActStateControl.lastGetHurtVO.casterID);
    }

    // The ranges have a parent that the motion lacks, so they release without a roll.
    [Theory]
    [InlineData(0.25f, "..x.x.x...")]
    [InlineData(4f, ".xxx......")]
    public void Range_releases_on_schedule_and_at_most_once_a_step(float step, string expected)
    {
        var row = Attack(ESkillRangeType.Circle, -1, 1);
        row.atkTimes = 3;
        row.releaseDT = 0.5f;
        row.parentID = 99;
        stage.LoadEffects(row);
        var ranges = Ranges(0.5f, EffectID, 5);

        // Before Start there is no result list at all, only null.
        Assert.Null(ranges.OnProcess(step));
        Assert.Equal(expected, Run(ranges, step, 10));
        // The second run must match the first, which shows that Start resets the elapsed time and
        // the release count. Effect 5 has no row and is reported once over both runs.
        Assert.Equal(expected, Run(ranges, step, 10));
        Assert.Single(stage.Content.Stage.Lines, line => line.Text.StartsWith("找不到技能效果:5,", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(0, 10000)]
    [InlineData(1, 1)]
    public void Failed_roll_delays_the_release_and_the_seed_decides(uint chance, long threshold)
    {
        var row = Attack(ESkillRangeType.Circle, -1, 1);
        row.chance = chance;
        stage.LoadEffects(row);
        var ranges = Ranges(0, EffectID);

        // Counts how many rolls fail for a seed, then replays that seed: each failed roll must
        // cost one step before the release. Chance 0 is compared with the threshold 10000, not
        // with zero.
        for (var seed = 1_700_000_000_000; seed < 1_700_000_000_020; seed++)
        {
            Help.SetSeed(seed);
            var failures = 0;
            while (Help.GetRandomByTime() > threshold) failures++;
            // The seed is set again so that the ranges draw the same numbers as the count above.
            Help.SetSeed(seed);
            Assert.Equal(new string('.', failures) + "x..", Run(ranges, 0.1f, failures + 3));
        }
    }

    [Fact]
    public void Ranges_that_are_each_others_parent_still_release()
    {
        stage.LoadEffects(
            new SkillEffectEContCS { id = 1, parentID = 2, atkTimes = 1 },
            new SkillEffectEContCS { id = 2, parentID = 1, atkTimes = 1 });
        var ranges = Ranges(0, 1, 2);
        ranges.Start();

        // Neither range waits for the other; both release in the first step.
        Assert.Equal([1, 2], ranges.OnProcess(0.1f)!);
    }

    /// <summary>Restarts the ranges and returns one character per step: x for a release.</summary>
    static string Run(BaseSkillRanges ranges, float step, int steps)
    {
        ranges.Start();
        return string.Concat(Enumerable.Range(0, steps).Select(_ => ranges.OnProcess(step)!.Count > 0 ? 'x' : '.'));
    }

    BaseSkillRanges Ranges(float castTime, params int[] effects) =>
        new(Monster, false, [.. effects.Select(id => new SkillRangeVO { skillRangeVOID = id, castTime = castTime })], 0, 0);
}
