/*
 * Checks ResourcesHelper, which serves assets by name from a bundle loaded in advance, and
 * BytesTextureManager, which owns textures handed to it under a name. PreLoad has to run before
 * Load can find anything, and it reports its end through a callback, even on failure. A change of
 * language destroys the loaded assets and loads them anew, so references obtained earlier become
 * invalid.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>Assets outside the caches: the preloaded bundle, and textures created from bytes.</summary>
public sealed class PreloadedAssetTests : IDisposable
{
    readonly ContentStage content = new();

    public void Dispose() => content.Dispose();

    [Fact]
    public void Preloaded_bundle_returns_assets_synchronously()
    {
        // Assets are found by their path below assets/res, without the extension and regardless of
        // case. The name with ".again" must not be mistaken for selectedmat: the test expects the
        // texture of width 4, not 8.
        content.Install(
            "pkg/preres.bndl",
            ("assets/res/selectedmat.png", "texture", content.Texture()),
            ("assets/res/selectedmat.again.png", "texture", content.Texture(8)),
            ("assets/res/map/broken.png", "texture", []));
        var calls = 0;
        ResourcesHelper.PreLoad(() => calls++);
        var first = (Texture2D)ResourcesHelper.Load("SelectedMat")!;
        Assert.Equal(4, first.Width);
        Assert.Null(ResourcesHelper.Load("Map/broken"));
        Assert.Null(ResourcesHelper.Load("unknown"));
        Assert.Contains(content.Stage.Lines, line => line.Text == "Resources资源map/broken为空");
        // A repeated preload calls back again but keeps the assets, so the same instance is
        // returned afterwards.
        ResourcesHelper.PreLoad(() => calls++);
        Assert.Same(first, ResourcesHelper.Load("selectedmat"));
        Assert.Equal(2, calls);

        ResourcesHelper.ChangeLanguage();
        Assert.False(first.Exists());
        Assert.True(((Texture2D)ResourcesHelper.Load("selectedmat")!).Exists());
    }

    [Fact]
    public void Standing_wall_keeps_its_texture_after_a_change_of_language()
    {
        // The wall's material takes its texture from the same bundle, so a change of language
        // destroys both under the standing wall.
        content.Install(
            "pkg/preres.bndl",
            ("assets/res/blockwall/blockwallmat.material.json", "material",
                """{ "shader": "Transparent", "_MainTex": "pkg/preres#assets/res/veil.png" }"""u8.ToArray()),
            ("assets/res/veil.png", "texture", content.Texture()));
        ResourcesHelper.PreLoad(static () => { });
        AreaNodeTests.RaiseWalls(new BlockWallVO { id = 1, dir = Vector2.UnitY, width = 4 });
        var wall = App.Current.World.Find("BlockWall")!.Get<MeshRenderer>()!;
        Assert.True(wall.SharedMaterial!.MainTexture.Exists());

        ResourcesHelper.ChangeLanguage();
        // The test grants one update between the change and the check, in which the wall may renew
        // its material.
        DupDataManager.Instance.Update();

        Assert.True(wall.SharedMaterial!.MainTexture.Exists());
    }

    [Fact]
    public void Game_continues_without_a_preloaded_bundle()
    {
        LoadResPolicy.SetPolicy(7);
        var called = false;
        // No bundle is installed, and the callback must still run before PreLoad returns, or the
        // caller would wait for it in vain.
        ResourcesHelper.PreLoad(() => called = true);
        Assert.Equal((true, EDownloadState.fail), (called, ResourcesHelper.currentState));
        Assert.Null(ResourcesHelper.Load("selectedmat"));
    }

    [Fact]
    public void Texture_created_from_bytes_is_destroyed_when_its_name_is_reused()
    {
        var store = BytesTextureManager.Instance;
        Assert.Null(store.GetSpriteFromDic("face"));
        var (old, young) = (new Texture2D(1, 1), new Texture2D(1, 1));
        var sprite = new Sprite(old, default, default);
        // The store takes ownership: replacing the entry destroys the old texture together with
        // its sprite.
        store.AddToTextureDic("face", old, sprite);
        store.AddToTextureDic("face", young, null);
        Assert.Equal((false, false, true), (old.Exists(), sprite.Exists(), young.Exists()));
        Assert.Same(young, store.GetTextureFromDic("face"));
        // An unknown name is ignored, and the entry for "face" stays until Destroy removes it.
        store.DestroyTexture("unknown");
        store.Destroy();
        Assert.Equal((false, null), (young.Exists(), store.GetTextureFromDic("face")));
    }
}
