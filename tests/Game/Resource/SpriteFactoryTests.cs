/*
 * Checks how UITextureResFactory finds sprites in atlases, counts their use and unloads idle
 * atlases. An order names an atlas and a sprite, and carries a number that comes back with the
 * result, so that the loaded list shows which orders were served. Orders for an atlas that isn't
 * loaded wait for a stage step. Atlases are released when scenes change, not at the moment their
 * last sprite is returned.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.Game.Tests;

public sealed class SpriteFactoryTests : IDisposable
{
    readonly ContentStage content = new();
    readonly List<(uint Order, SpriteRes Sprite)> loaded = [];

    public SpriteFactoryTests()
    {
        foreach (var atlas in new[] { "tex_item", "tex_emoji" })
        {
            var path = $"ui/texture/{atlas}";
            var sprite = SpriteFormat.Write(path, default, default, default);
            content.Install(
                $"{path}.bndl",
                (atlas, "texture", content.Texture()),
                ("coin@2", "sprite", sprite),
                ("coin@3", "sprite", sprite),
                ("@odd", "sprite", sprite));
        }
    }

    static UITextureResFactory Factory => UITextureResFactory.Instance;

    GameStage Stage => content.Stage;

    public void Dispose() => content.Dispose();

    void Order(string name, uint number) => Factory.OrderSpriteRes(name, number, (order, sprite) => loaded.Add((order, sprite)));

    [Fact]
    public void Sprites_are_requested_by_atlas_and_unversioned_name()
    {
        // Orders 3, 4, 5 and 7 get no callback: they name a version, a nested path, no atlas and
        // an unknown sprite.
        Order("tex_item/@odd", 1);
        Order("tex_item/coin", 2);
        Order("tex_item/coin@2", 3);
        Order("tex_item/more/coin", 4);
        Order("coin", 5);
        Stage.Step();
        Order("tex_item/coin", 6);
        Order("tex_item/sword", 7);
        var results = loaded.Select(result => $"{result.Order} {result.Sprite.Value!.Name}");
        // The name "coin" resolves to coin@2 rather than coin@3, and the two waiting orders are
        // not served in the order of their requests.
        Assert.Equal(["2 coin@2", "1 @odd", "6 coin@2"], results);
        // Three sprites were delivered from the atlas, two of them the same coin, which gives 3
        // and 2. The atlas itself holds a single reference to its bundle.
        Assert.Equal((3u, 2u), (Factory.GetTexRes("tex_item")!.RefCount, loaded[0].Sprite.RefCount));
        Assert.Equal(1, TextureLab.Instance.GetResLoader("ui/texture/tex_item.bndl")!.RefCount);
    }

    [Fact]
    public void Scene_change_keeps_an_atlas_that_is_still_loading()
    {
        Order("tex_item/coin", 1);
        Factory.ClearWhenSwitchingScene(force: true);
        Stage.Step();
        Assert.Single(loaded);
    }

    [Fact]
    public void Atlas_unused_for_ten_seconds_is_unloaded_on_scene_change()
    {
        Order("tex_item/coin", 1);
        Order("tex_emoji/coin", 2);
        Stage.Step();
        Stage.Step(20);
        // The sprites are in use, so the atlas stays although 20 seconds have passed and the
        // clearing is forced.
        Factory.ClearWhenSwitchingScene(force: true);
        // A double release must not keep the atlas loaded forever.
        foreach (var (_, sprite) in loaded.Concat(loaded)) Factory.RecycleRes(sprite);
        // Idle time counts from the release: 9 seconds are too few, and 2 more make 11, which
        // exceeds ten.
        Stage.Step(9);
        Factory.ClearWhenSwitchingScene(force: false);
        Assert.NotNull(Factory.GetTexRes("tex_item"));
        Stage.Step(2);
        Factory.ClearWhenSwitchingScene(force: false);
        Assert.Null(Factory.GetTexRes("tex_item"));
        // The emoji atlas was released at the same time but is kept.
        Assert.NotNull(Factory.GetTexRes("tex_emoji"));

        // Clearing unused resources must leave the atlas in a state from which it can be loaded
        // again.
        LoadController.Instance.ClearUnuseRes();
        Order("tex_item/coin", 3);
        Stage.Step();
        Assert.Equal(3u, loaded[^1].Order);
        Assert.Empty(Stage.Errors);
    }
}
