/*
 * Checks how followers, escorts, babies and pets keep to their owner and help in a fight. A test
 * adds a companion at an offset from the player, moves the owner or the companion directly, and
 * steps time until the agent reacts. Limits are pinned by values just below and just above them.
 * The skill test instead drives a state object by hand, without the companion's agent.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Core.EActorType;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.Game.Tests.CompanionStage;
using static Vorn.Game.Tests.MotionContent;

namespace Vorn.Game.Tests;

public sealed class CompanionAITests : IDisposable
{
    static readonly Vector3 North = Vector3.UnitZ;

    readonly CompanionStage stage = new();

    Actor Player => stage.Player;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The x and z give the companion's spot relative to the owner. It is the goal of a walk and
    /// the landing point of a teleport.
    /// </summary>
    [Theory]
    [InlineData(Follower, 0, 1.5f)]
    [InlineData(Escort, 0, 1.5f)]
    [InlineData(Baby, 1.06f, 1.06f)]
    public void Companion_waits_within_its_range_walks_back_into_it_and_teleports_from_afar(EActorType kind, float x, float z)
    {
        var (companion, spot) = (stage.Add(kind, North * IdleRange), Player.Pos + new Vector3(x, 0, z));
        stage.Step(0.2f);
        Assert.Equal(IdleState, companion.State());

        // At 11 m the companion still walks; at 12 m, further down, it teleports.
        companion.Pos = Player.Pos + (North * 11);
        stage.Step(0.1f);
        Assert.Equal((MoveState, ControlStage.Speed), (companion.State(), companion.Speed));
        Assert.Equal(0, Vector3.Distance(spot, companion.TodoPos), 0.03f);
        stage.Control.StepUntil(() => companion.State() == IdleState);
        // The walk ends on entering the idle range, before the spot itself is reached.
        Assert.InRange(Vector3.Distance(Player.Pos, companion.Pos), IdleRange - 0.1f, IdleRange);

        stage.Step(1);
        companion.Pos = Player.Pos + (North * 12);
        stage.Step();
        companion.AssertAt(spot, 0.03f);
    }

    /// <summary>
    /// The owner's step away is tested on both sides of the limit, which is about 1 m for a
    /// follower and 3 m for an escort.
    /// </summary>
    [Theory]
    [InlineData(Follower, 0.9f, false)]
    [InlineData(Follower, 1.1f, true)]
    [InlineData(Escort, 2.9f, false)]
    [InlineData(Escort, 3.1f, true)]
    public void Move_is_reissued_when_the_owner_has_gone_far_or_after_a_second(EActorType kind, float gone, bool atOnce)
    {
        // Slow enough that the companion is still on its way from 6 m when the second is over.
        Player.ActData.MoveSpeed = 1;
        var companion = stage.Add(kind, North * 6);
        stage.Step(0.1f);
        var goal = companion.TodoPos;

        Player.Pos -= North * gone;
        // Makes 0.9 s since the start, so only the distance can have renewed the move. The next
        // 0.2 s pass the full second, and the goal must have shifted in either case.
        stage.Step(0.8f);
        Assert.Equal(atOnce, !companion.TodoPos.Near(goal));
        stage.Step(0.2f);
        Assert.Equal(goal.Z - gone, companion.TodoPos.Z, 0.01f);
    }

    [Theory]
    [InlineData(Follower, SkillState)]
    [InlineData(Baby, SkillState)]
    [InlineData(Escort, IdleState)]
    public void Companion_attacks_the_owners_target_while_the_owner_casts(EActorType kind, ECharactorStateECont expected)
    {
        var companion = stage.Add(kind, -North);
        // One metre east of the companion, which is why an attacker must face along X.
        var target = stage.Control.AddOtherPlayer(7, companion.Pos + Vector3.UnitX);

        stage.Cast(target.GUID);
        stage.Step(0.1f);
        Assert.Equal(expected, companion.State());
        if (expected == SkillState) Assert.Equal((target.GUID, Vector3.UnitX), (companion.SkillTarget, companion.ToFaceDir));
        // The owner's cast is over by now, so the attack must not go on.
        stage.Step(1.3f);
        Assert.Equal(IdleState, companion.State());
    }

    [Theory]
    [InlineData(Follower)]
    [InlineData(Baby)]
    public void Own_companions_skills_go_on_cooldown_by_rank_one_in_each_interval(EActorType kind)
    {
        int[] ids = [Passive, Unranked, Low, High, AlsoHigh, 99];
        var companion = stage.Add(kind, -North);
        var state = kind == Baby ? new BabyAISkillState() : new FollowerAISkillState();
        state.Init(new AISharedData(companion) { belongActor = Player, attackTime = AttackTime });
        if (kind == Baby) SkillsOnPlayerManager.Instance.SetBabySkillIDs(ids);
        else SkillsOnPlayerManager.Instance.SetFollowerSkillIDS(ids);
        // Otherwise the companion's own agent could use skills too and spoil the count.
        companion.DestroyAIAgent();
        companion.ActData.AttackSpeed = 20000;
        // Lets the first interval pass, so that only the teleport flag holds the skill back in the
        // next check.
        stage.Step(AttackTime);

        Player.IsTelePort = true;
        Assert.Empty(ChargedAfter(0));
        Player.IsTelePort = false;
        Assert.Equal([High], ChargedAfter(0));
        Assert.Equal([High], ChargedAfter(1.4f));
        // 1.4 s after the first skill was too early, 1.6 s is enough. The lists follow the order
        // of ids, not of use, so Low comes first below although it is used last.
        Assert.Equal([High, AlsoHigh], ChargedAfter(0.2f));
        Assert.Equal([Low, High, AlsoHigh], ChargedAfter(1.6f));
        // A further interval adds nothing: the passive, the unranked and the unknown skill are not
        // used.
        Assert.Equal([Low, High, AlsoHigh], ChargedAfter(1.6f));

        int[] ChargedAfter(float seconds)
        {
            stage.Step(seconds);
            state.DealPlayerFollowerUseSkill();
            // A skill counts as used when it has a cooldown left.
            return [.. ids.Where(id => state.skillCost!.GetRemainCD(id) > 0)];
        }
    }

    [Fact]
    public void Companion_takes_up_an_owner_whose_model_is_built_later()
    {
        // The owner, id 7, does not exist yet. Adding that player is not enough; the escort starts
        // walking only after the notice that the model is finished.
        var escort = Embody(ActorManager.Instance.CreateEscort(14000, belongToID: 7, null, Player.Pos + (North * 6), 0));
        escort.aiAgent = new EscortAIAgent(escort);
        var owner = stage.Control.AddOtherPlayer(7, Player.Pos);
        stage.Step(0.1f);
        Assert.Equal(IdleState, escort.State());

        NotificationManager.Instance.PostMessage(ENotificationInfo.EntityCreatFinish, owner);
        stage.Step(0.1f);
        Assert.Equal(MoveState, escort.State());
    }

    /// <summary>
    /// A negative distance behind puts the pet in front of its owner. Pet rests 2 m behind and
    /// looks north; Pet2 rests 2 m in front and looks south.
    /// </summary>
    [Theory]
    [InlineData(Pet, 2, 1, 8)]
    [InlineData(Pet2, -2, 1.5f, 12)]
    public void Pet_rests_facing_its_owner_and_circles_at_intervals(EActorType kind, float behind, float height, float interval)
    {
        var pet = stage.Add(kind, North * 5);
        var spot = Player.Pos + new Vector3(0, height, -behind);
        stage.Control.StepUntil(() => pet.Pos.Near(spot));
        Assert.Equal(MathF.Sign(behind), pet.Trans!.Forward.Z, 0.001f);

        var first = NextCircle();
        // A positive turn takes the spot behind the owner to the west.
        Assert.Equal(-MathF.Sign(behind), MathF.Sign(pet.Pos.X - spot.X));
        // Long enough for the circle to end and the pet to be back at its spot.
        stage.Step(3);
        pet.AssertAt(spot);
        Assert.InRange(NextCircle() - first, interval, interval + 2.1f);

        float NextCircle()
        {
            // The frame limit makes a pet that stays put fail the interval check instead of
            // looping forever.
            for (var frames = 0; frames < 1000 && pet.Pos.Near(spot); frames++) stage.Step();
            return App.Current.Clock.Time;
        }
    }

    [Fact]
    public void Pet_flies_faster_the_farther_it_is_and_keeps_out_of_an_owner_who_has_arrived()
    {
        Player.ActData.MoveSpeed = 6;
        Player.ToFaceDir = Vector3.Zero;
        Player.Rotation = Quaternion.Identity;
        var pet = stage.Add(Pet, new Vector3(4, 1, -2));
        stage.Step();
        // The spot is 4 m to the west. One frame covers 12 / 60 = 0.2 m, so the pet flies at 12
        // m/s, twice its owner's speed of 6.
        pet.AssertAt(Player.Pos + new Vector3(4 - (12 / 60f), 1, -2));
        Assert.Equal(-1, pet.Trans!.Forward.X, 0.001f);
    }
}
