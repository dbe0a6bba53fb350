using System.Numerics;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class CameraTests : IDisposable
{
    readonly Studio studio = new();

    public void Dispose() => studio.Dispose();

    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-2f, $"expected {expected}, got {actual}");

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Points_lead_from_the_world_to_the_screen_and_back(bool orthographic)
    {
        var camera = studio.Camera;
        (camera.Orthographic, camera.FieldOfView, camera.HalfHeight, camera.Near) = (orthographic, 90, 10, -5);
        camera.Transform.Position = new Vector3(0, 10, 0);
        camera.Transform.Euler = new Vector3(90, 0, 0);

        // Looking straight down, the world's z points up on the screen. The picture is half as wide as high.
        Near(new Vector3(0.5f, 0.5f, 10), camera.ToViewport(Vector3.Zero));
        Near(new Vector3(0.5f, 1, 10), camera.ToViewport(new Vector3(0, 0, 10)));
        Near(new Vector3(100, 100, 10), camera.ToScreen(new Vector3(5, 0, 0)));
        Near(new Vector3(5, 0, 0), camera.FromScreen(new Vector3(100, 100, 10)));
        Assert.Equal(-2, camera.ToViewport(new Vector3(0, 12, 0)).Z, 3);

        camera.Viewport = new Rect(0.5f, 0.5f, 0.5f, 0.25f);
        camera.Transform.Euler = new Vector3(20, 130, 5);
        var point = camera.Transform.Position + (camera.Transform.Forward * 7) + new Vector3(0.3f, 0.2f, 0.1f);
        Near(point, camera.FromScreen(camera.ToScreen(point)));
        Near(point, camera.FromViewport(camera.ToViewport(point)));
        Near(new Vector3(75, 125, 7), camera.ToScreen(camera.Transform.Position + (camera.Transform.Forward * 7)));
    }

    [Fact]
    public void Cameras_draw_by_depth_what_lies_on_their_layers()
    {
        var target = new RenderTexture(10, 10);
        Camera Add(string name, float depth, Layers layers)
        {
            var camera = studio.World.Create(name).Add<Camera>();
            (camera.Depth, camera.Layers) = (depth, layers);
            return camera;
        }

        Add("last", 10, Layers.UI);
        Add("first", -10, Layers.Map | Layers.UI).Target = target;
        Add("off", 0, Layers.All).Enabled = false;
        studio.Camera.Layers = Layers.Default;
        studio.Add("world", 5);
        studio.Add("map", 5).Object.Layer = Layers.Map;
        studio.Add("icon", 5).Object.Layer = Layers.UI;
        Assert.Equal(
            ["first map", "first icon", "camera world", "last icon"],
            studio.Draw().Select(draw => $"{draw.Camera!.Object.Name} {draw.MainTexture!.Name}"));
        Assert.Equal([target, target], studio.Draw().Select(draw => draw.Target).Take(2));

        target.Destroy();
        Assert.Equal("world icon", studio.Order());
    }

    [Fact]
    public void A_camera_draws_on_demand_with_the_settings_of_another()
    {
        studio.Add("world", 5);
        studio.Camera.Background = new Color(0, 1, 0);
        studio.Camera.Transform.Position = new Vector3(0, 0, 1);
        studio.Camera.Tag = Camera.MainTag;
        var capture = studio.World.Create("capture").Add<Camera>();
        capture.Enabled = false;
        capture.CopySettings(studio.Renderer.MainCamera!);
        capture.Target = studio.Renderer.Borrow(10, 10, 24);
        Assert.Equal("world", studio.Order());

        capture.Render();
        Assert.False(capture.Enabled);
        Near(new Vector3(0, 0, 1), capture.Transform.Position);
        var read = studio.Renderer.Read(capture.Target, new Rect(5, 5, 100, 2));
        Assert.Equal((5, 2), (read.Width, read.Height));
        Assert.Equal([0, 255, 0, 255], read.Pixels[..4]);
    }

    sealed class Effect : Component
    {
        public List<string> Notes = [];
        public bool Fails;

        protected internal override void OnBeforeRender()
        {
            Notes.Add("before");
            App.Renderer.Globals.SetFloat("_Calls", Notes.Count);
            Object.Get<Camera>()!.Render();
        }

        protected internal override void OnImagePass(RenderTexture source, RenderTexture destination)
        {
            Assert.NotSame(source, destination);
            Notes.Add($"{Object.Components.ToList().IndexOf(this)} {source.Name} to {destination.Name}");
            if (Fails) throw new InvalidOperationException("no shader");
            App.Renderer.Filter(source, destination, App.Renderer.DefaultMaterial);
        }
    }

    [Fact]
    public void Components_beside_a_camera_are_told_before_it_draws_and_pass_its_picture_on()
    {
        var notes = new List<string>();
        studio.Add("world", 5);
        studio.Camera.Object.Add(new Effect { Notes = notes, Fails = true });
        studio.Camera.Object.Add(new Effect { Notes = notes, Enabled = false });
        studio.Camera.Object.Add(new Effect { Notes = notes });
        var draws = studio.Draw();
        Assert.Equal(["before", "before", "1 borrowed to borrowed", "3 borrowed to picture"], notes);
        Assert.Equal(2, studio.Renderer.Globals.GetFloat("_Calls"));
        Assert.Single(studio.Stage.Lines, line => line.Text.Contains("no shader"));

        // The mesh, the plain copy in place of the failed pass, and the last pass.
        Assert.Equal([false, true, true], draws.Select(draw => draw.IsImagePass));
        Assert.Equal(["Diffuse", "Copy", "Interface"], draws.Select(draw => draw.Shader.Name));
        Assert.Same(draws[0].Target, draws[1].MainTexture);
        Assert.Same(draws[1].Target, draws[2].MainTexture);
        Assert.Same(studio.Renderer.Picture, draws[2].Target);
    }

    [Fact]
    public void An_image_pass_keeps_what_its_camera_did_not_clear()
    {
        studio.Camera.Clear = CameraClear.DepthOnly;
        studio.Camera.Object.Add(new Effect());
        var draws = studio.Draw();
        Assert.Equal(["Copy", "Interface"], draws.Select(draw => draw.Shader.Name));
        Assert.Same(studio.Renderer.Picture, draws[0].MainTexture);
    }

    [Fact]
    public void Borrowed_pictures_are_used_again_and_given_up_after_a_while()
    {
        var renderer = studio.Renderer;
        var first = renderer.Borrow(8, 8, 24);
        first.Wrap = TextureWrap.Repeat;
        renderer.Return(first);
        renderer.Return(first);
        Assert.NotSame(first, renderer.Borrow(8, 8));
        Assert.Same(first, renderer.Borrow(8, 8, 24));
        Assert.Equal(TextureWrap.Clamp, first.Wrap);
        Assert.NotSame(first, renderer.Borrow(8, 8, 24));

        renderer.Return(first);
        studio.Stage.Step(frames: 50);
        Assert.True(first.Exists());
        studio.Stage.Step(frames: 50);
        Assert.False(first.Exists());
    }
}
