/*
 * Plays skills on a simulated map and checks who is hit, when, and which messages each player
 * receives. A test joins players to the MapStage, sends requests in their name and moves the
 * simulation on with Wait, whose argument is in seconds. It then reads the messages a player has
 * received or the state of the characters. Nothing strikes or ends until Wait lets time pass, so
 * the order of casts and waits is part of each test.
 */
using System.Numerics;
using CusProtobuf;
using static Vorn.Server.Tests.TestFights;

namespace Vorn.Server.Tests;

public sealed class CastTests : IDisposable
{
    readonly MapStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public async Task Cast_is_relayed_and_strikes_on_time_with_a_number_for_the_striker_only()
    {
        var (mira, bo) = (await stage.Join("Mira"), await stage.Join("Bo"));
        var boar = stage.Spawn(Boar, mira, 2);
        mira.Cast(Combo, stamp: 77);
        // The strike falls between 0.1 and 0.2 seconds after the cast, so there is no number yet.
        stage.Wait(0.1);
        Assert.Empty(mira.NumbersOn(boar));
        stage.Wait(0.1);
        var number = Assert.Single(mira.NumbersOn(boar));
        // The boar starts with 500 health, so the last update must show what the damage has left
        // of it.
        Assert.Equal(500 - number.damage, (long)mira.UpdatesOf(boar)[^1].fighterProp!.hp);
        stage.Wait(0.3);

        Assert.Equal([Combo, Fire, Leap, Heal], mira.Last<GetAllSkillListRsp>().list[0].skillIds.Select(s => (int)s.skillId));
        var relayed = Assert.Single(bo.All<SyncCastSkillRsp>());
        Assert.Equal((mira.Character.Uid, Combo, 77ul), (relayed.uid, relayed.skillId, relayed.timestamp));
        Assert.Empty(bo.NumbersOn(boar));
        // Bo gets no damage number but still has to see the boar's new health.
        Assert.Equal(boar.Health, (long)bo.UpdatesOf(boar)[^1].fighterProp!.hp);
    }

    // The target's radius and the tolerance add 0.5 m each.
    [Theory]
    [InlineData(Combo, 3.4, 0, true)]
    [InlineData(Combo, 3.6, 0, false)]
    [InlineData(Combo, 1, 2.6, true)] // 69 degrees to the side
    [InlineData(Combo, 1, -2.9, false)]
    [InlineData(Fire, -3.9, 0, true)]
    [InlineData(Fire, -4.1, 0, false)]
    [InlineData(Leap, 7, 0, true)] // around the landing, not the start
    [InlineData(Leap, 1, 0, false)]
    public async Task Strike_hits_its_area(int skill, float east, float north, bool isHit)
    {
        // With the 1 m from above, a hit at 3.4 and a miss at 3.6 put Combo's own reach at about
        // 2.5 m, and Fire's is about 3 m in the same way. The miss at 1 east and -2.9 north lies
        // 71 degrees to the side, just beyond the 69 that still hit.
        var mira = await stage.Join("Mira");
        var boar = stage.Spawn(Boar, mira, east, north);
        mira.Cast(skill);
        stage.Wait(0.6);
        Assert.Equal(isHit, boar.Health < boar.MaxHealth);
    }

    [Theory]
    [InlineData(Combo, 0.3, Combo, 1, true)]
    [InlineData(Combo, 0.1, Combo, 1, false)] // long before the key frame
    [InlineData(Fire, 0.5, Combo, 1, false)] // out of order
    [InlineData(Combo, 0.5, Combo, 2, false)]
    [InlineData(Combo, 0.5, Combo, -1, false)]
    [InlineData(Fire, 0.9, Fire, 0, true)]
    [InlineData(Fire, 0.7, Fire, 0, false)] // cooling down
    [InlineData(Combo, 0.5, Bite, 0, false)] // not a skill of the career
    public async Task Cast_that_breaks_a_rule_is_refused(int first, double delay, int second, int motion, bool isAccepted)
    {
        var mira = await stage.Join("Mira");
        var casts = 0;
        // Counts the accepted casts. The first one is always accepted, so a total of 2 means that
        // the second was too, and 1 that it was refused.
        stage.Simulation.Fights.Casting.Started += (_, _) => casts++;
        mira.Cast(first);
        stage.Wait(delay);
        mira.Cast(second, motion);
        Assert.Equal(isAccepted ? 2 : 1, casts);
    }

    [Fact]
    public async Task Early_casts_gain_no_speed()
    {
        var mira = await stage.Join("Mira");
        var lion = stage.Spawn(Lion, mira, 2);
        for (var tick = 0; tick < 100; tick++)
        {
            mira.Cast(Combo);
            stage.Wait(0.1);
        }
        // The 100 attempts span 10 seconds, but only about 25 strike, one every 0.4 seconds.
        // Asking more often must not raise that rate.
        Assert.InRange(mira.NumbersOn(lion).Count, 24, 26);
    }

