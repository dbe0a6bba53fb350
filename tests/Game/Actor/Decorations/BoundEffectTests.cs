/*
 * Checks that effects tied to actors, models and props start, follow, hide and end at the right
 * moments, judged by how many "spark" and "ring" effects are playing. The constructor turns
 * effects on and installs the ornaments, so a test about hiding has to switch the setting itself.
 * Many tests pass a change to After, which runs it, settles the stage and returns Counts, so an
 * expected pair reads (sparks, rings). Some dealers are created by the test and then need their
 * update called by hand.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Game.Tests.EffectContent;

namespace Vorn.Game.Tests;

public sealed class BoundEffectTests : IDisposable
{
    /// <summary>
    /// Shared by the tests, which vary it through "with" copies, so the record itself stays
    /// unchanged.
    /// </summary>
    static readonly BindArtEffectVO Spark = new() { effectName = "spark" };

    readonly ModelStage stage = new();

    public BoundEffectTests()
    {
        GameSetting.SetShowFX(1);
        stage.InstallOrnaments();
    }

    /// <summary>
    /// Counts over the whole game and not per actor, so tests use different effect names to tell
    /// two sources apart.
    /// </summary>
    static (int Sparks, int Rings) Counts => (Playing("spark").Count, Playing("ring").Count);

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The bone cases differ in the expected offset: "Bone002" adds the hand's own position, while
    /// an unknown bone gives the same place as "parent".
    /// </summary>
    [Theory]
    [InlineData("Bone002", false, true)]
    [InlineData("Bone002", true, true)]
    [InlineData("parent", false, false)]
    [InlineData("no such bone", false, false)]
    public void Effect_waits_for_its_delay_follows_its_bone_and_ends(string bone, bool staysBehind, bool isInHand)
    {
        var actor = stage.BuildPlayer();
        var effect = Spark with { parentBoneName = bone, notFollowPos = staysBehind, offsetPos = Vector3.UnitZ };
        // The delay of 1 s and life of 2 s put the start near step 60 and the end near step 180.
        // The checks at steps 58, 178 and 182 stand just beside these limits.
        actor.ActStateControl!.SetFX(effect with { delayTime = 1, lastTime = 2 }, null);
        stage.Step(58);
        Assert.Empty(Playing("spark"));

        stage.Step(60);
        // Moves the actor while the effect is already playing. This separates an effect that
        // follows from one that keeps its starting place.
        actor.Pos += Vector3.UnitY;
        stage.Step(60);
        // The actor faces +x.
        var offset = Vector3.UnitX + (isInHand ? new Vector3(0, 1, -0.5f) : default);
        // The offset of one unit along z turns into one along x with the actor. For "Bone002" that
        // stays behind, the result is Spot + (1, 1, -0.5); one that follows is also one unit
        // higher, as the actor has moved up.
        AssertNear((staysBehind ? ModelStage.Spot : actor.Pos) + offset, Assert.Single(Playing("spark")).Position);
        stage.Step(4);
        Assert.Empty(Playing("spark"));
    }

    [Fact]
    public void Dealer_leaves_an_effect_alone_once_the_pool_has_lent_it_to_another()
    {
        var actor = stage.BuildPlayer();
        SceneObject? created = null;
        actor.ActStateControl!.SetFX(Spark, (_, effect) => created = (SceneObject?)effect);
        stage.Settle();
        EffectManager.Instance.StopEffect(created);
        // Proves that the pool hands out the very object the dealer still remembers. With a
        // different object the checks below would say nothing about a stale reference.
        Assert.Same(created, EffectManager.Instance.CreateSkillEffect("spark", 0, 0, -1));
        created!.Transform.Position = Vector3.Zero;

        // The step gives the dealer a chance to move the effect and StopFX a chance to end it. The
        // position must stay at zero and the effect must still play.
        stage.Step();
        actor.ActStateControl.StopFX(Spark);
        Assert.Equal(Vector3.Zero, Assert.Single(Playing("spark")).Position);
    }

    /// <summary>
    /// Ring and spark share one expected number because the follower belongs to the owner: its
    /// effects count as the own player's if the owner is the own player.
    /// </summary>
    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 0)]
    public void Setting_hides_only_the_effects_of_others(bool isOwn, int shown)
    {
        GameSetting.SetShowFX(0);
        var owner = stage.BuildPlayer(isOwn: isOwn);
        var follower = ActorManager.Instance.CreateFollower(9, owner.GUID, null, ModelStage.Spot, 0);
        var dealer = new ActorFXDealer();
        // The follower gets a bare object in place of a built model, which is enough to attach an
        // effect to.
        follower.ActEntity = stage.Game.App.World.Create("follower");
        dealer.AdjustData(follower);
        dealer.SetFX(Spark with { effectName = "ring" }, null);
        dealer.OnDelayUpdate();
        owner.ActStateControl!.SetFX(Spark, null);
        stage.Settle();

        Assert.Equal((shown, shown), Counts);
    }

    /// <summary>
    /// Each pair is the state after its change and the ones before it, so the order of the steps
    /// matters. Fantasy 1 shows a spark and fantasy 2 a ring. A rebuild during hiding must not
    /// bring the ring back before the actor is shown again.
    /// </summary>
    [Fact]
    public void Ornament_waits_for_the_model_and_survives_a_rebuild_and_hiding()
    {
        var actor = stage.BuildPlayer();
        (Action Change, (int, int) Shown)[] steps =
        [
            (() => ActorManager.Instance.DestroyEntity(actor, saveHud: true, saveAi: true), (0, 0)),
            (() => Wear(1), (0, 0)),
            (() => stage.Start(actor), (1, 0)),
            (() => Wear(2), (0, 1)),
            (() => stage.Start(actor), (0, 1)),
            (() => actor.UpdateModelState(isHide: true), (0, 0)),
            (() => actor.UpdateModelState(isHide: false), (0, 1)),
            (() => actor.UpdateModelState(isHide: true), (0, 0)),
            (() => stage.Start(actor), (0, 0)),
            (() => actor.UpdateModelState(isHide: false), (0, 1)),
            (() => ActorManager.Instance.DestroyActor(actor), (0, 0)),
        ];
        // The second Select is lazy: each change runs, in array order, when the comparison reaches
        // it.
        Assert.Equal(steps.Select(static step => step.Shown), steps.Select(step => After(step.Change)));

        void Wear(int id)
        {
            // Set before the call, which takes no argument and so has to find the new id in the
            // data.
            actor.ActData.FantasyId = id;
            actor.OnChangeFantasyState();
        }
    }

    [Fact]
    public void Scene_effects_wait_for_the_model_replace_each_other_and_do_not_replay()
    {
        // The player is started but not built, so the first ids arrive while the model is still
        // loading.
        var actor = stage.StartPlayer();
        // Ids 0 and 99 add nothing, so just the spark of id 1 plays.
        Assert.Equal((1, 0), After(() => actor.OnChangeSceneFxState([1, 0, 99])));
        // A repeated id plays once, and the new list takes the place of the old one: the spark
        // ends and a single ring remains.
        Assert.Equal((0, 1), After(() => actor.OnChangeSceneFxState([2, 2])));
        Assert.Equal(1, actor.GetFxCount());
        Assert.Equal((0, 0), After(() => actor.OnChangeSceneFxState([0, -5])));
        Assert.Equal((1, 0), After(() => actor.OnChangeSceneFxState([1])));
        // Id 1 is still set, yet a rebuild does not start its effect again.
        Assert.Equal((0, 0), After(() => stage.Start(actor)));
    }

    [Fact]
    public void Follower_wears_the_halo_of_its_row_and_prefers_the_babys_id()
    {
        // Returns the id itself as the effect for table 42, so halo 1 gives a spark and halo 2 a
        // ring.
        Shared.Of<ScriptTables>().Rows = static (table, id) =>
        {
            var field = TableManager.Instance.GetTableDataReq();
            field.SetUIntData("sceneFx", table == 42 ? (uint)id : 0);
            return [field];
        };
        var follower = ActorManager.Instance.CreateFollower(9, 0, null, ModelStage.Spot, 0);
        follower.ActData.EntityID = ModelStage.Man;
        follower.ActData.FollowerHaloId = 1;
        Assert.Equal((1, 0), After(() => stage.Start(follower)));
        // FollowerHaloId stays 1, so the ring shows which of the two ids wins.
        follower.ActData.BaByHaloId = 2;
        Assert.Equal((0, 1), After(follower.OnChangeHaloState));
    }

    [Fact]
    public void Footprints_alternate_at_the_rows_interval_and_only_while_walking()
    {
        // Row 2 sets no interval, and its spark is absent from both counts even though the actor
        // walks.
        var prints = new FootMarkFxECont_Assemble
        {
            footMarkFxEContList = { new() { id = 1, name = "ring", interval = 0.5f }, new() { id = 2, name = "spark" } },
        };
        stage.Content.LoadTables(FxTable.LoadData, new UIFxECont_Assemble(), new PreloadFxECont_Assemble(), prints);
        var motion = new MotionStage(stage.Game);
        var actor = motion.AddPlayer();
        foreach (var id in new[] { 2, 1 })
        {
            actor.ActData.footPrintID = id;
            actor.ChangeFootPrintState();
            motion.Step(1);
            // Checked after a rest on the new row, before the actor walks.
            Assert.Equal((0, 0), Counts);
            actor.MoveBy(Vector3.UnitZ * (id == 1 ? 9 : 1));
            motion.Step(3);
        }

        Assert.Equal((0, 4), Counts);
        // The walk runs along z, so the sign of the x distance from the start tells on which side
        // a print lies.
        Assert.Equal([-1, 1, -1, 1], Playing("ring").Select(static print => MathF.Sign(print.Position.X - MotionStage.Start.X)));
    }

    [Fact]
    public void Model_dealer_plays_the_entitys_effects_and_additional_ones_by_name()
    {
        var entity = MotionContent.Entity();
        var idleMotions = entity.groupsInStateArray![1].groupInGroupsArray![0].motionInGroupList!;
        // Replaces the first motion with a copy that carries the spark, so the dealer finds it in
        // the entity's description.
        idleMotions[0] = idleMotions[0] with { artEffectVOList = [Spark] };
        var model = stage.Game.App.World.Create("model").Transform;
        model.Rotation = Rotation.FromYaw(90);
        var dealer = new ModelFXDealer(model, entity, 2);
        for (var i = 0; i < 3; i++) dealer.AddAdditionalFx(new BindArtEffectVO { effectName = "ring", isFootprint = true });

        Assert.Equal((1, 3), After(dealer.OnDelayUpdate));
        // A yaw of 90 turns forward from +z to +x, and the length 2 is the scale given to the
        // dealer.
        AssertNear(Vector3.UnitX * 2, Playing("spark")[0].Forward * Playing("spark")[0].Scale);
        Assert.Equal([-0.34, 0.26, -0.34], Playing("ring").Select(static print => Math.Round(print.Position.X, 2)));
        // Removal by name takes one of the three equal rings; the list variant below takes the
        // remaining two.
        Assert.Equal((1, 2), After(() => dealer.RemoveAdditionalFx("ring")));
        Assert.Equal((1, 0), After(() => dealer.RemoveAddtionalFxList("ring")));
        Assert.Equal((0, 0), After(dealer.OnDestroy));
    }

    [Fact]
    public void Prop_carries_the_effects_of_its_first_state_until_they_are_removed()
    {
        // The first entry has state 5 and the second the default state. The spark proves that the
        // place in the list decides, not the state number.
        var (manager, blade) = (FxOnGoDataManager.Instance, stage.Game.App.World.Create("blade"));
        manager.AddData("blade",
        [
            new() { state = 5, fxArray = [new() { fxname = "spark", offset = Vector3.UnitZ, relateRotate = new(0, 90, 0) }] },
            new() { fxArray = [new() { fxname = "ring" }] },
        ]);
        manager.ApplyFxOnGO("blade", blade);
        // Applying the data again adds a second spark and does not replace the first.
        Assert.Equal((2, 0), After(() => manager.ApplyFxOnGO("blade", blade)));

        blade.Transform.Position = Vector3.UnitY;
        blade.Transform.Rotation = Rotation.FromYaw(90);
        manager.LateUpdate();
        // The blade's yaw of 90 turns the offset from z to x and its position adds one in y,
        // giving (1, 1, 0). Its yaw and the effect's own 90 add up to 180, so forward is -z.
        AssertNear(new Vector3(1, 1, 0), Playing("spark")[1].Position);
        AssertNear(-Vector3.UnitZ, Playing("spark")[1].Forward);
        Assert.Equal((0, 0), After(() => manager.RemoveFxFromGO(blade)));
    }

    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.01f, $"Expected {expected}, but was {actual}.");

    (int, int) After(Action change)
    {
        change();
        // Loads and delayed updates have to finish before the count, or it would show the state
        // before the change.
        stage.Settle();
        return Counts;
    }
}
