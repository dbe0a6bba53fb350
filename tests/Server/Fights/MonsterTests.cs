/*
 * Plays short fights on a test map and checks whom monsters hit, how they move and what the
 * player's client is told. Each test joins a player, spawns monsters at an offset from her, lets
 * time pass with Wait, and then reads the recorded messages or the state of the characters. The
 * waits and distances are tuned to the strike times, ranges and life totals in TestFights, so a
 * change there can break these tests.
 */
using System.Numerics;
using CusProtobuf;
using static Vorn.Server.Tests.TestFights;

namespace Vorn.Server.Tests;

public sealed class MonsterTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no case sees the monsters
    /// or messages of another.
    /// </summary>
    readonly MapStage stage = new();

    public void Dispose() => stage.Dispose();

    // The monster stands 3 m west of the player and aims east. The offsets are from the monster.
    [Theory]
    [InlineData(Lion, Stamp, -3.95, 0, true)]
    [InlineData(Lion, Stamp, 4.05, 0, false)]
    [InlineData(Lion, Roar, 4.2, 4.1, true)]
    [InlineData(Lion, Roar, 4.1, 4.2, false)]
    [InlineData(Lion, Roar, 6.05, 0, false)]
    [InlineData(Boar, Charge, 5.95, -0.95, true)]
    [InlineData(Boar, Charge, 3, 1.05, false)]
    [InlineData(Boar, Charge, -0.1, 0, false)]
    public async Task Warned_strike_hits_exactly_the_marked_ground(uint kind, int skill, float east, float north, bool isHit)
    {
        var mira = await stage.Join("Mira");
        var monster = stage.Spawn(kind, mira, -3);
        var used = monster.Kind.Skills.Single(known => known.Id == skill);
        stage.Simulation.Fights.Casting.Start(monster, used, 0, monster.Position, Vector3.UnitX, mira.Character.Uid);
        // The strikes of these three skills fall 1.2 s into the motion. Nothing may have hit at
        // 1.1 s, and the player is moved just before the blow, so her place at the strike decides.
        stage.Wait(1.1);
        Assert.Empty(mira.NumbersOn(mira.Character));
        // Roar is a fan of 90 degrees that reaches 6 m. An offset of 4.2 and 4.1 is 5.87 m away
        // and just under 45 degrees off the axis, so it hits; 4.1 and 4.2 is just over.
        mira.Character.TeleportTo(monster.Position + new Vector3(east, 0, north));
        stage.Wait(0.1);

        Assert.Equal(isHit, mira.NumbersOn(mira.Character).Count == 1);
        Assert.Equal(isHit && skill == Stamp, mira.All<StartKnockRsp>().Count == 1);
        // Stamp knocks and Roar stuns for 1.5 s, while Charge only wounds. The wait below outlasts
        // both effects.
        Assert.Equal(isHit && skill != Charge, !mira.Character.CanAct);
        stage.Wait(1.5);
        Assert.True(mira.Character.CanAct);
    }

    [Fact]
    public async Task Boar_charges_through_its_target_then_comes_back_to_bite()
    {
        var mira = await stage.Join("Mira");
        var boar = stage.Spawn(Boar, mira, -5.5f, thinks: true);
        stage.Wait(3.4);
        // The boar started in the west, so a positive difference proves that it ran past the
        // player.
        Assert.InRange(boar.Position.X - mira.Character.Position.X, 1, 2.5);
        stage.Wait(1.5);
        // The "then" rule of Charge starts Gallop, which has no strikes and so appears among the
        // casts but not among the numbers.
        Assert.Equal([Charge, Gallop, Bite], mira.All<SyncCastSkillRsp>().Select(static cast => cast.skillId));
        Assert.Equal([Charge, Bite], mira.NumbersOn(mira.Character).Select(static number => number.skillId));
    }

    [Fact]
    public async Task Monster_that_is_lured_too_far_dodges_on_its_way_home_and_recovers()
    {
        var mira = await stage.Join("Mira");
        var boar = stage.Spawn(Boar, mira, -7, thinks: true);
        var home = boar.Position;
        mira.Character.TeleportTo(home - new Vector3(21, 0, 0));
        stage.Hurt(mira.Character, boar, 100);
        stage.Wait(7);
        stage.Hurt(mira.Character, boar, 100);
        stage.Wait(4.8);

        Assert.Equal((int)HurtKind.Dodged, mira.NumbersOn(boar)[^1].damageType);
        Assert.Equal(boar.MaxHealth, boar.Health);
        Assert.InRange(boar.Position.DistanceTo(home), 0, 0.1);
        Assert.InRange(mira.All<StartMoveRsp>().Count, 2, 4);
    }

    [Fact]
    public async Task Hare_flees_from_a_blow_and_never_attacks()
    {
        var mira = await stage.Join("Mira");
        var hare = stage.Spawn(Hare, mira, 2, thinks: true);
        stage.Hurt(mira.Character, hare, 1);
        stage.Wait(2.5);
        Assert.InRange(hare.Position.DistanceTo(mira.Character.Position), 5, 6.1);
        Assert.Empty(mira.All<SyncCastSkillRsp>());
    }

    [Fact]
    public async Task Safe_area_stops_blows_in_both_directions()
    {
        var mira = await stage.Join("Mira");
        mira.Character.TeleportTo(new Vector3(-34.5f, 0, -10));
        var boar = stage.Spawn(Boar, mira, 1.5f, thinks: true);
        mira.Cast(Fire);
        stage.Wait(5);
        Assert.Empty(mira.All<SyncActorDamageRsp>());
        Assert.Null(boar.Skills.Latest);
    }

    [Fact]
    public async Task Crowd_that_fights_stays_within_the_budget_and_deaths_are_not_delayed()
    {
        var mira = await stage.Join("Mira");
        var boars = Enumerable.Range(0, 30).Select(i => stage.Spawn(Boar, mira, -1 - (i % 6), i / 6, thinks: true)).ToList();
        mira.Received.Clear();
        for (var second = 0; second < 20; second++)
        {
            mira.Cast(Fire);
            stage.Hurt(mira.Character, boars[second], 1000);
            for (var tick = 0; tick < 10; tick++)
            {
                // Player and last boar are topped up each tick so that the fight lasts all 20 s.
                // Only boars 0 to 19 are killed on purpose.
                mira.Character.Health = 1_000;
                boars[^1].Health = 500;
                stage.Wait(0.1);
                Assert.Contains(mira.All<SyncActorDieRsp>(), death => death.uid == boars[second].Uid);
            }
        }
        // The 20 s are 200 ticks of 0.1 s, hence the factor in the upper bound.
        Assert.InRange(mira.Received.Count, 400, (200 * Outbox.MessagesPerTick) + (2 * Outbox.Burst));
    }
}
