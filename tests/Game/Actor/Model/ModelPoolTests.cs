/*
 * Checks how models are lent, shared, recycled and destroyed by the pool. Request yields a model
 * that is ready, while RequestActorRes and RequestActorSkinChange report through a callback, which
 * lets tests look at the time in between. Cleanup is judged by whether root objects still exist
 * and by the reference counts of the loaded assets.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class ModelPoolTests : IDisposable
{
    readonly ModelStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Parts with the same texture merge into one submesh, even if a part is named twice;
    /// "man_gold0" has another texture and keeps its own.
    /// </summary>
    [Theory]
    [InlineData("man_a0 man_a1", 1)]
    [InlineData("man_gold0 man_a1", 2)]
    [InlineData("man_a0 man_a0", 1)]
    public void Models_share_one_skin_whose_parts_merge_if_their_textures_match(string names, int submeshes)
    {
        var (first, second) = (stage.Request(names.Split(' ')), stage.Request(names.Split(' ')));

        var renderer = second.Bone.SkinnedMesh;
        Assert.Same(first.Bone.SkinnedMesh.Mesh, renderer.Mesh);
        // Two parts of three vertices each give six, whether or not they merge.
        Assert.Equal((6, submeshes), (renderer.Mesh!.Vertices.Length, renderer.Mesh.Submeshes.Count));
        Assert.Equal(submeshes, renderer.SharedMaterials.Length);
        // A model is handed out invisible, and its client has to enable it.
        Assert.False(renderer.Enabled);
        Assert.Empty(stage.Errors);
    }

    [Fact]
    public void The_model_recycled_last_is_reused_at_once_without_traces_of_its_last_client()
    {
        var (older, res) = (stage.Request("man_a0"), stage.Request("man_a0"));
        // From here on the model gets traces of use: visibility, layer, scale, position and a
        // material value.
        res.Enable = true;
        res.RootGO.SetLayerRecursively(Layers.Player);
        res.Bone.BoneTransform!.LocalScale = new Vector3(3);
        res.Bone.BoneTransform.LocalPosition = Vector3.One;
        res.Bone.SkinnedMesh.Material!.SetFloat("_WaveRange", 1);
        stage.Pool.RecycleActorRes(older);
        // Recycled after the older one, so the pool must prefer this model.
        stage.Pool.RecycleActorRes(res);

        object? reused = null;
        // No frame runs before the check, so the callback has to be called within the request.
        stage.Pool.RequestActorRes("man", ["man_a0"], (_, result) => reused = result);

        Assert.Same(res, reused);
        Assert.Equal((Vector3.One, Vector3.Zero), (res.Bone.BoneTransform.LocalScale, res.Bone.BoneTransform.LocalPosition));
        Assert.Equal((Layers.Actor, false), (res.Bone.BoneGO!.Layer, res.Bone.Anim!.Enabled));
        Assert.Equal(9, res.Bone.SkinnedMesh.Material!.GetFloat("_WaveRange"));
    }

    [Fact]
    public void A_model_recycled_during_a_skin_change_is_not_handed_out_before_that_skin_is_ready()
    {
        var res = stage.Request("man_a0");
        // The recycling comes before the skin is ready, so this callback must not run any more.
        stage.Pool.RequestActorSkinChange(res, ["man_b0"], (_, _) => Assert.Fail("The client has left."));
        stage.Pool.RecycleActorRes(res);

        // The next client asks for the very skin that was being loaded and gets the same model,
        // with that skin finished.
        Assert.Same(res, stage.Request("man_b0"));
        Assert.True(res.IsAllResReady);
        Assert.Empty(stage.Errors);
    }

    /// <summary>
    /// 30 models are within the limit however long they idle, and 33 are kept at 29 s. At 31 s a
    /// cleanup takes one.
    /// </summary>
    [Theory]
    [InlineData(30, 40, 0)]
    [InlineData(33, 29, 0)]
    [InlineData(33, 31, 1)]
    public void Timed_cleanup_takes_the_oldest_of_more_than_30_long_idle_models(int idle, int seconds, int destroyed)
    {
        var models = Enumerable.Range(0, idle).Select(_ => stage.Request()).ToList();
        models.ForEach(stage.Pool.RecycleActorRes);
        // Four steps of a quarter second make one second.
        stage.Game.Step(0.25, seconds * 4);

        stage.Pool.Update();
        // A second update straight away destroys no further model, although 32 are still above the
        // limit.
        stage.Pool.Update();
        stage.Game.Step();

        // The models were recycled in list order, so the oldest stand at the front.
        Assert.Equal(models.Take(destroyed), models.Where(static res => !res.RootGO.Exists()));
    }

    [Fact]
    public void Forced_cleanup_releases_the_assets_of_idle_models_only()
    {
        var (used, idle) = (stage.Request("man_a0"), stage.Request("man_gold0"));
        stage.Pool.RecycleActorRes(idle);

        stage.Pool.ClearWhenSwitchingScene(force: true);
        stage.Game.Step();

        Assert.True(used.Bone.SkinnedMesh.Mesh.Exists());
        // Both models used this skeleton; the one reference left belongs to the model still in
        // use.
        Assert.Equal(1, PrefabLab.Instance.GetResLoader("actor/go/bone_man.bndl")!.RefCount);
        Assert.Equal(0, MeshLab.Instance.GetResLoader("actor/mesh/man_gold0.bndl")!.RefCount);
        Assert.Equal(0, MaterialLab.Instance.GetResLoader("actor/mat/man_gold0.bndl")!.RefCount);
    }

    [Fact]
    public void A_model_that_was_in_use_during_a_reset_is_not_pooled()
    {
        var res = stage.Request("man_a0");
        stage.Pool.Reset();
        stage.Pool.RecycleActorRes(res);

        // Coming back after the reset, the model is released and not kept, so its skeleton has no
        // reference left.
        Assert.Equal(0, PrefabLab.Instance.GetResLoader("actor/go/bone_man.bndl")!.RefCount);
        // The pool must still work after the reset and supply a new model with a living mesh.
        Assert.True(stage.Request("man_a0").Bone.SkinnedMesh.Mesh.Exists());
    }
}
