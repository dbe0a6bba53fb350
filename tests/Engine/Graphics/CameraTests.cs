/*
 * Checks a camera's coordinate conversions, the order in which cameras render, rendering on
 * demand, image passes and the pool of temporary render textures. The tests set up cameras in the
 * fixture's world, draw a frame and read the recorded draws or the pixels. Effect is the component
 * that observes a camera: it writes its calls into a list that several effects can share, so the
 * list shows their common order. Pooled textures are rented and returned explicitly and age as the
 * stage steps through frames.
 */
using System.Numerics;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class CameraTests : IDisposable
{
    readonly RenderStage fixture = new();

    public void Dispose() => fixture.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Points_convert_between_world_and_screen_space(bool orthographic)
    {
        var camera = fixture.Camera;
        camera.Orthographic = orthographic;
        // At the tested distance of 10, a field of view of 90 degrees sees 10 * tan(45°) = 10
        // units up and down, the same as HalfHeight. Both projections can therefore share the
        // expected values below.
        camera.FieldOfView = 90;
        camera.HalfHeight = 10;
        camera.Near = -5;
        camera.Transform.Position = new Vector3(0, 10, 0);
        camera.Transform.Euler = new Vector3(90, 0, 0);

        // Looking straight down, world z points up on screen. The viewport is half as wide as it is high.
        VectorAssert.Near(new Vector3(0.5f, 0.5f, 10), camera.WorldToViewport(Vector3.Zero));
        VectorAssert.Near(new Vector3(0.5f, 1, 10), camera.WorldToViewport(new Vector3(0, 0, 10)));
        // The view is 10 units high to each side and so 5 wide, which puts x = 5 on the right
        // edge, at pixel 100. The middle of the height is pixel 100 of 200.
        VectorAssert.Near(new Vector3(100, 100, 10), camera.WorldToScreen(new Vector3(5, 0, 0)));
        VectorAssert.Near(new Vector3(5, 0, 0), camera.ScreenToWorld(new Vector3(100, 100, 10)));
        // The point is 2 units above a camera that looks down, so its depth is negative: depth is
        // the signed distance along the view direction.
        Assert.Equal(-2, camera.WorldToViewport(new Vector3(0, 12, 0)).Z, 3);

        // On the 100 by 200 screen this covers x from 50 to 100 and y from 100 to 150. A point
        // straight ahead must therefore land at (75, 125).
        camera.Viewport = new Rect(0.5f, 0.5f, 0.5f, 0.25f);
        camera.Transform.Euler = new Vector3(20, 130, 5);
        var point = camera.Transform.Position + (camera.Transform.Forward * 7) + new Vector3(0.3f, 0.2f, 0.1f);
        VectorAssert.Near(point, camera.ScreenToWorld(camera.WorldToScreen(point)));
        VectorAssert.Near(point, camera.ViewportToWorld(camera.WorldToViewport(point)));
        VectorAssert.Near(
            new Vector3(75, 125, 7), camera.WorldToScreen(camera.Transform.Position + (camera.Transform.Forward * 7)));
    }

    [Fact]
    public void Cameras_render_their_layers_in_depth_order()
    {
        var target = new RenderTexture(10, 10);
        Camera Add(string name, float depth, Layers layers)
        {
            var camera = fixture.World.Create(name).Add<Camera>();
            camera.Depth = depth;
            camera.Layers = layers;
            return camera;
        }

        // Cameras are created out of depth order, so only sorting by Depth can give the expected
        // sequence. The fixture's camera has to fall between -10 and 10.
        Add("last", 10, Layers.UI);
        Add("first", -10, Layers.Map | Layers.UI).Target = target;
        Add("off", 0, Layers.All).Enabled = false;
        fixture.Camera.Layers = Layers.Default;
        fixture.Add("world", 5);
        fixture.Add("map", 5).Object.Layer = Layers.Map;
        fixture.Add("icon", 5).Object.Layer = Layers.UI;
        Assert.Equal(
            ["first map", "first icon", "camera world", "last icon"],
            fixture.Draw().Select(draw => $"{draw.Camera!.Object.Name} {draw.MainTexture!.Name}"));
        Assert.Equal([target, target], fixture.Draw().Select(draw => draw.Target).Take(2));

        // A camera whose target is destroyed stops drawing; its map and icon don't end up on the
        // screen instead.
        target.Destroy();
        Assert.Equal("world icon", fixture.DrawOrder());
    }

    [Fact]
    public void Camera_renders_on_demand_with_settings_copied_from_another()
    {
        fixture.Add("world", 5);
        fixture.Camera.Background = new Color(0, 1, 0);
        fixture.Camera.Transform.Position = new Vector3(0, 0, 1);
        fixture.Camera.Tag = Camera.MainTag;
        var capture = fixture.World.Create("capture").Add<Camera>();
        // Disabled, the camera takes no part in normal frames, so the mesh is drawn once below.
        // Render works all the same and leaves it disabled.
        capture.Enabled = false;
        capture.CopySettings(fixture.Pipeline.MainCamera!);
        capture.Target = fixture.Pipeline.Rent(10, 10, 24);
        Assert.Equal("world", fixture.DrawOrder());

        capture.Render();
        Assert.False(capture.Enabled);
        VectorAssert.Near(new Vector3(0, 0, 1), capture.Transform.Position);
        // The rectangle reaches past the 10 by 10 target and is cut to the 5 columns that exist
        // from x = 5. The first pixel is the copied green background.
        var read = fixture.Pipeline.ReadPixels(capture.Target, new Rect(5, 5, 100, 2));
        Assert.Equal((5, 2), (read.Width, read.Height));
        Assert.Equal([0, 255, 0, 255], read.Pixels[..4]);
    }

    sealed class Effect : Component
    {
        public List<string> Calls = [];
        public bool Fails;

        protected internal override void OnBeforeRender()
        {
            Calls.Add("before");
            // Stores how many calls were noted so far. Image passes add to the list without
            // updating this value, so a final 2 shows that the second effect's notification set it
            // last.
            App.RenderPipeline.Globals.SetFloat("_Calls", Calls.Count);
            // Rendering its own camera from inside the notification must not notify again or add
            // draws; otherwise the list would hold more than one "before" for each enabled effect.
            Object.Get<Camera>()!.Render();
        }

        protected internal override void OnImagePass(RenderTexture source, RenderTexture destination)
        {
            Assert.NotSame(source, destination);
            // The number is the component's position on its object, which tells apart effects that
            // share a list. The note is made before the failure, so a failing pass is listed too.
            Calls.Add($"{Object.Components.ToList().IndexOf(this)} {source.Name} to {destination.Name}");
            if (Fails) throw new InvalidOperationException("no shader");
            App.RenderPipeline.Blit(source, destination, App.RenderPipeline.DefaultMaterial);
        }
    }

    [Fact]
    public void Camera_components_are_notified_before_rendering_and_chain_image_passes()
    {
        var notes = new List<string>();
        fixture.Add("world", 5);
        fixture.Camera.Object.Add(new Effect { Calls = notes, Fails = true });
        fixture.Camera.Object.Add(new Effect { Calls = notes, Enabled = false });
        fixture.Camera.Object.Add(new Effect { Calls = notes });
        var draws = fixture.Draw();
        // Effect 2 is disabled and gets neither call. Effect 1 writes to a temporary texture
        // because effect 3 follows; only the last pass writes to the screen.
        Assert.Equal(["before", "before", "1 pooled to pooled", "3 pooled to screen"], notes);
        Assert.Equal(2, fixture.Pipeline.Globals.GetFloat("_Calls"));
        Assert.Single(fixture.Stage.Lines, line => line.Text.Contains("no shader"));

        // The mesh, a plain copy replacing the failed pass, and the last pass.
        Assert.Equal([false, true, true], draws.Select(draw => draw.IsImagePass));
        Assert.Equal(["Diffuse", "Copy", "Interface"], draws.Select(draw => draw.Shader.Name));
        // Each pass reads what the one before wrote, and the copy keeps this chain whole when a
        // pass throws.
        Assert.Same(draws[0].Target, draws[1].MainTexture);
        Assert.Same(draws[1].Target, draws[2].MainTexture);
        Assert.Same(fixture.Pipeline.ScreenTarget, draws[2].Target);
    }

    [Fact]
    public void Image_pass_preserves_what_its_camera_did_not_clear()
    {
        // Without a colour clear, the picture already on the screen has to be copied into the
        // temporary target first, or the image pass would overwrite it with a frame that lacks it.
        fixture.Camera.Clear = CameraClear.DepthOnly;
        fixture.Camera.Object.Add(new Effect());
        var draws = fixture.Draw();
        Assert.Equal(["Copy", "Interface"], draws.Select(draw => draw.Shader.Name));
        Assert.Same(fixture.Pipeline.ScreenTarget, draws[0].MainTexture);
    }

    [Fact]
    public void Temporary_render_textures_are_reused_and_released_when_idle()
    {
        var renderer = fixture.Pipeline;
        var first = renderer.Rent(8, 8, 24);
        first.Wrap = TextureWrap.Repeat;
        renderer.Return(first);
        // Returning a texture twice must pool it once. Otherwise both rents with depth 24 below
        // would get the same texture and draw over each other.
        renderer.Return(first);
        // A texture is reused only for a matching request; this one leaves out the depth of 24.
        Assert.NotSame(first, renderer.Rent(8, 8));
        Assert.Same(first, renderer.Rent(8, 8, 24));
        // The wrap mode set by the previous user is reset on reuse.
        Assert.Equal(TextureWrap.Clamp, first.Wrap);
        Assert.NotSame(first, renderer.Rent(8, 8, 24));

        renderer.Return(first);
        // An idle texture survives 50 frames and is destroyed by the 100th, so the limit lies
        // between the two.
        fixture.Stage.Step(frames: 50);
        Assert.True(first.Exists());
        fixture.Stage.Step(frames: 50);
        Assert.False(first.Exists());
    }
}
