/*
 * Checks the asset caches, called labs: the order of loading, reference counts, unloading,
 * dependencies and failures. A test installs bundles in memory, calls RequestRes on a lab and then
 * steps the stage, which runs the load jobs. Callbacks made by Record append to one list, so its
 * order is the order in which the assets arrived. Each request takes a reference that RemoveResRef
 * gives back, and an asset without references becomes due for unloading.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class AssetCacheTests : IDisposable
{
    readonly ContentStage content = new();
    readonly List<string> loaded = [];

    GameStage Stage => content.Stage;

    static AbstractBaseLab Cache => ScriptableObjLab.Instance;

    public void Dispose() => content.Dispose();

    /// <summary>
    /// Writes the text of a data asset, the type name of another asset, and nothing after the path
    /// for null.
    /// </summary>
    LoadResFinishDelegate Record(string who) =>
        (path, asset) => loaded.Add($"{who} {path} {(asset as DataFile)?.Text ?? asset?.GetType().Name}");

    [Fact]
    public void Assets_load_in_the_frame_their_jobs_start_newest_request_first()
    {
        content.InstallText("a.bndl", "b.bndl");
        Cache.RequestRes("a.bndl", Record("first"));
        Cache.RequestRes("b.bndl", Record("second"));
        Cache.RequestRes("a.bndl", (_, _) => throw new InvalidOperationException("The callback failed."));
        Cache.RequestRes("a.bndl", Record("fourth"));
        Assert.Empty(loaded);
        Stage.Step();
        // The path requested last loads first, but the callbacks for one path keep their request
        // order. The one that throws is logged and doesn't stop the fourth.
        Assert.Equal(["second b.bndl b.bndl", "first a.bndl a.bndl", "fourth a.bndl a.bndl"], loaded);
        // The request whose callback threw still holds its reference.
        Assert.Equal(3, Cache.GetResLoader("a.bndl")!.RefCount);
        Assert.Contains("The callback failed", Assert.Single(Stage.Errors));

        // A loaded asset is handed over during the request itself, without another step.
        Cache.RequestRes("a.bndl", Record("late"));
        Assert.Equal("late a.bndl a.bndl", loaded[^1]);
    }

    [Fact]
    public void Asset_is_unloaded_a_minute_after_its_last_release()
    {
        content.InstallText("a.bndl", "ui/shader/b.bndl");
        Cache.RequestRes("a.bndl", null);
        Cache.RequestRes("a.bndl", null);
        Cache.RequestRes("ui/shader/b.bndl", null);
        Stage.Step();
        Cache.RemoveResRef("ui/shader/b.bndl");
        Cache.RemoveResRef("a.bndl");
        // One of the two references to a.bndl is left, so no amount of waiting may unload it.
        Stage.Step(seconds: 31, frames: 10);
        Assert.NotNull(Cache.GetResLoader("a.bndl"));

        Cache.RemoveResRef("a.bndl");
        // One release too many must not keep the asset loaded forever.
        Cache.RemoveResRef("a.bndl");
        // 31 seconds without references are too few; the next step makes it 62, which is past the
        // minute.
        Stage.Step(seconds: 31);
        Assert.NotNull(Cache.GetResLoader("a.bndl"));
        Stage.Step(seconds: 31);
        Assert.Null(Cache.GetResLoader("a.bndl"));
        // Its only reference went first, yet it stays: bundles in a shader folder are exempt from
        // unloading.
        Assert.NotNull(Cache.GetResLoader("ui/shader/b.bndl"));
    }

    [Fact]
    public void Failed_load_never_calls_back()
    {
        Cache.RequestRes("lost.bndl", Record("first"));
        Stage.Step();
        // A request for a path that has already failed must stay silent as well.
        Cache.RequestRes("lost.bndl", Record("second"));
        Cache.RemoveResRef("unknown.bndl");
        Stage.Step(frames: 3);
        Assert.Empty(loaded);
        Assert.Contains("[资源]资源加载失败. (resPath:lost.bndl)", Stage.Errors);
        Assert.Contains(Stage.Lines, line => line.Text == "unknown.bndl路径不正确,清除不成功");
    }

    [Theory]
    [InlineData("actor/mat/hero.bndl", true)]
    [InlineData("actor/mat/hero.bndl", false)]
    [InlineData("actor/tex/skin.bndl", true)]
    [InlineData("actor/tex/skin.bndl", false)]
    public void Corrupt_or_missing_bundle_fails_its_lease_with_one_log_line(string broken, bool isCorrupt)
    {
        string[] paths = ["actor/mat/hero.bndl", "actor/tex/skin.bndl"];
        content.InstallText(paths);
        // The three bytes are there in both cases. A missing bundle is one that the file list
        // below leaves out, a corrupt one is listed but can't be opened.
        content.Package.Put($"assets/res/{broken}", [1, 2, 3]);
        LoadResPolicy.InitAllPairs();
        var listed = paths.Where(path => isCorrupt || path != broken).Select(path => $"{path} 0 1\n");
        LoadResPolicy.ReadPairFileData(EPairType.InPackage, $"1\ncode\n{string.Concat(listed)}");
        var dependencies = new DependenceInfo();
        dependencies.SetMaterialInfo(new MatAndDependRes { Name = "hero", textureArray = [paths[1]] });

        var lease = new AssetLeases(failed: null);
        lease.Request<object>(MaterialLab.Instance, paths[0], _ => { }, dependencies);
        Stage.Step(frames: 5);
        Assert.True(lease.HasFailed);
        // When the texture is the broken one, the material fails with it but adds no line of its
        // own.
        Assert.Contains(broken, Assert.Single(Stage.Errors));
    }

    [Fact]
    public void Material_waits_for_its_textures_and_releases_them_when_unloaded()
    {
        content.Install("actor/tex/skin.bndl", ("skin", "texture", content.Texture()));
        content.Install("shader/skin.bndl", ("skin", "shader", "shader"u8.ToArray()));
        content.Install("actor/mat/hero.bndl", ("hero", "data", []));
        var dependencies = new DependenceInfo();
        dependencies.SetMaterialInfo(new MatAndDependRes
        {
            Name = "hero",
            shaderArray = ["shader/skin.bndl"],
            textureArray = ["actor/tex/skin.bndl"],
        });
        // One shader and one texture are still to be loaded.
        Assert.Equal(2, dependencies.loadingResCount);
        MaterialLab.Instance.RequestRes(dependencies.resPath, Record("actor"), isDep: false, dependencies);
        // This step serves the dependencies; the material itself arrives in the next one.
        Stage.Step();
        Assert.Empty(loaded);
        Stage.Step();
        // The material bundle holds an empty data asset, so Record adds nothing after the path.
        Assert.Equal(["actor actor/mat/hero.bndl "], loaded);

        // The texture was loaded as the material's dependency; now request it directly.
        TextureLab.Instance.RequestRes("actor/tex/skin.bndl", Record("preview"));
        Assert.Equal("preview actor/tex/skin.bndl Texture2D", loaded[^1]);
        TextureLab.Instance.RemoveResRef("actor/tex/skin.bndl");
        // The direct request has come and gone, and the reference held for the material remains.
        Assert.Equal(1, TextureLab.Instance.GetResLoader("actor/tex/skin.bndl")!.RefCount);

        MaterialLab.Instance.RemoveResRef(dependencies.resPath);
        // Unloads at once what has no references, without the minute's wait. The texture goes too,
        // because unloading the material gives back the last reference to it.
        LoadController.Instance.ClearUnuseRes();
        Assert.Null(TextureLab.Instance.GetResLoader("actor/tex/skin.bndl"));
    }

    [Fact]
    public void Animator_controller_arrives_with_its_clips()
    {
        content.Install("actor/ani/run.bndl", ("run", "clip", ClipFormat.Write(new AnimationClip { Length = 2 })));
        // The controller names its clip without the extension, while the dependency list below
        // uses the full bundle path.
        content.Install("actor/animator/hero.bndl",
            ("hero", "controller", """{ "states": [{ "name": "run", "clip": "actor/ani/run" }] }"""u8.ToArray()));
        var dependencies = new DependenceInfo();
        dependencies.SetAnimatorInfo(new AnimatorAndDependRes { Name = "hero", aniClipArray = ["actor/ani/run.bndl"] });
        object? controller = null;
        AnimatorLab.Instance.RequestRes(dependencies.resPath, (_, asset) => controller = asset, isDep: false, dependencies);
        Stage.Step(frames: 3);
        // The length of 2 comes from the clip's own bundle, so the state was really linked to the
        // loaded clip.
        Assert.Equal(2, Assert.IsType<AnimatorController>(controller).DefaultState!.Clip!.Length);
    }

    [Fact]
    public void Asset_with_an_empty_dependency_set_loads_once()
    {
        content.InstallText("fx/go/spark.bndl");
        var dependencies = new DependenceInfo();
        dependencies.SetPrefabInfo(new PrefabAndDependRes { prefabPath = "fx/go/spark.bndl" });
        PrefabLab.Instance.RequestRes(dependencies.resPath, Record("effect"), isDep: false, dependencies);
        // The second frame would expose a second callback.
        Stage.Step(frames: 2);
        Assert.Equal(["effect fx/go/spark.bndl fx/go/spark.bndl"], loaded);
    }

    [Fact]
    public void Asset_released_while_loading_leaves_no_bundle_open()
    {
        content.InstallText("a.bndl");
        Cache.RequestRes("a.bndl", Record("released"));
        Cache.RemoveResRefDirectly("a.bndl");
        Stage.Step(frames: 2);
        Assert.Empty(loaded);
        // Bundles are named by their path without the extension, hence a.
        Assert.Null(Stage.App.Bundles.Find("a", typeof(DataFile)));
    }

    [Fact]
    public void Full_request_queue_rejects_the_newest_request()
    {
        // With room for two, c is rejected while a and b wait, and d fits once a has left. Each
        // round passes three requests through the two places, so repeating it also covers
        // positions that wrap around. Taking from the empty queue returns a request instead of
        // throwing.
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
