/*
 * Checks which target each draw of a frame goes to and when FXAA runs as a draw of its own. A test
 * sets the anti-aliasing mode on the recording device, builds a small scene and calls the
 * fixture's Draw, which renders and returns the recorded draws. Describe turns each draw into a
 * short text, so an expected string shows both the order of the draws and their targets. xUnit
 * makes a new instance for each case, so changes to the device or camera don't carry over.
 */
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class AntiAliasingTests : IDisposable
{
    readonly RenderStage fixture = new();

    public void Dispose() => fixture.Dispose();

    [Theory]
    [InlineData(AntiAliasing.Fxaa, "world", 200, "temporary, Fxaa to output")]
    [InlineData(AntiAliasing.Msaa, "world", 200, "multisampled")]
    [InlineData(AntiAliasing.Fxaa, "preview", 200, "multisampled")]
    [InlineData(AntiAliasing.Fxaa, "world", 100, "output")]
    [InlineData(AntiAliasing.Msaa, "preview", 100, "output")]
    [InlineData(AntiAliasing.Msaa, "map", 500, "output")]
    [InlineData(AntiAliasing.Fxaa, "overlay", 500, "output")]
    public void Method_depends_on_device_camera_and_detail(AntiAliasing device, string kind, int detail, string expected)
    {
        ((RecordingDevice)fixture.Pipeline.Device).AntiAliasing = device;
        // With 100 as the maximum, world and preview both draw straight to the output; with 200
        // they get an anti-aliased target.
        fixture.Pipeline.MaximumDetail = detail;
        var camera = fixture.Camera;
        if (kind is "preview" or "map") camera.Target = new RenderTexture(32, 32);
        camera.Orthographic = kind == "map";
        // An overlay keeps the colours already on the output, and the expected result is a direct
        // draw there even at a detail of 500.
        camera.Clear = kind == "overlay" ? CameraClear.DepthOnly : CameraClear.Color;
        fixture.Add("mesh", 5);
        Assert.Equal(expected, string.Join(", ", fixture.Draw().Select(Describe)));
    }

    sealed class Glow : Component, IFxaaPass
    {
        public bool NeedsFxaa { get; set; }

        protected internal override void OnImagePass(RenderTexture source, RenderTexture destination) =>
            App.RenderPipeline.Copy(source, destination);
    }

    [Theory]
    [InlineData(AntiAliasing.Fxaa, "", true)]
    [InlineData(AntiAliasing.Msaa, "", false)]
    [InlineData(AntiAliasing.Fxaa, "canvas", false)]
    [InlineData(AntiAliasing.Fxaa, "second pass", false)]
    public void Only_image_pass_applies_FXAA_itself(AntiAliasing device, string other, bool expected)
    {
        ((RecordingDevice)fixture.Pipeline.Device).AntiAliasing = device;
        fixture.Add("mesh", 5);
        if (other == "canvas") fixture.World.Create("canvas").Add<Canvas>().Camera = fixture.Camera;
        // The extra pass goes on before the one that is checked, so the checked pass is still the
        // last of the chain and is nevertheless not asked to apply FXAA.
        if (other == "second pass") fixture.Camera.Object.Add<Glow>();
        var glow = fixture.Camera.Object.Add<Glow>();
        var shaders = fixture.Draw().Select(static draw => draw.Shader.Name).ToArray();
        Assert.Equal(expected, glow.NeedsFxaa);
        // The separate FXAA draw must appear exactly when the device wants FXAA and the pass was
        // not told to do it. Under MSAA both sides are false.
        Assert.Equal(device == AntiAliasing.Fxaa && !expected, shaders.Contains(ShaderLibrary.Fxaa));
    }

    [Fact]
    public void Canvases_of_the_world_camera_are_drawn_after_FXAA()
    {
        ((RecordingDevice)fixture.Pipeline.Device).AntiAliasing = AntiAliasing.Fxaa;
        fixture.Add("mesh", 5);
        var canvas = fixture.World.Create("canvas").Add<Canvas>();
        canvas.Camera = fixture.Camera;
        fixture.World.Create("image", canvas.Transform).Add<Image>();
        // The image is drawn after the FXAA pass and directly to the output, so the filter doesn't
        // touch the canvas.
        Assert.Equal(["temporary", "Fxaa to output", "output"], fixture.Draw().Select(Describe));
    }

    string Describe(RecordedDraw draw)
    {
        // The camera's own target counts as output, which is why a preview drawn into its texture
        // at detail 100 also reads "output". This test comes first, so sample counts matter only
        // for other targets.
        var isOutput = draw.Target == (fixture.Camera.Target ?? fixture.Pipeline.ScreenTarget);
        var target = isOutput ? "output" : draw.Target.Samples > 1 ? "multisampled" : "temporary";
        return draw.IsImagePass ? $"{draw.Shader.Name} to {target}" : target;
    }
}
