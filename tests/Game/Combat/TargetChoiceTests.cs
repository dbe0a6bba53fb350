/*
 * Checks whom the player may attack, whom a search finds and which target stays selected. The
 * constructor chains the parts over one FakeWorld: malice lists feed the rules, both feed the
 * search, and rules and search feed the selection. Tests place actors along the X axis at a
 * distance from the player, who stands at 0, then change policy, map flags, positions or server
 * time in that world and ask again. Callbacks given to the constructor record name refreshes and
 * travel stops.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using static Vorn.Core.BattleTargetManager;
using static Vorn.Core.BattleTargetManager.ETargetType;
using static Vorn.Core.EAttackPolicy;

namespace Vorn.Game.Tests;

/// <summary>The rules of target choice, on a world that the test fills by hand.</summary>
public sealed class TargetChoiceTests : IDisposable
{
    readonly GameStage game = new();
    readonly FakeWorld world = new();
    /// <summary>
    /// Actors passed to the name callback, in order of the calls, so a test can check both who was
    /// refreshed and when.
    /// </summary>
    readonly List<Actor> refreshedNames = [];
    readonly MaliceLists malice;
    readonly TargetRules rules;
    readonly TargetSearch search;
    readonly TargetSelection selection;
    readonly Actor player;
    int travelStops;

    public TargetChoiceTests()
    {
        malice = new MaliceLists(world, static (_, _) => { }, refreshedNames.Add);
        rules = new TargetRules(world, malice) { Policy = peace };
        search = new TargetSearch(world, rules, malice);
        selection = new TargetSelection(world, rules, search, () => travelStops++);
        world.Player = player = AddPlayer(0);
        // Others are teammates when they also have team 7. The default team 0 differs from it.
        player.ActData.teamID = 7;
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// The rows show which rule wins. A shared camp other than 0 gives None even for a red name; a
    /// shared team beats a red name under all, but not a different camp under force. Defense only
    /// has an effect when the player has a camp. Under invade a red name comes first, and otherwise
    /// only a player on side 2 facing side 1 gets a target.
    /// </summary>
    [Theory]
    // policy, own camp, their camp, their team, red name, own side, their side
    [InlineData(peace, 0, 0, 0, false, 0, 0, DifGuildAndTeam)]
    [InlineData(peace, 0, 0, 0, true, 0, 0, RedName)]
    [InlineData(all, 0, 0, 7, true, 0, 0, SameGuildOrTeam)]
    [InlineData(all, 1, 1, 0, true, 0, 0, None)]
    [InlineData(force, 1, 2, 7, false, 0, 0, DifGuildAndTeam)]
    [InlineData(defense, 0, 0, 0, false, 0, 0, DifGuildAndTeam)]
    [InlineData(defense, 1, 0, 0, false, 0, 0, DefenseTarget)]
    [InlineData(invade, 1, 2, 0, true, 1, 1, RedName)]
    [InlineData(invade, 1, 2, 0, false, 1, 1, None)]
    [InlineData(invade, 1, 2, 0, false, 1, 2, None)]
    [InlineData(invade, 1, 2, 0, false, 2, 1, InvadeTarget)]
    public void Players_are_classified_by_camp_team_red_name_and_side(
        EAttackPolicy policy, int ownCamp, int camp, int team, bool isRed, int ownSide, int side, ETargetType expected)
    {
        var other = AddPlayer(1, isRed);
        rules.Policy = policy;
        player.ActData.campID = ownCamp;
        player.ActData.invadeID = ownSide;
        other.ActData.campID = camp;
        other.ActData.teamID = team;
        other.ActData.invadeID = side;
        Assert.Equal(expected, rules.Classify(other, player));
    }

    [Fact]
    public void Map_rules_decide_which_players_a_peaceful_player_may_select()
    {
        var (red, hare) = (AddPlayer(1, isRed: true), AddMonster(2));
        Assert.Equal([red], search.HighestPriority(player));
        // Both stand in the safe area, but it protects only the player: the monster is still
        // found.
        world.Safe.AddRange(red, hare);
        Assert.Equal([hare], search.HighestPriority(player));
        world.Safe.Clear();
        world.IsOutdoor = false;
        Assert.False(rules.Allows(red));
        // Outdoors again, so that the peaceful map alone is what forbids the target.
        world.IsOutdoor = true;
        world.IsPeacefulMap = true;
        Assert.False(rules.Allows(red));
        // The quiz map overrides the peaceful map, whose flag is still set.
        world.IsQuizMap = true;
        Assert.True(rules.Allows(red));
    }

    /// <summary>
    /// The level is the one-based place of the class found, and the ban level skips that many
    /// classes. Under peace, 0 gives red at 1, 1 gives the boss at 2, and 9, past the end, still
    /// gives the hare at 3. An empty class is passed over but counted, as under defense. In the
    /// last row the boss comes at level 3, after both entries of the given order. Finding nothing
    /// gives level 0.
    /// </summary>
    [Theory]
    [InlineData(peace, null, 0, "red", 1)]
    [InlineData(peace, null, 1, "boss", 2)]
    [InlineData(peace, null, 9, "hare", 3)]
    [InlineData(force, null, 1, "stranger", 2)]
    [InlineData(all, null, 3, "mate", 4)]
    [InlineData(defense, null, 0, "boss", 2)]
    [InlineData(none, new[] { 1 }, 0, "", 0)]
    [InlineData(force, new[] { 12, 1, 0 }, 0, "hare", 2)]
    [InlineData(force, new[] { 1, 0 }, 2, "boss", 3)]
    public void Search_takes_the_first_class_after_the_ban_level(
        EAttackPolicy policy, int[]? order, int banLevel, string expected, int expectedLevel)
    {
        var names = new Dictionary<Actor, string>
        {
            [AddMonster(1)] = "hare",
            [AddMonster(2, isBoss: true)] = "boss",
            [AddPlayer(3, team: 7)] = "mate",
            [AddPlayer(4)] = "stranger",
            [AddPlayer(5, isRed: true)] = "red",
            [AddMonster(11, isBoss: true)] = "far boss",
        };
        rules.Policy = policy;
        // With null the policy's own order applies.
        search.AttackOrder = order?.Select(static type => (ETargetType)type).ToArray();
        var found = search.HighestPriority(out var level, banLevel, player);
        Assert.Equal((expected, expectedLevel), (string.Join(' ', found.Select(actor => names[actor])), level));
    }

    [Fact]
    public void Height_counts_for_the_pool_but_not_for_the_nearest()
    {
        // The pool measures in three dimensions and includes its limit: edge at exactly 10 is in,
        // high at √(9 + 64) ≈ 8.5 is in, tooHigh at √(1 + 100) ≈ 10.05 is out.
        var (edge, high, level, tooHigh) = (AddMonster(10), AddMonster(3), AddMonster(-3), AddMonster(1));
        high.Pos += Vector3.UnitY * 8;
        tooHigh.Pos += Vector3.UnitY * 10;
        Assert.Equal([edge, high, level], search.Pool());
        // Without height, high and level are both 3 away, and the first in the list wins the tie.
        // With height, level would win.
        Assert.Same(high, TargetSearch.Nearest(player, search.Pool(), 10));
        // Here the range is exclusive: an actor at exactly 10 is not found.
        Assert.Null(TargetSearch.Nearest(player, [edge], 10));
    }

    [Theory]
    [InlineData(EFixedTargetType.none, peace, false, false)]
    [InlineData(EFixedTargetType.none, peace, true, true)]
    [InlineData(EFixedTargetType.none, defense, true, false)]
    [InlineData(EFixedTargetType.monster, peace, true, false)]
    public void Only_a_boss_keeps_the_temporary_target_against_a_nearer_one(
        EFixedTargetType mode, EAttackPolicy policy, bool isBoss, bool isKept)
    {
        selection.Mode = mode;
        rules.Policy = policy;
        var first = AddMonster(5, isBoss);
        // Makes the first monster the temporary target before a nearer one of the same class
        // appears.
        selection.Update();
        var nearer = AddMonster(2, isBoss);
        selection.Update();
        Assert.Same(isKept ? first : nearer, selection.Temporary);
    }

    [Fact]
    public void Player_mode_stops_travel_once_and_keeps_its_player()
    {
        selection.Mode = EFixedTargetType.player;
        rules.Policy = force;
        selection.FixedRange = 6;

        // The hare is a monster and does not count in player mode, even when picked by hand. The
        // stranger at exactly 6 is not yet within the fixed range.
        var (hare, stranger) = (AddMonster(1), AddPlayer(6));
        selection.PickAndLock(hare);
        selection.Update();
        Assert.Null(selection.Marked);

        // At 5 the stranger is taken and travel stops. The closer player added next neither
        // replaces him nor stops travel again.
        stranger.Pos -= Vector3.UnitX;
        selection.Update();
        AddPlayer(1);
        selection.Update();
        Assert.Equal((stranger, 1), (selection.Temporary, travelStops));
    }

    [Theory]
    [InlineData("dies")]
    [InlineData("vanishes")]
    [InlineData("flees")]
    public void A_lost_target_is_dropped_from_every_role(string how)
    {
        var (boss, hare) = (AddMonster(5, isBoss: true), AddMonster(1));
        selection.Update();
        // The boss is now both the locked and the temporary target, so losing it has to clear
        // both.
        selection.PickAndLock(boss);
        // Fleeing moves the boss from 5 to 11, outside the seek radius. Vanishing takes it out of
        // the world and then destroys it.
        if (how == "dies") boss.IsDead = true;
        else if (how == "flees") boss.Pos += Vector3.UnitX * 6;
        else if (world.Actors.Remove(boss)) boss.OnActorDestroy();
        selection.Update();
        Assert.Equal((null, hare, hare), (selection.Locked, selection.Temporary, selection.Marked));
    }

    [Fact]
    public void Low_priority_hand_pick_ends_after_its_time()
    {
        var (boss, hare) = (AddMonster(5, isBoss: true), AddMonster(1));
        // The limit binds only the low-priority hare: it holds at 1999 ms and ends at 2000. The
        // boss stays after 5000 ms, also when it is picked after the hare.
        Assert.Same(boss, PickAndWait(boss, 5000));
        Assert.Same(hare, PickAndWait(hare, 1999));
        Assert.Same(boss, PickAndWait(boss, 5000));
        Assert.Null(PickAndWait(hare, 2000));

        Actor? PickAndWait(Actor actor, int milliseconds)
        {
            selection.PickAndLock(actor);
            selection.LimitHandPick(seconds: 2);
            // Server time is in milliseconds and runs on from one call to the next.
            world.ServerTime += milliseconds;
            selection.Update();
            return selection.HandPicked;
        }
    }

    [Fact]
    public void Aggressor_stays_the_malice_target_until_unreachable_or_expired()
    {
        var (first, second, hare) = (AddPlayer(8), AddPlayer(1), AddMonster(2));
        // An entry in the attack list does not make that player a permitted target; one in the
        // other list does, even under peace.
        malice.Replace(isAttackList: true, [Entry(first, 99)]);
        Assert.False(rules.Allows(first));
        malice.Replace(isAttackList: false, [Entry(first, 20), Entry(second, 10)]);
        // The first aggressor joins the hare, though the second is nearer, because the malice
        // target follows the list and not the distance.
        Assert.Equal([hare, first], search.HighestPriority(player));

        world.Safe.Add(first);
        // The target moves on while the first is in the safe area, but the rules still allow
        // attacking him. Once moved, it stays on the second even after the first can be reached
        // again.
        Assert.Same(second, malice.GetTarget());
        Assert.True(rules.Allows(first));
        world.Safe.Clear();
        // End times are in seconds and server time in milliseconds: an end of 10 still holds at
        // 9999 and expires at 10000.
        world.ServerTime = 9999;
        malice.RemoveExpired();
        Assert.Same(second, malice.GetTarget());
        world.ServerTime++;
        malice.RemoveExpired();
        Assert.Same(first, malice.GetTarget());

        // The name must lose its colour even when that player has moved out of range.
        first.Pos += Vector3.UnitX * 5;
        malice.Replace(isAttackList: false, []);
        // The last two refreshes come from the second player's expiry and from clearing the list.
        Assert.Equal([first, second, second, first], refreshedNames);

        static MaliceEle Entry(Actor actor, int end) => new() { playerId = actor.ActData.PlayerID, nick = "", endTime = end };
    }

    [Fact]
    public void Bars_show_for_recently_hit_monsters_and_the_display_target()
    {
        var (hit, whole, boss) = (AddMonster(1), AddMonster(2), AddMonster(3, isBoss: true));
        // Only these two get a maximum health. The boss still has no bar until it is the display
        // target.
        hit.ActData.MaxHP = boss.ActData.MaxHP = 10;
        var bars = new EnemyBarList(world);
        AssertChanges(null, now: 1, shown: [hit], hidden: []);
        AssertChanges(boss, now: 4.9f, shown: [boss], hidden: []);
        // The bar shown at 1 is still up at 4.9 and goes at 5, so it lasts four seconds. The boss
        // loses its bar as soon as it stops being the target.
        AssertChanges(whole, now: 5, shown: [whole], hidden: [boss, hit]);

        void AssertChanges(Actor? target, float now, Actor[] shown, Actor[] hidden)
        {
            bars.Update(player, [hit, whole, boss], target, now);
            // Both lists hold only what the last update changed, so a bar that stays up is in
            // neither.
            Assert.Equal(shown, bars.Shown);
            Assert.Equal(hidden, bars.Hidden);
        }
    }

    /// <summary>
    /// The player ID differs from the actor's uid, so mixing up the two would fail the malice test,
    /// whose entries go by player ID.
    /// </summary>
    Actor AddPlayer(float x, bool isRed = false, int team = 0) =>
        Add(x, uid => new OnLinePlayerData(uid) { PlayerID = 1000 + uid, showRedname = isRed ? 1 : 0, teamID = team });

    Actor AddMonster(float x, bool isBoss = false) =>
        Add(x, uid => new OnLineMonsterData(uid, null) { MonsterType = isBoss ? 3 : 1 });

    /// <summary>
    /// The uid follows from the number of actors, so it is unique only while none has been removed
    /// before an addition. All start at height 1, which makes X alone the distance.
    /// </summary>
    Actor Add(float x, Func<uint, ActorData> data)
    {
        var uid = (uint)world.Actors.Count + 1;
        var actor = new Actor(uid) { ActData = data(uid), Pos = new Vector3(x, 1, 0), IsEntityCreated = true };
        world.Actors.Add(actor);
        return actor;
    }

    /// <summary>
    /// Holds plain values that tests change between calls. Outdoors is the default, because a red
    /// player may not be attacked indoors under peace.
    /// </summary>
    sealed class FakeWorld : ITargetWorld
    {
        public Actor? Player { get; set; }
        public List<Actor> Actors { get; } = [];
        public List<Actor> Safe { get; } = [];
        public float SeekRadius => 10;
        public long ServerTime { get; set; }
        public bool IsOutdoor { get; set; } = true;
        public bool IsPeacefulMap { get; set; }
        public bool IsQuizMap { get; set; }

        public bool IsInSafeArea(Actor actor) => Safe.Contains(actor);
    }
}
