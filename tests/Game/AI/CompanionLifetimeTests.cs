/*
 * Checks how the followers, babies, escorts, pets and dragons of an owner are created, replaced,
 * placed and removed together with it. A test changes the owner's record or dragon skill through
 * the CompanionStage, then reads the owner's links and the actor registry to see what came of it.
 * Companions exist as soon as the record changes, so many checks need no frame; those on motion,
 * hiding or carrying step the stage first. The registry is reached through a static instance,
 * which is why the stage has to be disposed after each case.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using static Vorn.Core.EActorType;
using static Vorn.Game.Tests.CompanionStage;
using static Vorn.Game.Tests.MotionContent;

namespace Vorn.Game.Tests;

public sealed class CompanionLifetimeTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each case, so each one starts with its own
    /// stage and player.
    /// </summary>
    readonly CompanionStage stage = new();

    public static TheoryData<EActorType> Kinds => [Follower, Baby, Escort, Pet, Pet2];

    static ActorManager Registry => ActorManager.Instance;

    Actor Player => stage.Player;

    public void Dispose() => stage.Dispose();

    [Theory, MemberData(nameof(Kinds))]
    public void Each_change_replaces_the_companion_and_a_hidden_owner_gets_it_once_it_is_shown(EActorType kind)
    {
        var owner = stage.Control.AddOtherPlayer(7, Player.Pos);
        SetId(owner, kind, 1);
        var first = LinkOf(owner, kind)!;
        SetId(owner, kind, 2);

        // Single fails if the first companion is still registered next to its successor. The GUID
        // one above the first shows that exactly one actor was created for the change.
        var second = Assert.Single(Registry.GetActorsByType(kind));
        Assert.Equal((second, first.GUID + 1, 2), (LinkOf(owner, kind), second.GUID, second.TypeID));
        // A replaced companion must not leave a model request behind; -1 is the answer when there
        // is none.
        Assert.Equal(-1, Registry.GetEntityCreateRequest(first));
        // While the owner is hidden, the change to 3 still removes companion 2 but creates
        // nothing. The record keeps the 3, and showing the owner creates the companion from it.
        owner.IsHideModel = true;
        SetId(owner, kind, 3);
        Assert.Empty(Registry.GetActorsByType(kind));
        Assert.Null(LinkOf(owner, kind));

        owner.UpdateModelState(isHide: false);
        Assert.Equal(3, LinkOf(owner, kind)?.TypeID);
    }

    /// <summary>
    /// The rows give the owner's Z and the expected offset from it. At -5 the follower stands 2
    /// behind, at Z -7. At -9.5 that place would be -11.5, where there is no ground, so it moves 2
    /// to the side, and the baby goes diagonally forward: 1.414 on both axes is again a distance of
    /// 2.
    /// </summary>
    [Theory]
    [InlineData(Follower, -5, 0, -2)]
    [InlineData(Follower, -9.5f, 2, 0)]
    [InlineData(Baby, -9.5f, 1.414f, 1.414f)]
    public void Companion_appears_behind_its_owner_or_beside_if_there_is_no_ground(EActorType kind, float z, float x, float ahead)
    {
        Player.Pos = Player.Pos with { Z = z };
        // Without rotation the owner looks along +Z, so the expected offset can be added to its
        // position as it is.
        Player.Rotation = Quaternion.Identity;
        SetId(Player, kind, 1);
        LinkOf(Player, kind)!.AssertAt(Player.Pos + new Vector3(x, 0, ahead));
    }

    [Fact]
    public void Escort_appears_behind_the_follower()
    {
        // Both ids come in one message, yet the escort is placed by the follower's position, so
        // the follower has to exist first. With the follower 2 behind the player, the escort is 4
        // behind.
        Player.ActData.SetFighterProp(new PFighterProp { followerId = 1, escortId = 1 });
        Player.escort!.AssertAt(Player.follower!.Pos - (Vector3.UnitZ * 2));
    }

    [Fact]
    public void Halos_are_passed_on_and_the_own_baby_is_the_one_that_the_scripts_chose()
    {
        StaticModuleFunc.SetCurrentBabyId(8);
        // The halos arrive before there is a companion to wear them and are absent from the next
        // message. They must be kept and handed over at creation.
        Player.ActData.SetFighterProp(new PFighterProp { followerHalo = 3, demonKidHalo = 4 });
        Player.ActData.SetFighterProp(new PFighterProp { followerId = 1, babyId = 1 });
        Assert.Equal((3, 4, 8), (Player.follower!.ActData.FollowerHaloId, Player.baby!.ActData.BaByHaloId, Player.baby.TypeID));
    }

    [Fact]
    public void Owner_takes_along_even_the_companions_that_its_record_no_longer_names()
    {
        var owner = stage.Control.AddOtherPlayer(7, Player.Pos);
        foreach (var kind in (EActorType[])[Follower, Baby, Escort, Pet, Pet2]) SetId(owner, kind, 1);
        owner.ChangeDragonState(PlainDragon, true);
        // An empty property set leaves the links without ids to match, so removal has to go by the
        // links themselves.
        owner.ActData.SetActorProp(new PActorPropSet());

        Registry.DestroyActor(owner);

        // Comparing all actors, and not just the five kinds, also covers the dragon.
        Assert.Equal([Player], Registry.GetAllActor());
    }

    [Fact]
    public void Escort_without_a_model_is_carried_along()
    {
        var owner = stage.Control.AddOtherPlayer(7, Player.Pos + new Vector3(0, 0, 60));
        SetId(owner, Escort, 1);
        // Cancelling the request keeps the escort without a model, so only the carrying by its
        // owner can bring it across the 60 units.
        Registry.RemoveEntityCreateRequest(owner.escort);
        owner.Pos = Player.Pos;
        stage.Step();
        Assert.Equal(2, Vector3.Distance(owner.Pos, owner.escort!.Pos), 0.01f);
    }

    [Fact]
    public void Dragon_hides_after_its_attack_and_attacks_again_from_where_its_owner_is_now()
    {
        var offset = new Vector3(1, 2.5f, -1);
        Player.ChangeDragonState(OffsetDragon, true);
        var dragon = Embody(Player.dragon!);
        dragon.AssertAt(Player.Pos + offset);
        Player.ShowDragon();
        stage.Step(1);
        Assert.False(dragon.ActStateControl!.Enabled);

        Player.Pos += new Vector3(0, 0, 9);
        // The target stands one unit to the -X side of the place where the dragon will reappear
        // and at the same height, so the expected direction is exactly -X.
        Player.SkillTarget = stage.Control.AddOtherPlayer(7, Player.Pos + offset - Vector3.UnitX).GUID;
        Player.ChangeDragonState(OffsetDragon, true);
        stage.Step(0.1f);

        // The same skill reuses the dragon, whereas another skill destroys it and creates a new
        // one.
        Assert.Same(dragon, Player.dragon);
        Assert.Equal((ECharactorStateECont.SkillState, -Vector3.UnitX), (dragon.State(), dragon.ToFaceDir));
        dragon.AssertAt(Player.Pos + offset);
    }

    /// <summary>
    /// The plain row has two offset parts and the garbled one has a word among its numbers; both
    /// count as no offset. Skill 14 exists but has no dragon row, while 99 has no skill row either,
    /// hence the two different errors.
    /// </summary>
    [Theory]
    [InlineData(PlainDragon, null)]
    [InlineData(GarbledDragon, null)]
    [InlineData(MissingDragon, "神龙技能释放错误！技能ID：14")]
    [InlineData(99, "神龙技能获取错误！技能ID：99")]
    public void Another_skill_replaces_the_dragon_even_if_its_rows_are_unusable(int skill, string? error)
    {
        Player.ChangeDragonState(OffsetDragon, true);
        var first = Embody(Player.dragon!);

        Player.ChangeDragonState(skill, true);

        Assert.True(first.IsDestroy);
        // With an error there is no new dragon, so both sides are null; otherwise the dragon
        // stands right at the player.
        Assert.Equal(error == null ? Player.Pos : null, Player.dragon?.Pos);
        if (error != null) Assert.Contains(stage.Control.Maps.Game.Stage.Errors, line => line.Contains(error));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Trigger_and_cast_in_one_frame_both_take_effect(bool isTriggerFirst)
    {
        // Both commands are queued before the only step, so they are handled in the same frame, in
        // either order.
        if (!isTriggerFirst) stage.Cast();
        Player.EnqueueCommand(new TriggerSkillMotionCommand(PlainDragon, 0));
        if (isTriggerFirst) stage.Cast();
        stage.Step();
        Assert.Equal((ECharactorStateECont.SkillState, true), (Player.State(), Player.dragon != null));
    }
}
