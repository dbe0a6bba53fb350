using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.World.Tests;

/// <summary>The post effects and the real-time shadow, judged by the pixels that they produce in the valley.</summary>
[Collection(nameof(GameWindow))]
public sealed class ImageEffectTests
{
    [Fact]
    public void Effects_change_what_they_should_and_bloom_leaves_the_paper_alone()
    {
        using var display = new InputDriver();
        using var stage = new WorldStage();
        var client = stage.Join("Mira", platform: stage.Window(360, 640));
        var (cameras, player) = (CamManager.Instance, ActorManager.Instance.Player!);
        var camera = cameras.MainCam!;
        // Off the stepping stones, so that the robe's shadow falls on the bare paper of the path.
        player.Pos += new Vector3(-1, 0, -2);
        stage.Wait(0.3);
        // Rain and petals would fall across the samples.
        client.App.World.Find(EffectManager.EFFECT_ROOT_NAME)!.Active = false;
        var light = LightController.Instance.DirectLightDir;
        var paper = player.Pos - (light.Horizontal() / light.Y * 0.7f);

        var bloom = camera.Object.Get<BloomEffect>()!;
        Assert.True(bloom.Enabled);
        var bloomed = ColorAt(paper);
        bloom.Enabled = false;
        var plain = ColorAt(paper);
        Assert.InRange(Vector3.Distance(plain, bloomed), 0, 2);

        cameras.SetCameraGray(true);
        var grey = ColorAt(paper);
        Assert.True(grey.X - grey.Z < (plain.X - plain.Z) / 2, $"Plain {plain}, grey {grey}.");

        var frozen = client.App.RenderPipeline.ReadPixels(client.App.RenderPipeline.ScreenTarget);
        camera.Object.Get<GreyEffect>()!.Enabled = false;
        var fade = camera.Object.Add<ScreenFadeOut>();
        fade.SetTexture(frozen);
        fade.SetProcess(0);
        Assert.InRange(Vector3.Distance(grey, ColorAt(paper)), 0, 2);
        fade.SetProcess(1);
        Assert.InRange(Vector3.Distance(plain, ColorAt(paper)), 0, 2);

        cameras.CreateShadowCam();
        stage.Step();
        cameras.UpdateShadowCamPos();
        var shaded = ColorAt(paper);
        Assert.True(shaded.X < plain.X - 15, $"Plain {plain}, shaded {shaded}.");
        Assert.Equal(["RealtimeShadow Start"], client.Errors);

        // Renders a frame and returns its colour at a world point, from 0 to 255.
        Vector3 ColorAt(Vector3 point)
        {
            stage.Step();
            var (pipeline, pixel) = (client.App.RenderPipeline, camera.WorldToScreen(point));
            var bytes = pipeline.ReadPixels(pipeline.ScreenTarget, new Rect(pixel.X, pixel.Y, 1, 1)).Pixels;
            return new Vector3(bytes[0], bytes[1], bytes[2]);
        }
    }
}
