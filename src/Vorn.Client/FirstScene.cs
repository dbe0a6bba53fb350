using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.Client;

/// <summary>The start-up scene: the main camera and the component that starts the game.</summary>
static class FirstScene
{
    public static void Build()
    {
        GameAssets.AddTo(App.Current.Bundles.Types);
        // Without this, building the JSON readers took the main thread about 0.4 s of a warm start.
        App.Current.Bundles.Types.WarmUpRecords();
        var world = App.Current.World;
        var camera = world.Create("Main Camera").Add<Camera>();
        camera.Object.Tag = Camera.MainTag;
        camera.Layers = ~(Layers.UI | Layers.Map);
        camera.Background = Color.Black;
        camera.Object.Add<BloomEffect>();
        world.Create("MainEnter").Add<MainEnter>();
    }
}
