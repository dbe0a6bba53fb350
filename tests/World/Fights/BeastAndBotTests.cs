/*
 * Checks how bots and monsters treat one player, on the server and in her client at once. The
 * constructor joins Mira before each test; `mira` is her character on the server, while
 * ActorManager holds what her client shows. Put takes her to the scene, the stage runs until
 * something has happened, and the assertions compare the two sides.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>The sample world's monsters and bots, with its real rules and skill timings.</summary>
public sealed class BeastAndBotTests : IDisposable
{
    const uint Boar = 10002;

    readonly WorldStage stage = new() { FrameLength = 1 / 15.0 };
    readonly PlayerCharacter mira;
    readonly Simulation simulation;

    public BeastAndBotTests()
    {
        Client = stage.Join("Mira");
        mira = stage.Character("Mira");
        simulation = stage.Simulation;
    }

    GameClient Client { get; }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void New_player_is_left_alone_while_the_hunter_hunts_and_the_bandit_waits_for_level_3()
    {
        var bots = mira.Map.Creatures.OfType<Bot>().ToList();
        var bandit = bots.Single(static bot => bot.IsOutlaw);
        var huntersKills = 0;
        simulation.Fights.Damage.Killed += (killer, _) => huntersKills += killer is Bot ? 1 : 0;
        // Nobody would see the hunter from the born point, but everybody would hear the blows.
        stage.Wait(15);
        Assert.Equal(0, huntersKills);
        Put(bots.Single(static bot => bot.Role.Career == 2).Home);
        stage.Wait(45);
        Put(bandit.Home);
        stage.Wait(5);
        // Negative infinity means that she has not fought at all, not even in the five seconds at
        // the bandit's home.
        Assert.Equal(double.NegativeInfinity, mira.LastFightTime);
        Assert.InRange(huntersKills, 1, 5);

        while (mira.Level < Hostility.PvpLevel) simulation.Experience.Give(mira.Player, 50);
        // She still stands where nobody touched her before. With the level gained above, the first
        // wound must come within five seconds.
        stage.StepUntil(() => mira.Health < mira.MaxHealth, seconds: 5);
        Assert.True(PlayerIToAController.Instance.AIButtonPress());
        stage.StepUntil(() => bandit.IsDead, seconds: 20);
        stage.StepUntil(() => !bandit.IsDead, seconds: 20);
        Assert.False(mira.IsDead);
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Client_shows_the_boar_where_its_charge_has_taken_it()
    {
        Put(new Vector3(0, 0, -14));
        var boar = simulation.Population.SpawnMonster(mira.Map, new Spawn(0, new Vector3(1, 0, -18), 0, 1, Boar, 0));
        var start = boar.Position;
        stage.StepUntil(() => boar.Skills.Latest is { Skill.DashSpeed: > 0 }, seconds: 3);
        stage.Wait(0.6);

        // The spot asked for is about 4.1 m from Mira, so a charge of at least 5 m is longer than
        // the way to her.
        Assert.InRange(boar.Position.DistanceTo(start), 5, 6.1);
        Assert.InRange(ActorManager.Instance.GetActorByUID(boar.Uid)!.Pos.DistanceTo(boar.Position), 0, 0.3);
        Assert.Equal(mira.Health, (long)ActorManager.Instance.Player!.ActData!.HP);
        Assert.InRange(mira.Health, 1, mira.MaxHealth - 1);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Walk_that_resumes_after_a_knock_or_a_stun_is_reported_again(bool isKnock)
    {
        const int Stunned = 5;
        stage.FrameLength = 1 / 30.0;
        Put(new Vector3(16, 0, -15));
        // The list is a copy, because Remove changes the map's entities during the loop.
        foreach (var monster in mira.Map.Entities.OfType<Monster>().ToList()) mira.Map.Remove(monster);
        stage.Wait(0.3);
        Assert.True(PlayerIToAController.Instance.AIButtonPress());
        // More than 6 m must remain, so that after the interruption there is way enough for the 4
        // m awaited below.
        stage.StepUntil(() => mira.IsMoving && mira.Position.DistanceTo(mira.Destination) > 6, seconds: 5);
        if (isKnock) mira.Knock(Vector3.UnitZ, 0.5f);
        else simulation.Fights.Buffs.Apply(mira, Stunned, mira);
        var stop = mira.Position;

        stage.StepUntil(() => ActorManager.Instance.Player!.Pos.DistanceTo(stop) > 4, seconds: 5);
        // Had the client resumed without a report, the server's character would have stayed near
        // the stop, over 4 m behind.
        Assert.InRange(ActorManager.Instance.Player!.Pos.DistanceTo(mira.Position), 0, 1);
    }

    /// <summary>
    /// Moves the character on the server and then tells the client with a message, because
    /// TeleportTo is followed by a check of both sides in the tests. The position is first brought
    /// to the nearest ground; if there is none, Value throws.
    /// </summary>
    void Put(Vector3 position)
    {
        mira.TeleportTo(mira.Map.Ground.Nearest(position)!.Value);
        mira.Player.Send(new SetIdleRsp { uid = mira.Uid, pos = mira.Position.ToMessage() });
        stage.Wait(0.3);
    }
}
