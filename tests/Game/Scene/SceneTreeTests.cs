using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Game.Tests;

public sealed class SceneTreeTests
{
    [Theory]
    [InlineData(-8, 7, -7, 8, 21)] // the first leaf
    [InlineData(7, -8, 8, -7, 84)] // the last leaf
    [InlineData(0, 7, 0, 7, 26)] // on the border between the root's children 0 and 1: a leaf of child 0
    [InlineData(3, 3, 5, 5, 2)] // across the centre of child 1
    [InlineData(-1, 1, 1, 2, 0)]
    [InlineData(20, 20, 21, 21, 0)]
    public void Object_goes_into_the_deepest_node_that_contains_it(float x, float z, float right, float top, int index)
    {
        var item = new OCNodeObj { boundMin = new Vector2(x, z), boundMax = new Vector2(right, top) };

        var node = Assert.Single(SceneTreeBuilder.Build([item], Vector2.Zero, 16), static node => node.inUse);

        Assert.Equal(index, node.indexInTree);
        Assert.Equal([item], node.ObjInNode);
    }

    [Fact]
    public void Placed_objects_are_saved_as_records()
    {
        using var stage = new GameStage();
        var world = stage.App.World;
        var rock = world.Create("rock (2)", world.Create("[Scene]").Transform);
        rock.Layer = Layers.Low;
        rock.Transform.Position = new Vector3(10, 1, 4);
        world.Create("moss", rock.Transform);
        world.Create("FX_mist", world.Create("[Effect]").Transform).Transform.Position = new Vector3(2, 0, 2);
        var manager = SceneNodeManager.instance;

        manager.MakeSceneTree(true);
        Assert.Equal(["保存场景信息失败，请重新加载场景信息!"], stage.Errors);
        var saved = manager.ocTree = new OCTree();
        manager.MakeSceneTree(true);

        Assert.Equal((new Vector2(5, 2), 10, 85), (saved.rootCenter, saved.rootSize, saved.nodeArray!.Length));
        var records = saved.nodeArray.SelectMany(static node => node.ObjInNode ?? []).OrderBy(static item => item.indexInTree);
        Assert.Equal(
            [("rock", ESceneObjType.StaticObj, 3), ("FX_mist", ESceneObjType.Effect, 4)],
            records.Select(static item => (item.prefabName, item.objType, item.importantLevel)));
        Assert.Contains(stage.Lines, static line => line.Text == "[验证] 场景树分级 -  深度:4  节点使用比例：2/64  节点使用率:0.03125");
    }

    [Fact]
    public void Skinned_renderer_takes_the_lightmap_of_the_plain_one()
    {
        using var stage = new GameStage();
        var gate = stage.App.World.Create("gate", stage.App.World.Create("[Scene]").Transform);
        var skinned = gate.Add<SkinnedMeshRenderer>();
        stage.App.World.Create("frame", gate.Transform).Add<MeshRenderer>().LightmapIndex = 2;

        SceneNodeManager.instance.MakeSceneTree(true);

        Assert.Equal(2, skinned.LightmapIndex);
    }
}
