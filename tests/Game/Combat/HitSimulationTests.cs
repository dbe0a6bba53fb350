/*
 * Checks which actors an attack reaches, when it hurts them, and what is announced or subtracted
 * as a result. Attack rows are built by the hit stage and wrapped by Check into a cast at the
 * current time. GetTargetsByType looks at the area alone, CalculateCatch applies a hit at once,
 * and CastCatch spreads hits over later frames, which the test has to step through.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using static Vorn.Core.ESkillRangeType;
using static Vorn.Game.Tests.HitStage;

namespace Vorn.Game.Tests;

public sealed class HitSimulationTests : IDisposable
{
    readonly HitStage stage = new();

    static SimulateCatchManager Hits => SimulateCatchManager.Instance;

    Actor Player => stage.Player;

    Actor Monster => stage.Monster;

    float Now => stage.Content.Stage.App.Clock.Time;

    public void Dispose() => stage.Dispose();

    // The caster faces +x, and the target's radius is 0.5.
    [Theory]
    [InlineData(Square, 0, 4, 2, 4.5f, 1.5f, true)]
    [InlineData(Square, 0, 4, 2, 4.6f, 0, false)]
    [InlineData(Square, 0, 4, 2, 2, -1.6f, false)]
    [InlineData(Square, 0, 4, 2, -1, 0, false)]
    [InlineData(Square, -1, 4, 2, -1, 0, true)]
    [InlineData(Circle, -3, 3, 0, 0, -3.5f, true)]
    [InlineData(Circle, 0, 6, 0, 0, -3.6f, false)]
    [InlineData(Fan, -3, 3, 180, 0.1f, 3, true)]
    [InlineData(Fan, -3, 3, 180, 0, 3, false)]
    [InlineData(Fan, -3, 3, 90, 0, 0, true)]
    [InlineData(Bullet, -3, 3, 90, 1, 0, false)]
    public void Area_decides_the_hit(ESkillRangeType shape, float min, float max, float width, float x, float z, bool isHit)
    {
        // The facing is neither level nor of unit length, and the target stands 9 higher. The
        // results must depend on the ground plane alone.
        Monster.ToFaceDir = new Vector3(2, 1, 0);
        Player.Pos = Monster.Pos + new Vector3(x, 9, z);
        Player.ActData.Radius = 0.5f;
        // A square 4 long and 2 wide, widened by the radius of 0.5, reaches x = 4.5 and z = 1.5,
        // edges included. A circle from -3 to 3 reaches 3 + 0.5, and one from 0 to 6 does no
        // better, which fits a radius of half the span. A target right at the side of a 180 degree
        // fan is missed.
        var check = Check(Monster, Attack(shape, min, max, width));

        // The result may be null, which counts as no hit.
        Assert.Equal(isHit, Hits.GetTargetsByType(check, out _)?.Contains(Player) ?? false);
        Player.IsDead = true;
        Assert.Empty(Hits.GetTargetsByType(check, out _) ?? []);
    }

    [Fact]
    public void Offset_moves_a_fans_apex_and_the_force_centre_but_not_the_reach()
    {
        var row = Attack(Fan, -3, 3, 90);
        row.offset = "[2,0,0]";
        Monster.ToFaceDir = Vector3.UnitX;
        bool IsHitAt(float x)
        {
            Player.Pos = Monster.Pos + (Vector3.UnitX * x);
            var hit = Hits.GetTargetsByType(Check(Monster, row), out var center);
            // The centre is a ground position made of X and Z. It is checked for misses as well as
            // hits.
            Assert.Equal(new Vector2(Monster.Pos.X + 2, Monster.Pos.Z), center);
            return hit!.Count > 0;
        }

        // The apex lies at x = 2, so 1 is behind it and 2.5 in front. The target at 4.5 is just
        // 2.5 from the apex but 4.5 from the caster, beyond the reach of 3.
        Assert.Equal((false, true, false), (IsHitAt(1), IsHitAt(2.5f), IsHitAt(4.5f)));
    }

    [Theory]
    [InlineData(2, 0.3f, 3, "[]", new[] { 0.3, 0.8, 1.3 })]
    [InlineData(2, 0, 1, "[0.2,0.3,0.3]", new[] { 0.2, 0.5, 0.8 })]
    [InlineData(2, 0, 1, null, new[] { 0.0 })]
    [InlineData(1, 0, 1, "[]", new double[0])]
    [InlineData(2, 0, 0, "[]", new double[0])]
    public void Each_step_of_each_release_hurts(uint camp, float delay, uint releases, string? steps, double[] expected)
    {
        // A delay of 0.3 and three releases 0.5 apart give 0.3, 0.8 and 1.3. Hurt steps add up, so
        // 0.2, 0.3, 0.3 give 0.2, 0.5 and 0.8. Missing or empty steps mean one hit per release,
        // while zero releases or the other camp value give none.
        var row = Attack(Circle, -3, 3);
        row.targetCamp = camp;
        row.atkDelay = delay;
        row.atkTimes = releases;
        row.releaseDT = 0.5f;
        row.hurtDT = steps!;

        var (start, control) = (Now, Player.ActStateControl!);
        List<double> times = [];

        Hits.CastCatch(Check(Monster, row));
        while (Now < start + 2)
        {
            // The time is read before the step, because stepping also moves the clock and would
            // date the hit one frame late.
            var time = Now - start;
            stage.Step();
            if (!control.lastGetHurtVO.IsNull) times.Add(Math.Round(time, 1));
            // The last hurt is cleared after each frame, or one hit would be counted again in the
            // frames that follow.
            control.lastGetHurtVO = default;
        }

        Assert.Equal(expected, times);
    }

    [Fact]
    public void Only_the_local_players_hit_on_a_boss_is_announced()
    {
        ((OnLineMonsterData)Monster.ActData).MonsterType = 3;
        Monster.ActData.MonsterID = 77;
        var other = ActorManager.Instance.CreatePlayerHero(50, null, Monster.Pos, 0);
        // The policy offers the boss as a target, besides its being a monster.
        BattleTargetManager.Instance.OnAtkModeChange(0, (double)EAttackPolicy.peace);
        List<object?> bosses = [];
        NotificationManager.Instance.AddMessage(ENotificationInfo.BossHurt, (_, id) => bosses.Add(id));

        Hits.CalculateCatch(Check(other, Attack(Circle, -3, 3)));
        Assert.Empty(bosses);
        Hits.CalculateCatch(Check(Player, Attack(Circle, -3, 3)));
        // The boss is offered in two ways, yet its id is announced once. The other player's
        // earlier hit announced nothing.
        Assert.Equal([77], bosses);
    }

    [Theory]
    [InlineData(2, 1, 10, "OFF_LINE_PLAYER_HIT LV_DIFF_TOO_MUCH")]
    [InlineData(2, 0, 9, "")]
    [InlineData(1, 1, 10, "")]
    public void Unfair_hit_on_an_invader_is_announced(int side, int hangup, int levelGap, string expected)
    {
        var other = ActorManager.Instance.CreatePlayerHero(50, null, Player.Pos, 0);
        other.ActData.invadeID = side;
        other.ActData.hangup = hangup;
        other.ActData.Level = Player.ActData.Level + levelGap;

        // The limit itself counts as too much: a gap of 10 is announced and one of 9 is not.
        // Neither notice is sent for side 1.
        LevelManager.Instance.DupConfig = new DupConfigEContCS { lvlDifference = 10 };
        List<string> posted = [];
        NotificationManager.Instance.AddCommand(NoticeCommand.OFF_LINE_PLAYER_HIT, posted.Add);
        NotificationManager.Instance.AddCommand(NoticeCommand.LV_DIFF_TOO_MUCH, posted.Add);

        Hits.CheckIsOfflinePlayer(Player, other);
        Hits.CheckIsLvDiffTooMuch(Player, other);

        Assert.Equal(expected, string.Join(' ', posted));
    }

    // An unknown fighter's power is 1. The damage of 2.5 rounds to 2, and the follower's 3.5 to 4.
    [Theory]
    [InlineData(EdupTypeECont.Robot, 1, 10, 4)]
    [InlineData(EdupTypeECont.Robot, 1, 3, 0)]
    [InlineData(EdupTypeECont.Robot, 0, 10, 10)]
    [InlineData(EdupTypeECont.Outdoor, 1, 10, 10)]
    public void Hit_deals_damage_only_to_the_other_camp_of_a_robot_dungeon(EdupTypeECont map, int camp, ulong life, ulong left)
    {
        // The property is tied to the attack by the effect id. Both damages apply, so 10 - 2 - 4
        // leaves 4.
        var property = new RobPropertyECont { id = 1, skillEffect = EffectID, atk = 2.5f, followerAtk = 3.5f };
        stage.Content.LoadTables(RobotTable.LoadData, new RobPropertyECont_Assemble { robPropertyEContList = { property } });
        LevelManager.Instance.CurDupType = map;
        var robot = ActorManager.Instance.CreatePlayerHero(50, null, Player.Pos, 0);
        robot.ActData.campID = camp;
        // Life is unsigned, so with 3 left the damage of 6 has to stop at 0 instead of wrapping
        // round to a huge number.
        Player.ActData.MaxHP = life;
        Player.ActData.HP = life;

        Hits.CalculateCatch(Check(robot, Attack(Circle, -3, 3)));

        Assert.Equal(left, Player.ActData.HP);
    }

    /// <summary>
    /// The cast is stamped with the clock's current time, so delays count from the moment of this
    /// call.
    /// </summary>
    CatchVO Check(Actor caster, SkillEffectEContCS row) =>
        new() { casterID = caster.GUID, castTime = Now, skillRange = new SkillEffectEContAfterOp(row) };
}
