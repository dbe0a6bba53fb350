using System.Diagnostics;
using System.Numerics;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Engine.Platform.Gl;

namespace Vorn.Bench;

sealed class VornWindow : IBenchWindow
{
    readonly App app;
    readonly GlDevice device;
    readonly OverlayDrawer overlay;
    VornCrowd? crowd;

    public VornWindow()
    {
        var home = Path.Combine(AppContext.BaseDirectory, "home");
        var setup = Desktop.Open(new DesktopOptions("Vorn", home) { Size = (800, 480), FixedDelta = Crowd.FrameSeconds });
        device = (GlDevice)setup.Graphics;
        app = new App(setup);
        overlay = app.World.Create("quads").Add<OverlayDrawer>();
        app.Step();
    }

    public FrameTimes DrawQuads(int count) => Draw(painter =>
    {
        for (var i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 0.1f);
            var (right, up) = (new Vector3(cos, sin, 0) / 2, new Vector3(-sin, cos, 0) / 2);
            painter.Draw(new Quad(new Vector3(i % 700, i % 470, 0), right, up, new Rect(0, 0, 1, 1), Color32.White), null, null);
        }
    });

    public FrameTimes DrawFigures() => (crowd ??= app.World.Create("crowd").Add<VornCrowd>()).Draw();

    /// <summary>Returns the extra draw calls caused by the given number of texture changes in one frame.</summary>
    public int CountDrawCalls(int changes)
    {
        var textures = new[] { new Texture2D(1, 1), new Texture2D(1, 1) };
        int Count(int runs)
        {
            var before = device.DrawCalls;
            Draw(painter =>
            {
                for (var i = 0; i < runs * 10; i++) painter.Draw(default(Quad), null, textures[i / 10 % 2]);
            });
            return device.DrawCalls - before;
        }

        return Count(changes + 1) - Count(1);
    }

    /// <summary>
    /// Returns the bytes allocated per idle frame, rounded down because the runtime itself allocates occasionally.
    /// </summary>
    public long MeasureAllocation(int frames)
    {
        CreateScene();
        overlay.Paint = static painter => painter.Draw(default(Quad), null, null);
        for (var i = 0; i < 100; i++) app.Step();
        var before = GC.GetTotalAllocatedBytes(precise: true);
        for (var i = 0; i < frames; i++) app.Step();
        return (GC.GetTotalAllocatedBytes(precise: true) - before) / frames;
    }

    public void Dispose() => app.Dispose();

    FrameTimes Draw(Action<IPainter> paint)
    {
        overlay.Paint = paint;
        var start = Stopwatch.GetTimestamp();
        app.Step();
        return new FrameTimes(overlay.Milliseconds, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
    }

    /// <summary>Adds a camera, a light and a hundred triangles.</summary>
    void CreateScene()
    {
        app.World.Create("camera").Add<Camera>();
        app.World.Create("light").Add<DirectionalLight>();
        var mesh = new Mesh { Vertices = [Vector3.Zero, Vector3.UnitY, Vector3.UnitX], Submeshes = { new[] { 0, 1, 2 } } };
        mesh.RecalculateNormals();
        var material = new Material(app.RenderPipeline.Shaders.Find(ShaderLibrary.Diffuse)!);
        for (var i = 0; i < 100; i++)
        {
            var renderer = app.World.Create("triangle").Add<MeshRenderer>();
            renderer.Mesh = mesh;
            renderer.SharedMaterial = material;
            renderer.Transform.Position = new Vector3(i % 10, i / 10, 20);
        }
    }

    /// <summary>Draws a full-screen overlay in the immediate-mode GUI's second pass.</summary>
    sealed class OverlayDrawer : Component
    {
        bool isSecondPass;

        public Action<IPainter>? Paint { get; set; }

        public double Milliseconds { get; private set; }

        protected internal override void OnGui()
        {
            isSecondPass = !isSecondPass;
            if (isSecondPass || Paint == null) return;
            var start = Stopwatch.GetTimestamp();
            Paint(App.RenderPipeline.Overlay);
            App.RenderPipeline.FinishOverlay();
            Milliseconds = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }
}
