/*
 * Tests the rules by which ActorCreatePolicy grants an actor a model or takes it away: distance,
 * settings, limits, the view list and the state of an owner. Each test asks CanCreateEntity and
 * CanAutoDestroyEntity about actors made by the stage. Models are not really loaded; Add sets the
 * built flag by hand, registers the actor and calls StartUpdate so that the next answers reflect
 * it. The constructor enables the display settings and adds a local player that has a model, which
 * takes up one place in the player limit.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class ActorCreatePolicyTests : IDisposable
{
    readonly ActorStage stage = new();
    readonly ActorCollection actors = new();
    readonly ViewList viewList = new();
    readonly ActorCreatePolicy policy;

    public ActorCreatePolicyTests()
    {
        policy = new ActorCreatePolicy(actors, viewList)
        {
            ShouldShowMonster = true,
            ShouldShowOtherPlayer = true,
            ShouldShowWildPlayer = true,
        };
        Add(stage.AddPlayer(), built: true);
    }

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Also used for actors that are already in the collection, to change their built flag. Actors
    /// that were only created by the stage are judged without being counted.
    /// </summary>
    Actor Add(Actor actor, bool built = false)
    {
        actor.IsEntityCreated = built;
        actors.AddActor(actor);
        policy.StartUpdate();
        return actor;
    }

    /// <summary>
    /// The centre decides about building, the near edge about dropping. At 22 with a radius of 0.5
    /// the centre is outside but the near edge, at 21.5, is still inside, so the model is neither
    /// built nor dropped. This gap keeps an actor at the border from being rebuilt over and over.
    /// </summary>
    [Theory]
    [InlineData(21.59f, true, false)]
    [InlineData(22f, false, false)]
    [InlineData(22.2f, false, true)]
    public void Model_is_built_inside_the_area_and_dropped_once_wholly_outside(float distance, bool built, bool dropped)
    {
        var monster = stage.AddMonster(1, distance);
        monster.ActData.Radius = 0.5f;
        Assert.Equal((built, dropped), (policy.CanCreateEntity(monster), policy.CanAutoDestroyEntity(monster)));
    }

    [Fact]
    public void Settings_hide_monsters_and_players_but_not_bosses()
    {
        Actor[] others = [stage.AddMonster(1), stage.AddMonster(2), stage.AddOtherPlayer(3)];
        ((OnLineMonsterData)others[1].ActData).MonsterType = 3;
        // ShouldShowOtherPlayer stays on, so the player is hidden by the wild player setting
        // alone. Monster type 3 is a boss and exempt, until its own NeedDisplay is cleared below.
        policy.ShouldShowMonster = policy.ShouldShowWildPlayer = false;

        Assert.Equal([false, true, false], others.Select(policy.CanCreateEntity));
        Assert.Equal([true, false, true], others.Select(policy.CanAutoDestroyEntity));
        others[1].NeedDisplay = false;
        Assert.False(policy.CanCreateEntity(others[1]));
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(4, 4)]
    [InlineData(5, 4)]
    public void Limits_follow_the_display_level(int level, int limit)
    {
        GameSetting.DisplayLevel = level;
        // Row 0 holds the player limits and row 3 the monster limits, one column per display
        // level. Level 5 is expected to use column 4, not the 99 behind it. Missing rows are
        // allowed, and the pet limit is 10 although no row contains that number.
        policy.UpdateActorMaxShowCount([[7, 7, 7, 7], null, null, [1, 2, 3, 4, 99], [0]]);
        uint built = 0;
        // The bound of 20 ends the loop if no limit applies. Each accepted monster must be added
        // as built before the next question, or the count would not rise.
        while (built < 20 && stage.AddMonster(built + 1) is var next && policy.CanCreateEntity(next))
        {
            Add(next, built: true);
            built++;
        }

        Assert.Equal((limit, 7, 10), ((int)built, policy.MaxPlayerCount, policy.MaxPetCount));
    }

    [Fact]
    public void Full_view_list_refuses_newcomers_but_not_its_own_players()
    {
        var listed = Enumerable.Range(1, 10).Select(uid => Add(stage.AddOtherPlayer((uint)uid, 50))).ToArray();
        foreach (var player in listed)
        {
            // At a distance of 50 a player is too far away for a model but may still enter the
            // view list.
            Assert.True(!policy.CanCreateEntity(player) && policy.CanAddOnLinePlayerList(player));
            viewList.Add(player.GUID);
            player.Pos = ActorStage.Center;
        }
        Assert.False(policy.CanCreateEntity(stage.AddOtherPlayer(11)));

        // The argument is evaluated before Add runs, so each decision sees the models granted to
        // the players before it.
        foreach (var player in listed) Add(player, built: policy.CanCreateEntity(player));

        // The local player's model is the tenth. A player that has a model may still exchange it for a morph.
        Assert.Equal(9, listed.Count(player => player.IsEntityCreated));
        Assert.True(policy.CanCreateEntity(listed[0]));
    }

    [Fact]
    public void Companions_depend_on_their_owner()
    {
        var owner = Add(stage.AddOtherPlayer(1));
        Actor[] own = CompanionsOf(ActorStage.PlayerUid, 200), others = CompanionsOf(1, 300);

        // The order is that of CompanionsOf: pet, mount, wing, follower, baby. The local player
        // has a model from the constructor, yet its baby gets none.
        Assert.Equal([true, true, true, true, false], own.Select(policy.CanCreateEntity));
        Assert.DoesNotContain(own, policy.CanAutoDestroyEntity);
        Assert.DoesNotContain(others, policy.CanCreateEntity);
        Assert.All(others, companion => Assert.True(policy.CanAutoDestroyEntity(companion)));
        Add(owner, built: true);
        // Once the other player has a model, its pet, mount and wing may have one too. Its
        // follower and baby are still refused.
        Assert.Equal([true, true, true, false, false], others.Select(policy.CanCreateEntity));

        Actor[] CompanionsOf(uint ownerUid, uint uid) =>
        [
            stage.Registry.CreatePet2(ownerUid, 1)!,
            stage.Registry.CreateMount(ownerUid, 1)!,
            stage.Registry.CreateWing(ownerUid, 1)!,
            stage.Registry.CreateFollower(uid, ownerUid, null, default, 0),
            stage.Registry.CreateBaby(uid + 1, ownerUid, null, default, 0),
        ];
    }

    [Fact]
    public void Wings_of_a_scene_object_last_as_long_as_the_object()
    {
        var preview = stage.Game.App.World.Create("preview");
        var wing = stage.Registry.CreateWing(preview, 1);
        Assert.True(policy.CanCreateEntity(wing));
        // The wing belongs to a scene object instead of an actor, so only the object's existence
        // counts. DestroyNow takes effect before the next line asks.
        preview.DestroyNow();
        Assert.True(policy.CanAutoDestroyEntity(wing));
    }
}