    [Fact]
    public async Task Cooldown_is_sent_in_server_time_and_outlasts_a_map_change()
    {
        var mira = await stage.Join("Mira");
        stage.Wait(1);
        mira.Cast(Heal);
        stage.Wait(1);
        mira.ChangeMap(TestWorld.Dungeon);
        stage.Wait(1);
        mira.Cast(Heal);
        stage.Wait(0.1);

        // Heal is cast after 1 second and is ready again at 13,000 ms, a cooldown of 12 seconds.
        // All three messages give the same end, so neither the map change nor the refused second
        // cast has restarted it.
        Assert.Equal([13_000, 13_000, 13_000], mira.All<SkillCdRsp>().Select(static sent => sent.cdList.Single().cdTime));
        // An accepted second Heal would have left its buff here.
        Assert.Empty(mira.Character.Buffs.All);
    }

    [Fact]
    public async Task Leap_moves_the_caster_by_the_tables_distance()
    {
        var (mira, bo) = (await stage.Join("Mira"), await stage.Join("Bo"));
        stage.Wait(0.1);
        mira.Cast(Leap);
        stage.Wait(0.5);
        // The leap covers 6 m, the length of the relayed direction, and so takes Mira from x = 1
        // to 7.
        Assert.Equal(7, mira.Character.Position.X, 0.05);
        // The client reports the same landing point. No SetIdleRsp may follow, as that would mean
        // the server has corrected her position.
        mira.Stop(new Vector3(7, 0, 1));

        Assert.Empty(mira.All<SetIdleRsp>());
        Assert.Equal(6, bo.Last<SyncCastSkillRsp>().dir.ToVector().Length(), 0.01);
    }

    [Fact]
    public async Task Cast_from_an_impossible_position_strikes_nothing()
    {
        var mira = await stage.Join("Mira");
        var boar = stage.Spawn(Boar, mira, -20);
        // Claims to stand at the boar, 20 m away, with a direction that is not a number. The
        // server must go by its own position and answer with one correction.
        mira.Request(new CastSkillReq { skillId = Fire, pos = boar.Position.ToMessage(), dir = Vector3.NaN.ToMessage() });
        stage.Wait(1);
        Assert.Empty(mira.NumbersOn(boar));
        Assert.Single(mira.All<SetIdleRsp>());
    }

    [Fact]
    public async Task Burn_stacks_up_to_its_limit_and_ends()
    {
        var mira = await stage.Join("Mira");
        var lion = stage.Spawn(Lion, mira, 2);
        // The first Fire adds the burn with one stack, the second raises it to two, and the third
        // leaves it at two but still sends an update.
        for (var cast = 0; cast < 3; cast++)
        {
            mira.Cast(Fire);
            stage.Wait(1.2);
        }
        stage.Wait(5);

        Assert.Equal(1, Assert.Single(mira.All<SyncAddBuffRsp>()).addList[0].buffs[0].stackNum);
        Assert.Equal([2, 2], mira.All<SyncUpdateBuffRsp>().Select(static sent => sent.updateList[0].buffs[0].stackNum));
        Assert.Equal([Burning], Assert.Single(mira.All<SyncDelBuffRsp>()).delList[0].buffs);
        var burns = mira.NumbersOn(lion).Where(static number => number.buffId == Burning);
        // Damage varies a little, so it is divided by 10 and rounded, which gives the number of
        // stacks at each burn.
        Assert.Equal([1, 2, 2, 2, 2, 2], burns.Select(static number => Math.Round(number.damage / 10.0)));
    }

    [Fact]
    public async Task Heal_restores_life_each_second_up_to_the_maximum()
    {
        var mira = await stage.Join("Mira");
        mira.Character.Health = 75;
        mira.Character.LastFightTime = 0;
        mira.Cast(Heal);
        stage.Wait(4);
        // Healing is shown as negative damage. From 75 to the maximum of 100 only 25 is missing,
        // so the third step gives 5 instead of 10.
        Assert.Equal([-10, -10, -5], mira.NumbersOn(mira.Character).Select(static number => number.damage));
    }

    [Fact]
    public async Task Stun_cancels_the_pending_strike_and_holds_the_player_until_it_ends()
    {
        var mira = await stage.Join("Mira");
        var boar = stage.Spawn(Boar, mira, 2);
        var start = mira.Character.Position;
        mira.Cast(Combo);
        // The stun arrives before the strike is due, so the Combo that has already started must
        // not hit.
        stage.Simulation.Fights.Buffs.Apply(mira.Character, Stunned, boar);
        stage.Wait(0.5);
        mira.Cast(Fire);
        mira.Walk(start, start + Vector3.UnitZ);
        stage.Wait(1);
        Assert.Equal((start, 0), (mira.Character.Position, mira.NumbersOn(boar).Count));
        // One update is sent when the stun begins and one when it ends, with -1 for the end.
        Assert.Equal([0, -1], mira.UpdatesOf(mira.Character).Select(static update => update.fighterProp!.dizzy));

        // The same step that was ignored during the stun is accepted now.
        mira.Walk(start, start + Vector3.UnitZ);
        Assert.True(mira.Character.IsMoving);
    }
}
