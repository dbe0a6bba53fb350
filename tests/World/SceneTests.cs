/*
 * Checks what a loaded scene brings along: lightmaps, materials, the camera's framing, hidden
 * fight effects and the window through which a player behind a house is seen. The tests join a
 * client, move it by map change or by relocating its character on the server, let the stage run
 * for a second, and then read the render pipeline and the managers.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>The packed scenes, loaded by the real game.</summary>
public sealed class SceneTests
{
    [Theory]
    [InlineData(Valley)]
    [InlineData(Cave)]
    public void Scene_comes_with_its_lightmaps_materials_and_follow_camera(int map)
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        if (map != LevelManager.Instance.CurrentDupID) client.ChangeMap(map);
        // The cave's story holds the camera, so the framing below can be measured only once it is
        // skipped.
        if (map == Cave) client.SkipStory();
        stage.Wait(1);

        var lightmaps = client.App.RenderPipeline.Lightmaps;
        var renderers = SceneResManager.Instance.RootTransform.Object.GetAll<MeshRenderer>();
        // Without this, a scene with no lightmapped renderer would pass, since the check below
        // skips negative indices.
        Assert.Contains(renderers, static renderer => renderer.LightmapIndex >= 0);
        Assert.All(renderers, renderer =>
        {
            Assert.True(renderer.Mesh.Exists() && renderer.SharedMaterial.Exists(), renderer.Object.Name);
            if (renderer.LightmapIndex >= 0) Assert.NotNull(lightmaps[renderer.LightmapIndex].Color);
        });
        var feet = CamManager.Instance.MainCam!.WorldToViewport(ActorManager.Instance.Player!.Pos);
        Assert.Equal(0.5f, feet.X, 0.01f);
        Assert.InRange(feet.Y, 0.35f, 0.5f);
        Assert.Empty(client.Errors);
    }

    [Fact]
    public void Effects_for_fights_are_loaded_with_each_map_but_not_shown()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        AssertPreloaded();
        client.ChangeMap(Cave);
        AssertPreloaded();

        void AssertPreloaded()
        {
            stage.Wait(1);
            var effects = client.App.World.Find(EffectManager.EFFECT_ROOT_NAME)!.Transform.Children;
            var rows = FxTable.GetPreloadFxEcontList()!.Where(static row => row.preloadType == 1);
            Assert.NotEmpty(rows);
            Assert.All(rows, row =>
            {
                // Single fails for a missing effect and also for one loaded twice, which matters
                // in the second call, after the map change.
                var effect = Assert.Single(
                    effects, effect => effect.Object.Name.EndsWith($"_{row.preloadName}", StringComparison.Ordinal));
                // Inactive objects are searched too, so a renderer counts as hidden only if it is
                // itself disabled.
                var renderers = effect.Object.GetAll<Renderer>(includeInactive: true);
                Assert.NotEmpty(renderers);
                Assert.DoesNotContain(renderers, static renderer => renderer.Enabled);
            });
        }
    }

    [Fact]
    public void Only_a_player_behind_a_house_is_seen_through_a_window_in_it()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        // The calls run from left to right and move the player each time. Only the middle place,
        // at z 14.3, opens a window, of radius 1.3.
        Assert.Equal((0, 1.3f, 0), (WindowRadiusAt(3, 17), WindowRadiusAt(-2, 14.3f), WindowRadiusAt(-2, 8)));

        float WindowRadiusAt(float x, float z)
        {
            stage.Character("Mira").Relocate(new Vector3(x, 0, z));
            stage.Wait(1);
            return client.App.RenderPipeline.Globals.GetFloat("_WindowRadius");
        }
    }
}
