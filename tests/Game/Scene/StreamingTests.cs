using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Scene;
using static Vorn.Game.Tests.SceneStage;

namespace Vorn.Game.Tests;

public sealed class StreamingTests : IDisposable
{
    readonly SceneStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(21, SceneObjLv.Middle, SceneNodeState.InsideNearbyView)] // its edge is exactly at the near radius
    [InlineData(22, SceneObjLv.Middle, SceneNodeState.InsideDistantView)]
    [InlineData(42, SceneObjLv.Low, SceneNodeState.OutSideView)]
    [InlineData(42, SceneObjLv.High, SceneNodeState.InsideNearbyView)] // follows its node
    [InlineData(60, SceneObjLv.Always, SceneNodeState.OutSideView)]
    [InlineData(900, SceneObjLv.Always, SceneNodeState.InsideNearbyView)] // in the root
    public void View_depends_on_distance_and_importance(float x, SceneObjLv importance, SceneNodeState expected)
    {
        var actual = SceneNodeState.OutSideView;
        ViewTree.Create(Tree(Object("pine", x, importance)), (_, view) => actual = view)!.Check(new Vector3(0, 0, 10));
        Assert.Equal(expected, actual);
    }

    [Fact]
    public void Tree_is_checked_again_after_seven_tenths_of_the_near_radius()
    {
        var player = stage.Enter(Object("pine", 5), Object("rock", 45));
        WalkTo(player, 13.9f);
        Assert.Equal(["pine"], stage.Shown);
        WalkTo(player, 14);
        Assert.Equal(["pine", "rock"], stage.Shown);
    }

    [Fact]
    public void Walk_shows_everything_short_of_the_fogs_end_and_stops_allocating()
    {
        var objects = Enumerable.Range(0, 90).Select(static i => Object($"{(i % 3 == 0 ? "rock" : "pine")} {i}", (i * 4) - 178))
            .ToArray();
        var player = stage.Enter(objects);
        var route = Enumerable.Range(0, 1400).Select(static step => Math.Abs((step % 700) - 350) - 175f).ToArray();
        foreach (var x in route)
        {
            WalkTo(player, x, frames: 1);
            var unfogged = objects.Where(obj => Math.Abs(obj.boundCenter.X - x) - 1 <= stage.Globals.GetFloat("_FogEnd"));
            Assert.Empty(unfogged.Select(static obj => obj.ojInSceneName).Except(stage.Shown));
        }
        Assert.Equal(26, stage.Globals.GetFloat("_FogEnd"), 0.01f);
        Assert.InRange(stage.Scene.RootTransform.Children.Count, 20, 35);

        var before = GC.GetAllocatedBytesForCurrentThread();
        foreach (var x in route)
        {
            player.Pos = player.Pos with { X = x };
            stage.Scene.Update();
            stage.Cameras.Upate();
            stage.Cameras.LateUpate();
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Pool_prefers_an_objects_own_instance_then_the_oldest_of_its_template()
    {
        OCNodeObj[] pines = [Object("pine 0", 5), Object("pine 1", 150), Object("pine 2", 160), Object("pine 3", 170)];
        pines[3].childLightmapIndexArray = [7];
        pines[3].childLightMapOffsetArray = [Vector4.One];
        stage.Enter(pines);
        var (older, newer) = (stage.Scene.CreateSceneGO(pines[1]), stage.Scene.CreateSceneGO(pines[2]));
        stage.Scene.RecycleSceneGO(older);
        stage.Scene.RecycleSceneGO(newer);

        Assert.Same(newer, stage.Scene.CreateSceneGO(pines[2]));
        stage.Scene.RecycleSceneGO(newer);
        Assert.Same(older, stage.Scene.CreateSceneGO(pines[3]));
        Assert.Equal((7, pines[3].boundCenter), (Renderer("pine 3").LightmapIndex, Renderer("pine 3").Transform.Position));
    }

    [Fact]
    public void Instance_recycled_while_loading_arrives_hidden()
    {
        var player = stage.Enter(Object("pine", 5), Object("rock", 100));
        player.Pos = player.Pos with { X = 100 };
        stage.Scene.Update();
        player.Pos = player.Pos with { X = 0 };
        stage.Scene.Update();
        stage.Step(20);

        Assert.Equal(new Vector3(1100, 1000, 1010), Renderer("rock").Transform.Position);
    }

    [Fact]
    public void Near_object_gets_its_high_texture_and_keeps_it()
    {
        var player = stage.Enter(Object("pine", 35));
        Assert.Equal("bark@low", Renderer("pine").SharedMaterial!.MainTexture!.Name);
        foreach (var x in (float[])[20, 0])
        {
            WalkTo(player, x);
            Assert.Equal("bark", Renderer("pine").SharedMaterial!.MainTexture!.Name);
        }
    }

    [Fact]
    public void Scene_effect_runs_once_while_in_view()
    {
        stage.Content.InstallEffect("fx_mist");
        var mist = Object("fx_mist", 30);
        mist.objType = ESceneObjType.Effect;
        var player = stage.Enter(Object("pine", 5), mist);
        foreach (var (x, running) in ((float, int)[])[(0, 1), (20, 1), (-50, 0), (0, 1)])
        {
            WalkTo(player, x);
            var effects = stage.Game.App.World.Find(EffectManager.EFFECT_ROOT_NAME)!.GetAll<Renderer>();
            Assert.Equal(running, effects.Count(static renderer => renderer.Enabled));
        }
    }

    [Fact]
    public void Login_scene_is_shown_once_around_its_showcase()
    {
        OCTreeManager.Instance.IsLoginStage = true;
        var player = stage.Enter(Object("pine", 5), Object("prefab_xj", 100), Object("rock", 120));
        WalkTo(player, -20);

        Assert.Equal(["prefab_xj", "rock"], stage.Shown);
    }

    [Theory]
    [InlineData(4, 5, 7, 35)]
    [InlineData(4, 5, 9, 0)]
    [InlineData(4, -5, 3, 30)]
    [InlineData(0, 5, 3, 0)]
    public void Looping_object_wraps_around_its_column(int totalCount, float speed, int seconds, float expected)
    {
        var loop = stage.Game.App.World.Create("foam").Add<LoopSceneGo>();
        loop.totalCount = totalCount;
        loop.height = 10;
        loop.speed = speed;
        loop.Transform.Position = new Vector3(0, 100, 0);
        stage.Game.Step(0.25, frames: seconds * 4);

        Assert.InRange(loop.Transform.Position.Y - 100, expected - 4, expected + 4);
    }

    MeshRenderer Renderer(string name) => stage.Scene.RootTransform.Find(name)!.Object.Get<MeshRenderer>()!;

    void WalkTo(Actor player, float x, int frames = 20)
    {
        player.Pos = player.Pos with { X = x };
        stage.Step(frames);
    }
}
