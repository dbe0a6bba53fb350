using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class AssetCacheTests : IDisposable
{
    readonly Content content = new();
    readonly List<string> got = [];

    GameStage Stage => content.Stage;

    static AbstractBaseLab Cache => ScriptableObjLab.Instance;

    public void Dispose() => content.Dispose();

    LoadResFinishDelegate Note(string who) =>
        (path, asset) => got.Add($"{who} {path} {(asset as DataFile)?.Text ?? asset?.GetType().Name}");

    [Fact]
    public void Assets_arrive_in_the_frame_in_which_their_jobs_start_the_newest_request_first()
    {
        content.InstallText("a.bndl", "b.bndl");
        Cache.RequestRes("a.bndl", Note("first"));
        Cache.RequestRes("b.bndl", Note("second"));
        Cache.RequestRes("a.bndl", (_, _) => throw new InvalidOperationException("He fails alone."));
        Cache.RequestRes("a.bndl", Note("fourth"));
        Assert.Empty(got);
        Stage.Step();
        Assert.Equal(["second b.bndl b.bndl", "first a.bndl a.bndl", "fourth a.bndl a.bndl"], got);
        Assert.Equal(3, Cache.GetResLoader("a.bndl")!.RefCount);
        Assert.Contains("He fails alone", Assert.Single(Stage.Errors));

        Cache.RequestRes("a.bndl", Note("late"));
        Assert.Equal("late a.bndl a.bndl", got[^1]);
    }

    [Fact]
    public void An_asset_goes_a_minute_after_its_last_holder()
    {
        content.InstallText("a.bndl", "ui/shader/b.bndl");
        Cache.RequestRes("a.bndl", null);
        Cache.RequestRes("a.bndl", null);
        Cache.RequestRes("ui/shader/b.bndl", null);
        Stage.Step();
        Cache.RemoveResRef("ui/shader/b.bndl");
        Cache.RemoveResRef("a.bndl");
        Stage.Step(seconds: 31, frames: 10);
        Assert.NotNull(Cache.GetResLoader("a.bndl"));

        Cache.RemoveResRef("a.bndl");
        // Once too often, which must not keep it for ever.
        Cache.RemoveResRef("a.bndl");
        Stage.Step(seconds: 31);
        Assert.NotNull(Cache.GetResLoader("a.bndl"));
        Stage.Step(seconds: 31);
        Assert.Null(Cache.GetResLoader("a.bndl"));
        Assert.NotNull(Cache.GetResLoader("ui/shader/b.bndl"));
    }

    [Fact]
    public void What_cannot_be_loaded_never_answers()
    {
        Cache.RequestRes("lost.bndl", Note("first"));
        Stage.Step();
        Cache.RequestRes("lost.bndl", Note("second"));
        Cache.RemoveResRef("unknown.bndl");
        Stage.Step(frames: 3);
        Assert.Empty(got);
        Assert.Contains("[资源]资源加载失败. (resPath:lost.bndl)", Stage.Errors);
        Assert.Contains(Stage.Lines, line => line.Text == "unknown.bndl路径不正确,清除不成功");
    }

    [Fact]
    public void A_material_waits_for_its_textures_and_releases_them_when_it_goes()
    {
        content.Install("actor/tex/skin.bndl", ("skin", "texture", content.Texture()));
        content.Install("shader/skin.bndl", ("skin", "shader", "shader"u8.ToArray()));
        content.Install("actor/mat/hero.bndl", ("hero", "data", []));
        var needs = new DependenceInfo();
        needs.SetMaterialInfo(new MatAndDependRes
        {
            Name = "hero",
            shaderArray = ["shader/skin.bndl"],
            textureArray = ["actor/tex/skin.bndl"],
        });
        Assert.Equal(2, needs.loadingResCount);
        MaterialLab.Instance.RequestRes(needs.resPath, Note("actor"), isDep: false, needs);
        Stage.Step();
        Assert.Empty(got);
        Stage.Step();
        Assert.Equal(["actor actor/mat/hero.bndl "], got);

        // The texture was loaded for the material; somebody else wants to see it.
        TextureLab.Instance.RequestRes("actor/tex/skin.bndl", Note("preview"));
        Assert.Equal("preview actor/tex/skin.bndl Texture2D", got[^1]);
        TextureLab.Instance.RemoveResRef("actor/tex/skin.bndl");
        Assert.Equal(1, TextureLab.Instance.GetResLoader("actor/tex/skin.bndl")!.RefCount);

        MaterialLab.Instance.RemoveResRef(needs.resPath);
        LoadController.Instance.ClearUnuseRes();
        Assert.Null(TextureLab.Instance.GetResLoader("actor/tex/skin.bndl"));
    }

    [Fact]
    public void A_set_without_needs_starts_its_asset_once()
    {
        content.InstallText("fx/go/spark.bndl");
        var needs = new DependenceInfo();
        needs.SetPrefabInfo(new PrefabAndDependRes { prefabPath = "fx/go/spark.bndl" });
        PrefabLab.Instance.RequestRes(needs.resPath, Note("effect"), isDep: false, needs);
        Stage.Step(frames: 2);
        Assert.Equal(["effect fx/go/spark.bndl fx/go/spark.bndl"], got);
    }

    [Fact]
    public void An_asset_that_is_dropped_while_it_loads_leaves_no_bundle_open()
    {
        content.InstallText("a.bndl");
        Cache.RequestRes("a.bndl", Note("nobody"));
        Cache.RemoveResRefDirectly("a.bndl");
        Stage.Step(frames: 2);
        Assert.Empty(got);
        Assert.Null(Stage.App.Bundles.Find("a", typeof(DataFile)));
    }

    [Fact]
    public void A_full_request_queue_refuses_the_newest()
    {
        var queue = new ResRequestQueue(2);
        for (var round = 0; round < 3; round++)
        {
            queue.Enqueue(new ResRequest("a"));
            queue.Enqueue(new ResRequest("b"));
            queue.Enqueue(new ResRequest("c"));
            Assert.Equal("a", queue.Dequeue().ResName);
            queue.Enqueue(new ResRequest("d"));
            Assert.Equal("b", queue.Dequeue().ResName);
            Assert.Equal("d", queue.Dequeue().ResName);
            Assert.Equal("", queue.Dequeue().ResName);
        }
        Assert.Equal("[资源] 资源请求过多 - 长度:2 请求:c", Stage.Errors.First());
    }
}
