/*
 * Covers what happens when players die, come back, attack each other and fight arena duels. Damage
 * comes either from stage.Hurt, which strikes at once, or from real casts, which need Wait before
 * they land. The tests read the outcome from the messages that both players receive, as some are
 * meant for only one side.
 */
using System.Numerics;
using CusProtobuf;
using static Vorn.Server.Tests.TestFights;

namespace Vorn.Server.Tests;

public sealed class DeathAndDuelTests : IDisposable
{
    readonly MapStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(1, 1, 100)]
    [InlineData(2, -15, 50)]
    public async Task Dead_player_stays_down_until_revived_under_a_shield(int type, float x, long health)
    {
        var (mira, bo) = (await stage.Join("Mira"), await stage.Join("Bo"));
        var (character, spot) = (mira.Character, new Vector3(-15, 0, 1));
        // Moves Mira away from the start at x = 1, so that the two types can be told apart: type 1
        // revives her there with full health, type 2 on the spot with half.
        character.TeleportTo(spot);
        var boar = stage.Spawn(Boar, mira, 2);
        // She is still alive, so this request is refused. It accounts for the errCode 1 that comes
        // before the 0 below.
        mira.Request(new ReliveReq { reliveType = type });
        stage.Hurt(boar, character, 1000);
        mira.Walk(spot, spot + Vector3.UnitZ);
        mira.Cast(Fire);
        stage.Wait(20);
        // The boar's full health shows that the Fire cast by the dead player had no effect.
        Assert.Equal((true, 500), (character.IsDead, boar.Health));
        // Apart from property updates, the death is the last message Bo gets, so neither the step
        // nor the cast was relayed to him.
        Assert.Equal(EProtocol.SyncActorDieRsp, bo.Received.Last(static sent => sent.Id != EProtocol.SyncActorPropRsp).Id);

        mira.Request(new ReliveReq { reliveType = type });
        // This blow would kill, but it comes right after the revival and is reported as shielded.
        stage.Hurt(boar, character, 1000);
        mira.Stop(character.Position);
        stage.Wait(0.1);

        Assert.Equal([1, 0], mira.All<ReliveRsp>().Select(static response => response.errCode));
        Assert.Equal(x, bo.Last<SyncActorReliveRsp>().pos!.x, 0.01);
        Assert.Equal((int)HurtKind.Shielded, mira.NumbersOn(character)[^1].damageType);
        Assert.Equal(health, character.Health);
        Assert.Empty(mira.All<SetIdleRsp>());
        stage.Wait(15);
        // By now the shield has run out, and a player revived with 50 has regained full health.
        Assert.Equal((100, 0), (character.Health, character.Buffs.All.Length));
    }

    [Fact]
    public async Task Loading_player_is_not_hit_and_a_dead_one_is_revived_on_arrival()
    {
        var mira = await stage.Join("Mira");
        var boar = stage.Spawn(Boar, mira, 2);
        mira.Request(new TransferSceneReq { sceneId = TestWorld.Field });
        // The transfer has begun but the client has not yet reported that it is ready, so the blow
        // must miss. After WaitForStartReq the same blow kills.
        stage.Hurt(boar, mira.Character, 1000);
        Assert.False(mira.Character.IsDead);
        mira.Request(new WaitForStartReq());

        stage.Hurt(boar, mira.Character, 1000);
        mira.ChangeMap(TestWorld.Dungeon);
        stage.Wait(0.3);
        Assert.Single(mira.All<SyncActorReliveRsp>());
        Assert.Equal(50ul, mira.UpdatesOf(mira.Character)[^1].fighterProp!.hp);
    }

    [Theory]
    [InlineData((int)FightMode.All, 50, true)]
    [InlineData((int)FightMode.All, 20, false)] // level 2
    [InlineData((int)FightMode.Force, 50, false)]
    [InlineData(99, 50, false)]
    public async Task Attack_on_a_player_needs_the_mode_and_the_level_and_allows_striking_back(int mode, int exp, bool isHit)
    {
        var (mira, bo) = (await stage.Join("Mira"), await stage.Join("Bo"));
        stage.Simulation.Experience.Give(mira.Character.Player, 50);
        stage.Simulation.Experience.Give(bo.Character.Player, exp);
        mira.Request(new SetPkModeReq { pkMode = mode });
        mira.Cast(Combo);
        stage.Wait(0.4);
        mira.Cast(Combo, 1);
        bo.Cast(Combo);
        // Mira's two motions hit Bo, which gives him 30 seconds to strike back although he never
        // changed his own mode. His first Combo falls within that time and hits; the one after 31
        // seconds does not.
        stage.Wait(31);
        bo.Cast(Combo);
        stage.Wait(1);

        // An unknown mode such as 99 is answered with Peace.
        Assert.Equal(mode == 99 ? (int)FightMode.Peace : mode, mira.Last<SetPkModeRsp>().pkMode);
        Assert.Equal(isHit ? (2, 1) : (0, 0), (bo.NumbersOn(bo.Character).Count, bo.NumbersOn(mira.Character).Count));
        Assert.Equal(isHit ? [("Mira", 30)] : [], bo.All<AddDefMaliceRsp>().Select(sent => (sent.data!.nick, sent.data.endTime)));
        Assert.Equal(isHit ? 1 : 0, mira.All<AddAtkMaliceRsp>().Count);
        Assert.Empty(mira.All<AddDefMaliceRsp>());
    }

    [Fact]
    public async Task Player_of_level_8_wins_about_four_arena_duels_of_five()
    {
        const int Duels = 1000;
        var mira = await stage.Join("Mira");
        var player = mira.Character.Player;
        player.Role = player.Role with { Level = 8 };
        var wins = 0L;
        for (var i = 0; i < Duels; i++)
        {
            // Removes the messages of earlier rounds, so that Last can only find the result of
            // this duel.
            mira.Received.Clear();
            mira.ChangeMap(TestWorld.Arena);
            wins += mira.Last<DupPropInitRsp>().prop!.playCount.Single(static term => term.key == "wins").value;
            mira.Request(new LeaveBattleReq());
            mira.Request(new WaitForStartReq());
        }
        // With a chance of 0.8 the wins of 1000 duels have a standard deviation of about 13, so
        // the margin of 50 on either side is rarely missed by luck.
        Assert.InRange(wins, 0.75 * Duels, 0.85 * Duels);
    }
}
