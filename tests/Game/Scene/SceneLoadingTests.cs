/*
 * Loads a map's scene from installed bundles and checks progress, failures and clean-up. The
 * factory starts the download of the scene that the map's row names, stepping frames lets it
 * advance, and Percent and Failure tell how it ended. The scene manager of the stage holds the
 * objects that result. A load completes only with a player present, because the objects around the
 * player are part of it, so the tests add one before or after Load.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Scene;
using static Vorn.Game.Tests.SceneStage;

namespace Vorn.Game.Tests;

public sealed class SceneLoadingTests : IDisposable
{
    readonly SceneStage stage = new();
    readonly SceneLoadFactory factory = new();

    /// <summary>
    /// The default player stands at x = 0 on the same line as the objects, so they are 5, 10 and 15
    /// away and within the near view of 20. Both rocks share one template.
    /// </summary>
    public SceneLoadingTests()
    {
        stage.SetMap(static row =>
        {
            row.sceneName = "glen";
            row.navName = "glen";
        });
        stage.InstallScene("glen", Object("pine", 5), Object("rock 1", 10), Object("rock 2", 15));
        stage.Content.Install("scene/nav/glen.bndl", ("glen", nameof(NavmeshVOData), NavmeshManagerTests.Field.ToArray()));
    }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Scene_is_complete_only_once_the_objects_around_the_player_have_loaded()
    {
        // With no player yet, the load waits at 0 without failing, although fog, background,
        // lightmap and light from the records are already applied.
        Load();
        Assert.Equal((0, null), (factory.Percent, factory.Failure));
        Assert.Equal(17, stage.Globals.GetFloat("_FogStart"));
        Assert.Equal(new Color(1, 0, 0), stage.Camera.Background);
        Assert.NotNull(Assert.Single(stage.Game.App.RenderPipeline.Lightmaps).Color);
        Assert.Equal(2, stage.Game.App.World.Find("[Light]/DL")!.Get<DirectionalLight>()!.Intensity);

        stage.AddPlayer();
        stage.Step();
        // One frame after the player appears the three objects are requested but not finished, so
        // the progress must still be 0.
        Assert.Equal((3, 0), (stage.Scene.LoadingSceneGoCount, factory.Percent));
        stage.Step(30);

        Assert.Equal((1, null), (factory.Percent, factory.Failure));
        Assert.Equal(["pine", "rock 1", "rock 2"], stage.Shown);
        Assert.Equal(new Vector4(0, 1, 10, 0), stage.Globals.GetVector("_CharacterPos"));
        Assert.Empty(stage.Game.Errors);
    }

    /// <summary>
    /// Each record is damaged in two ways: bytes that are no bundle, and text where another type is
    /// expected. Destroy clears the failure, so the second round starts fresh.
    /// </summary>
    [Theory]
    [InlineData("scene/info/glen_lightmap.bndl")]
    [InlineData("scene/info/glen_sceneinfo.bndl")]
    [InlineData("scene/info/glen_prefabinfo.bndl")]
    [InlineData("scene/info/glen_octree.bndl")]
    [InlineData("scene/nav/glen.bndl")]
    public void Corrupt_or_mistyped_record_fails_the_load(string path)
    {
        stage.AddPlayer();
        foreach (var damage in (Action<string>[])[stage.Corrupt, broken => stage.Content.InstallText(broken)])
        {
            damage(path);
            Load();
            Assert.Contains(path, factory.Failure);
            factory.Destroy("");
            Assert.Null(factory.Failure);
        }
    }

    /// <summary>
    /// These records load properly but are of no use, so the failure names the scene instead of a
    /// path. An object at 150 lies beyond the far view of 40.
    /// </summary>
    [Theory]
    [InlineData("84 nodes")]
    [InlineData("index out of range")]
    [InlineData("nothing in view")]
    [InlineData("no login showcase")]
    public void Tree_that_can_show_nothing_fails_the_load(string fault)
    {
        var pine = Object("pine", fault == "nothing in view" ? 150 : 5);
        var tree = Tree(pine);
        // A tree 400 wide with leaves of 50 has 1 + 4 + 16 + 64 = 85 nodes when each node splits
        // into four, so this leaves one too few.
        if (fault == "84 nodes") tree.nodeArray = tree.nodeArray![..84];
        // Set after the tree is built, because Tree numbers the objects itself. The valid indices
        // end one below this value.
        if (fault == "index out of range") pine.indexInTree = OCTree.MaxObjects;
        OCTreeManager.Instance.IsLoginStage = fault == "no login showcase";
        stage.InstallRecord("scene/info/glen_octree", tree);
        stage.AddPlayer();
        Load();

        Assert.Equal(0, factory.Percent);
        Assert.Contains("'glen'", factory.Failure);
    }

    /// <summary>
    /// Two rocks use the broken template, yet only one error is logged. Objects that cannot be made
    /// still count as done, or the progress would never reach 1.
    /// </summary>
    [Theory]
    [InlineData("scene/go/rock.bndl")]
    [InlineData("scene/mat/rock.bndl")]
    public void Broken_template_is_logged_once_and_left_out(string path)
    {
        stage.Corrupt(path);
        stage.AddPlayer();
        Load();

        Assert.Equal((1, null), (factory.Percent, factory.Failure));
        Assert.Equal(["pine"], stage.Shown);
        Assert.Contains(path, Assert.Single(stage.Game.Errors));
    }

    /// <summary>
    /// The request for the cave comes before a single frame has run. It must be refused with an
    /// error that names both scenes, while the first load goes on to its end.
    /// </summary>
    [Fact]
    public void Second_scene_is_refused_while_one_is_loaded()
    {
        stage.AddPlayer();
        factory.StartDownloadRes();
        stage.Scene.LoadScene("cave");
        stage.Step(30);

        Assert.Contains("curScene:glen newScene:cave", Assert.Single(stage.Game.Errors));
        Assert.Equal(1, factory.Percent);
    }

    /// <summary>
    /// The scene is left after 0 to 9 frames to hit different stages of its load. Counts of exactly
    /// 3 show that no late bush was added to the next scene.
    /// </summary>
    [Fact]
    public void Scene_left_at_any_moment_does_not_disturb_the_next()
    {
        stage.InstallScene("glen2", Object("bush", 5), Object("bush 2", 8));
        stage.AddPlayer();
        for (var frames = 0; frames < 10; frames++)
        {
            stage.Scene.LoadScene("glen2");
            stage.Step(frames);
            stage.Scene.UnloadScene();
            Load();
            Assert.Equal((3, 3), (stage.Scene.LoadingSceneGoCount, stage.Scene.LoadedSceneGoCount));
            Assert.Equal(["pine", "rock 1", "rock 2"], stage.Shown);
            factory.Destroy("");
            // Drops what the round no longer uses, so that bundles kept from one round do not hide
            // the loading in the next.
            LoadController.Instance.ClearUnuseRes();
        }
        Assert.Empty(stage.Game.Errors);
    }

    /// <summary>
    /// A reset before the unload must not lose track of what is held. A loader that can still be
    /// found afterwards means that its bundle was not released.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Unloading_destroys_every_object_and_releases_every_bundle(bool resetFirst)
    {
        stage.AddPlayer();
        Load();
        if (resetFirst) stage.Scene.Reset();
        factory.Destroy("");
        LoadController.Instance.ClearUnuseRes();
        stage.Step();

        Assert.Empty(stage.Scene.RootTransform.Children);
        Assert.Null(ScriptableObjLab.Instance.GetResLoader("scene/info/glen_octree.bndl"));
        Assert.Null(PrefabLab.Instance.GetResLoader("scene/go/rock.bndl"));
        Assert.Null(TextureLab.Instance.GetResLoader("scene/tex/bark.bndl"));
        Assert.Null(TextureLab.Instance.GetResLoader("scene/tex/bark@low.bndl"));
        Assert.Empty(stage.Game.Errors);
    }

    /// <summary>
    /// Thirty frames are enough for these small scenes to finish or fail. A load without a player
    /// is still waiting afterwards.
    /// </summary>
    void Load()
    {
        factory.StartDownloadRes();
        stage.Step(30);
    }
}
