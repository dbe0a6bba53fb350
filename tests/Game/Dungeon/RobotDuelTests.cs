/*
 * Checks how RobPVPManager turns the server's duel data into fighters, hit points and a single end
 * notification. Data is set first; then CreateTargetActor takes one fighter's share of it for each
 * position, and StartFight gives the hit points. Start wraps these last two steps, while two tests
 * let ClientBornDealer.Prepare create the fighters. The manager is a shared instance, so the later
 * tests check that one duel leaves nothing to the next.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

/// <summary>The duel's bookkeeping, with fighters that have no models. tests/World has the robots' fight.</summary>
public sealed class RobotDuelTests : IDisposable
{
    const int Partners = 1, Opponents = 2;

    /// <summary>
    /// The looks of one fighter, eight values long. Several fighters are passed as one array with
    /// their looks joined.
    /// </summary>
    static readonly int[] Look = [1, 0, 3, 4, 0, -1, 1, 1];

    readonly ActorStage stage = new();
    readonly Actor player;

    public RobotDuelTests()
    {
        // With these constants a Ce of 100 gives 100 * 10 = 1000 hit points, and the winning side
        // gets 50 percent more, 1500.
        stage.SetConstants((28009, "10"), (28010, "50"));
        player = stage.AddPlayer();
        Duel.Init();
    }

    static RobPVPManager Duel => RobPVPManager.Instance;

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(1, 1500, 3000, 3000, 4000)]
    [InlineData(0, 1000, 2000, 4500, 6000)]
    [InlineData(2, 1000, 2000, 4500, 6000)]
    public void Winning_side_gets_more_hit_points(long isWin, ulong own, ulong partner, ulong first, ulong second)
    {
        Assert.Equal([0, 0, 1, 1, 0, 0, 0, 0], Duel.GetBothSideHPAndHpMax());
        // The numbers are the player's Ce, the result, the partner's Ce and then the opponents'.
        // Only a result of 1 favours the player's side; 0 and 2 both favour the opponents.
        Duel.SetCurrentRobInfo2([.. Look, .. Look, 9], Look, [100, isWin, 200, 300, 400], ["Bo", "A", "B"]);

        // The third opponent has no data of its own.
        var fighters = Start(Opponents, Partners, 0, Opponents);

        // Pairs of current and maximum hit points: the player, the partner, then the opponents,
        // although an opponent was created first.
        Assert.Equal([own, own, partner, partner, first, first, second, second, first, first], Duel.GetBothSideHPAndHpMax());
        // In order of creation. Camp 0 takes an opponent's data as well, and the extra opponent
        // reuses that of A.
        Assert.Equal(
            [("A", 2, 300), ("Bo", 1, 200), ("B", 0, 400), ("A", 2, 300L)],
            fighters.Select(static actor => (actor.ActData.NickName, actor.ActData.campID, Duel.GetTargetCe(actor.GUID))));
        // The player is not a target, so its Ce reads as 1 there and is found in MyCe.
        Assert.Equal((100, 1), (Duel.MyCe, Duel.GetTargetCe(player.GUID)));
    }

    [Theory]
    [InlineData(new[] { 2 }, 2)]
    [InlineData(new[] { 4 }, 1)]
    [InlineData(new[] { 1 }, 0)]
    [InlineData(new[] { 4, 2 }, 2)]
    [InlineData(new[] { 4, 2, 0 }, 1)]
    public void Single_opponent_takes_its_sex_from_the_eighth_value_or_the_role_type(int[] lastValues, int sex)
    {
        // Here the opponent's Ce comes first, then the player's, then the result. The eighth value
        // counts only when there are exactly eight; with seven or nine the seventh decides, where
        // 4 gives 1.
        Duel.SetCurrentRobInfo([.. Look[..6], .. lastValues], [300, 100, 1], ["A"]);

        var opponent = Assert.Single(Start(Opponents));

        Assert.Equal((sex, 3000UL, 1500UL), (opponent.ActData.sex, opponent.ActData.HP, player.ActData.HP));
    }

    [Fact]
    public void Incomplete_data_is_ignored_and_leaves_the_position_empty()
    {
        // Three calls, each short of something: look values, the result, and the opponent's name.
        Duel.SetCurrentRobInfo(Look[..6], [300, 100, 1], ["A"]);
        Duel.SetCurrentRobInfo(Look, [300, 100], ["A"]);
        Duel.SetCurrentRobInfo2(Look, Look, [100, 1, 200, 300], ["Bo"]);

        Assert.Empty(Start(Partners, Opponents));
        Assert.Equal(0, Duel.MyCe);
        Assert.Equal(4, stage.Game.Errors.Count());
    }

    [Fact]
    public void Fight_goes_on_while_a_partner_lives_and_its_end_is_posted_once()
    {
        Duel.SetCurrentRobInfo2(Look, Look, [100, 0, 200, 300], ["Bo", "A"]);
        var fighters = Start(Partners, Opponents);
        var ends = 0;
        NotificationManager.Instance.AddCommand(NoticeCommand.ROB_PVP_END, _ => ends++);

        // The player's fall does not end the fight because the partner lives. The partner's does,
        // and the opponent's later fall posts nothing more.
        Assert.Equal([0, 1, 1], fighters.Prepend(player).Select(Kill));

        Duel.DestroyTargetActor();
        Assert.Equal([player], stage.Registry.GetActorsByType(EActorType.OnLinePlayer));

        int Kill(Actor actor)
        {
            // Hit points go to zero before the call, as the manager is told of a fall that has
            // already happened.
            actor.ActData.HP = 0;
            Duel.OnHPReachZero(actor);
            return ends;
        }
    }

    [Fact]
    public void Preparing_the_map_again_replaces_the_fighters()
    {
        Duel.SetCurrentRobInfo(Look, [300, 100, 1], ["A"]);
        var dealer = new ClientBornDealer();
        dealer.Init(new() { clientBornPositionVOArray = [new() { id = 1, camp = Opponents, position = ActorStage.Center }] });
        dealer.Prepare();

        dealer.Prepare();

        // Start without camps creates nobody and returns the fighters that Prepare left.
        Assert.Equal("A", Assert.Single(Start()).ActData.NickName);
        Assert.Equal([1500, 1500, 3000, 3000, 0, 0, 0, 0], Duel.GetBothSideHPAndHpMax());
    }

    [Fact]
    public void Second_duel_on_the_same_map_has_its_own_fighters()
    {
        Duel.SetCurrentRobInfo2([.. Look, .. Look], Look, [100, 1, 200, 300, 400], ["Bo", "A", "B"]);
        Start(Opponents, Opponents, Partners);
        var dealer = new ClientBornDealer();
        dealer.Init(
            new() { clientBornPositionVOArray = [new() { id = 1, camp = Opponents }, new() { id = 2, camp = Opponents }] });

        Duel.SetCurrentRobInfo(Look, [500, 100, 1], ["C"]);
        // A second call adds an opponent instead of replacing the first, so the two positions get
        // C and D. Nobody from the earlier duel may remain.
        Duel.SetCurrentRobInfo(Look, [600, 100, 1], ["D"]);
        dealer.Prepare();

        Assert.Equal(["C", "D"], Start().Select(static actor => actor.ActData.NickName));
    }

    [Fact]
    public void Duel_that_was_left_early_does_not_end_the_next_one()
    {
        var ends = 0;
        NotificationManager.Instance.AddCommand(NoticeCommand.ROB_PVP_END, _ => ends++);
        Duel.SetCurrentRobInfo(Look, [300, 100, 1], ["A"]);
        Start(Opponents);
        // Leaves before the fight has ended, so the player's fall below must not be counted for
        // it.
        Duel.DestroyTargetActor();

        // The robots strike as soon as they have models. Hit points are given when the map starts.
        Duel.OnHPReachZero(player);
        Assert.Equal(0, ends);
    }

    List<Actor> Start(params int[] camps)
    {
        foreach (var camp in camps) Duel.CreateTargetActor(ActorStage.Center, 0, camp);
        Duel.StartFight();
        // Fighters have the same actor type as the player, who has to be filtered out.
        return stage.Registry.GetActorsByType(EActorType.OnLinePlayer).FindAll(actor => actor != player);
    }
}
