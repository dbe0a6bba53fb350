/*
 * Steps a joined client while a model preview is drawn, then checks the bytes of the preview
 * camera's texture. Show requests the actor and keeps one alpha per pixel, while Pixels reads all
 * four channels. The lighting check must come between the two Show calls, because it renders the
 * bare model again, and the grounded count is measured against the bare one.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.World.Tests;

/// <summary>Model previews, judged by the pixels of their texture.</summary>
[Collection(nameof(GameWindow))]
public sealed class PreviewImageTests
{
    [Fact]
    public void Preview_has_soft_edges_on_a_clear_background_its_own_light_and_a_ground_on_request()
    {
        using var display = new InputDriver();
        using var stage = new WorldStage();
        var app = stage.Join("Mira", platform: stage.Window(180, 320)).App;
        var (previews, pipeline) = (PreRenderModelManager.Instance, app.RenderPipeline);
        var slot = previews.GetUseableRenderer();
        var camera = app.World.Find($"PrerenderCamGO_{slot}")!.Get<Camera>()!;
        var elder = new PreviewModelInfo { entityID = 4, previewCamType = EPreviewCamType.Far, width = 96, height = 128 };

        var bare = Show(elder, frames: 20);
        Assert.Equal(0, bare[0]);
        Assert.InRange(bare.Count(static alpha => alpha == 255), 1000, 6000);
        Assert.InRange(bare.Count(static alpha => alpha is > 0 and < 255), 50, 1000);

        // No frame is stepped between the two renders, so only the changed global and the turned
        // light could alter a byte. Equal pixels show that the preview depends on neither.
        camera.Render();
        var lit = Pixels();
        pipeline.Globals.SetVector("_LightCorrection", new Vector4(-0.5f));
        pipeline.Light!.Transform.Euler = new Vector3(-80, 0, 0);
        camera.Render();
        Assert.Equal(lit, Pixels());

        var grounded = Show(elder with { needGround = true }, frames: 3);
        Assert.InRange(grounded.Count(static alpha => alpha > 0) - bare.Count(static alpha => alpha > 0), 200, 6000);

        // Returns the alpha channel.
        byte[] Show(PreviewModelInfo info, int frames)
        {
            for (var frame = 0; frame < frames; frame++)
            {
                previews.PrerenderActor(slot, info, out _, isUpdate: frame == 0);
                stage.Step();
            }
            // A pixel has four bytes with alpha at index 3, so 96 by 128 pixels give 49152 bytes
            // and 12288 alpha values.
            return [.. Pixels().Chunk(4).Select(static pixel => pixel[3])];
        }

        // From the device, because the pipeline's read-back is opaque.
        byte[] Pixels()
        {
            var pixels = new byte[elder.width * elder.height * 4];
            pipeline.Device.ReadPixels(camera.Target!, new PixelArea(0, 0, elder.width, elder.height), pixels);
            return pixels;
        }
    }
}
