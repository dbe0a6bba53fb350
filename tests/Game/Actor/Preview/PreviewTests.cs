/*
 * Drives the preview renderer through PreviewStage, which requests slot 0's texture once per frame
 * and then steps the game, as a UI image would. The tests send one or more request variants with
 * Show, let a chosen number of frames pass, and then read the visible skins, the camera, the
 * texture or the logged errors. Loading takes several frames, so the Delays theories repeat a
 * scenario with requests landing at different stages of a load. The last test leaves the slots
 * aside and uses ModelEntityCreater directly. xUnit creates a new instance, and so a new stage,
 * for each test case.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Game.Tests.PreviewStage;

namespace Vorn.Game.Tests;

public sealed class PreviewTests : IDisposable
{
    /// <summary>
    /// Position of slot 0, which the stage borrows in its constructor. Camera and weapon positions
    /// are checked relative to it.
    /// </summary>
    static readonly Vector3 FirstSlot = new(-100, 0, 100);

    readonly PreviewStage stage = new();

    /// <summary>Frames between two requests: from before the entity description has loaded to after the model has.</summary>
    public static TheoryData<int> Delays => [1, 2, 3, 4, 6, 9, 14, 30];

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Ten_slots_are_lent_lowest_first_and_each_has_its_own_position()
    {
        var manager = stage.Manager;
        var slots = Enumerable.Range(0, 10).Select(_ => manager.GetUseableRenderer()).ToArray();
        // The stage already holds slot 0, so ten more calls return the remaining nine slots and
        // then -1 for "none free".
        Assert.Equal([1, 2, 3, 4, 5, 6, 7, 8, 9, -1], slots);
        // Slot 3 is returned twice, and 12 and -1 are no slots at all. None of this may throw, and
        // drawing into a slot that is not lent must give no texture and count as finished, so that
        // a caller does not wait for it.
        foreach (var slot in new[] { 3, 3, 12, -1 })
        {
            manager.RecycleRenderer(slot);
            Assert.Null(manager.PrerenderActor(slot, Man, out var isEnd, isUpdate: true));
            Assert.True(isEnd);
        }

        Assert.Equal(3, manager.GetUseableRenderer());
        manager.PrerenderActor(3, Man, out _, isUpdate: true);
        stage.Models.Settle();
        // Slots lie 50 apart along x: -100 - 3 * 50 = -250. The spacing keeps one slot's model
        // away from another slot's camera.
        Assert.Equal(new Vector3(-250, 0, 100), Assert.Single(stage.Skins).Transform.Position);
    }

    [Fact]
    public void Camera_follows_the_entity_and_the_request_and_the_texture_follows_the_size()
    {
        stage.Show(Man);
        AssertCamera(new(0, 0.8f, 2.5f), 60);
        stage.Show(Posed with { previewCamType = EPreviewCamType.Far, angle = 40 });
        // Far selects the second entry of Posed's previewCamArray: offset (0, 2, 6), pitch 10 and
        // field of view 30. The requested angle of 40 turns the model, not the camera, hence the
        // check of both Euler angles.
        AssertCamera(new(0, 2, 6), 30);
        Assert.Equal((10, 40), (MathF.Round(stage.Camera.Transform.Euler.X), MathF.Round(stage.Skins[0].Transform.Euler.Y)));
        stage.Show(Posed with { camFOV = 35, camerPos = Vector3.UnitX, footprintID = 5 }, 1);
        // One frame is enough because the entity is already loaded. The request's own field of
        // view of 35 replaces the entity's value, and the position is shifted by the request as
        // well.
        AssertCamera(new(1.16f, 0.56f, 3.24f), 35);

        var texture = stage.Texture;
        // Entity 0 means "show nothing": the model goes, but a request of the same size keeps its
        // texture.
        stage.Show(Man with { entityID = 0 }, 1);
        Assert.Empty(stage.Skins);
        Assert.Same(texture, stage.Texture);
        stage.Show(Man with { width = 48 }, 1);
        Assert.Equal(48, stage.Texture!.Width);
        Assert.Same(stage.Texture, stage.Camera.Target);
        // The new width needs another texture. Getting the old instance back from the pool for its
        // former size proves that it was released rather than leaked.
        Assert.Same(texture, RenderTextureManager.Instance.GetTemporary(32, 64, 24));

        void AssertCamera(Vector3 offset, float fieldOfView)
        {
            Assert.InRange(Vector3.Distance(FirstSlot + offset, stage.Camera.Transform.Position), 0, 1e-3f);
            Assert.Equal(fieldOfView, stage.Camera.FieldOfView);
        }
    }

    [Fact]
    public void New_model_is_posed_in_the_first_frame_that_draws_it()
    {
        // A single key at time 0 lifts the bone by 2 throughout the clip, so a model drawn before
        // the animation was applied would show the bone elsewhere.
        var raisedHand = new TransformTrack("Bone002") { Positions = [new(0, Vector3.UnitY * 2)] };
        var clip = ClipFormat.Write(new AnimationClip { Length = 1, Transforms = [raisedHand] });
        stage.Models.Content.Install("actor/ani/idle.bndl", ("idle", "clip", clip));
        // Advances one frame at a time and stops at the first frame with a visible skin. A longer
        // Show could run past a wrongly posed first frame and hide it. After 60 frames without a
        // skin, Assert.Single below fails.
        for (var frame = 0; frame < 60 && stage.Skins.Count == 0; frame++) stage.Show(Man, frames: 1);

        Assert.Equal(Vector3.UnitY * 2, Assert.Single(stage.Skins).Transform.Find("Bone002")!.LocalPosition);
    }

    [Theory]
    [MemberData(nameof(Delays))]
    public void Last_request_wins_however_fast_they_come(int frames)
    {
        stage.Show(Man with { mainWeaponName = "sword" }, frames);
        stage.Show(Posed with { bodyName = "man_a0", mainWeaponName = "axe" }, frames);
        stage.Show(Posed with { bodyName = "man_b0", mainWeaponName = "sword" }, frames);
        // This request names no body, so Posed must end up with its own parts, man_gold0 and
        // man_b1. A late load of man_a0 or man_b0 from the earlier requests would show in the
        // materials.
        stage.Show(Posed with { mainWeaponName = "axe" });

        var materials = Assert.Single(stage.Skins).SharedMaterials;
        Assert.Equal(["man_gold0", "man_b1"], materials.Select(static material => material!.Name));
        Assert.Equal(["axe"], stage.Models.ShownWeapons);
        Assert.True(stage.IsComplete);
        Assert.Empty(stage.Models.Errors);
    }

    [Fact]
    public void Going_back_to_the_worn_parts_calls_off_a_change_that_is_loading()
    {
        stage.Show(Man);
        var skin = Assert.Single(stage.Skins);
        // One frame starts the load of man_b0 without finishing it. The same skin instance
        // afterwards shows that the model was kept, not rebuilt with the same look.
        stage.Show(Man with { bodyName = "man_b0" }, 1);
        stage.Show(Man);

        Assert.Same(skin, Assert.Single(stage.Skins));
        Assert.Equal("man_a0", skin.SharedMaterial!.Name);
    }

    [Theory]
    [MemberData(nameof(Delays))]
    public void Closing_at_any_moment_leaves_nothing_behind(int frames)
    {
        stage.Show(Man with { bodyName = "man_b0", mainWeaponName = "sword" }, frames);
        // Read before closing, because Close sets the slot to -1 and the Camera property finds its
        // object by the slot number.
        var (camera, texture) = (stage.Camera, stage.Texture!);
        stage.Close();

        Assert.Empty(stage.Models.Pool.ActorRootTrans.Children);
        Assert.Empty(stage.Models.ShownWeapons);
        Assert.Equal((false, false), (camera.Exists(), texture.Exists()));
        // A loader that is gone altogether counts as zero references, just like one that is still
        // cached but unused.
        Assert.Equal(0, ScriptableObjLab.Instance.GetResLoader(PathManager.EntityMotionInfoPath(ModelStage.Man))?.RefCount ?? 0);
    }

    [Fact]
    public void Weapon_is_pending_until_it_is_in_the_hand_and_goes_with_the_model()
    {
        stage.Show(Man, 1);
        // Completion does not wait for the model: after one frame a request without a weapon is
        // already complete. With a weapon it stays incomplete until the weapon is shown.
        Assert.True(stage.IsComplete);
        var armed = Man with { mainWeaponName = "sword" };
        stage.Show(armed, 1);
        Assert.False(stage.IsComplete);
        stage.Show(armed);
        Assert.True(stage.IsComplete);

        // As an animator does, after the UI has had its turn.
        var hand = stage.Skins[0].Transform.FindDeep("Bone002")!;
        // The hand moves after the preview request of the frame. The weapon must therefore be
        // placed later in that step, or it would trail the hand by one frame.
        hand.LocalPosition = Vector3.UnitY;
        stage.Models.Step();
        Assert.Equal(FirstSlot + Vector3.UnitY, Assert.Single(stage.Models.Weapons).Position);

        // The request still names the sword, but without an entity there is no hand to hold it.
        stage.Show(armed with { entityID = 0 }, 1);
        Assert.Empty(stage.Models.ShownWeapons);
    }

    /// <summary>
    /// A missing part leaves a new slot empty, whereas a part for another skeleton leaves the man's
    /// own body visible. A model that was already built keeps what it wore.
    /// </summary>
    [Theory]
    [InlineData("man_missing0", false, "资源加载失败", null)]
    [InlineData("man_missing0", true, "资源加载失败", "man_a0")]
    [InlineData("wolf_a0", false, "avatar数据与骨骼不匹配", "man_a0")]
    [InlineData("wolf_a1", false, "avatar数据与骨骼不匹配", "man_a0")]
    [InlineData("wolf_a0", true, "avatar数据与骨骼不匹配", "man_a0")]
    public void Bad_part_is_logged_once_and_the_next_request_works(string part, bool isBuilt, string error, string? shown)
    {
        if (isBuilt) stage.Show(Man);
        // The last digit of the name tells the kind of part: 0 goes into bodyName, 1 into
        // headName.
        stage.Show(part.EndsWith('0') ? Man with { bodyName = part } : Man with { headName = part });
        // Show repeats the failing request for 60 frames, so exactly one matching line means that
        // the failure is not retried and logged in every frame.
        Assert.Single(stage.Models.Errors, line => line.Contains(error, StringComparison.Ordinal));
        Assert.Equal(shown, stage.Skins.SingleOrDefault()?.SharedMaterial!.Name);

        stage.Show(Man with { bodyName = "man_b0" });
        Assert.Equal("man_b0", Assert.Single(stage.Skins).SharedMaterial!.Name);
    }

    [Theory]
    [InlineData(7, false, "awake", true)]
    [InlineData(7, true, "awake", false)]
    [InlineData(1, false, "idle", false)]
    [InlineData(12, false, "idle", true)]
    public void Pose_falls_back_to_idle_and_restarts_unless_it_loops(int type, bool loops, string state, bool restarts)
    {
        // The stage's controller has only the states idle and awake. Type 7 plays awake and type
        // 12 has no state here, so it falls back to idle. After 150 frames, a normalized time
        // below 1.1 means that the state was started again instead of running on.
        stage.Show(Man with { aniType = type, isAniLoop = loops }, 150);

        var playing = stage.Skins[0].Object.Get<Animator>()!.CurrentState;
        Assert.Equal((state, restarts), (playing.State!.Name, playing.NormalizedTime < 1.1f));
    }

    [Fact]
    public void Builder_alone_builds_the_entitys_own_parts_and_parks_its_model()
    {
        var (builder, calls) = (new ModelEntityCreater(), new List<Type>());
        builder.CreateModel(ModelStage.Man, Record, Record, auto: true, needFx: true);
        // The model is still loading at this point, so the effect is refused.
        Assert.False(builder.AddAddictiveFx("spark", 1));
        stage.Models.Settle();
        Assert.Equal([typeof(EntityVO), typeof(ActorRes)], calls);
        // No part was requested, yet naming man_a0 matches: the entity's own body counts the same
        // as no body at all. The last check below shows that a changed head does make a
        // difference.
        Assert.True(builder.IsTheSame(1, null, "man_a0"));

        builder.ChangeModel("man_b1", null, Record);
        stage.Models.Settle();
        Assert.Equal(["man_a0", "man_b1"], builder.actorRes!.PartNameArray);
        Assert.Equal((true, false), (builder.IsTheSame(1, "man_b1", null), builder.IsTheSame(1, null, null)));

        builder.Deactive();
        builder.Deactive();
        builder.Active();
        // After two Deactive calls and one Active call, the model's root is expected at -2000 on
        // all three axes.
        Assert.Equal(new Vector3(-2000), builder.actorRes.Bone.BoneTransform!.Position);

        void Record(string name, object? result) => calls.Add(result!.GetType());
    }
}
