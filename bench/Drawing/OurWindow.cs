using System.Diagnostics;
using System.Numerics;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Engine.Platform.Gl;

namespace Vorn.Bench;

sealed class OurWindow : IDrawing
{
    readonly App app;
    readonly GlDevice device;
    readonly Painting painting;

    public OurWindow()
    {
        var home = Path.Combine(AppContext.BaseDirectory, "home");
        var setup = Desktop.Open(new DesktopOptions("Vorn", home) { Size = (800, 480) });
        device = (GlDevice)setup.Graphics;
        app = new App(setup);
        painting = app.World.Create("quads").Add<Painting>();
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

    /// <summary>Draw calls that a frame makes more when the texture changes that many times between the quads.</summary>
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
    /// Bytes that a frame without any change leaves to the garbage collector. Parts of one don't count: the run time itself
    /// allocates something now and then.
    /// </summary>
    public long MeasureGarbage(int frames)
    {
        ShowWorld();
        painting.Paint = static painter => painter.Draw(default(Quad), null, null);
        for (var i = 0; i < 100; i++) app.Step();
        var before = GC.GetTotalAllocatedBytes(precise: true);
        for (var i = 0; i < frames; i++) app.Step();
        return (GC.GetTotalAllocatedBytes(precise: true) - before) / frames;
    }

    public void Dispose() => app.Dispose();

    FrameTimes Draw(Action<IPainter> paint)
    {
        painting.Paint = paint;
        var start = Stopwatch.GetTimestamp();
        app.Step();
        return new FrameTimes(painting.Milliseconds, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
    }

    /// <summary>A hundred lit triangles under a camera.</summary>
    void ShowWorld()
    {
        app.World.Create("camera").Add<Camera>();
        app.World.Create("light").Add<DirectionalLight>();
        var mesh = new Mesh { Vertices = [Vector3.Zero, Vector3.UnitY, Vector3.UnitX], Submeshes = { new[] { 0, 1, 2 } } };
        mesh.RecalculateNormals();
        var material = new Material(app.Renderer.Shaders.Find(ShaderLibrary.Diffuse)!);
        for (var i = 0; i < 100; i++)
        {
            var shown = app.World.Create("triangle").Add<MeshRenderer>();
            (shown.Mesh, shown.SharedMaterial) = (mesh, material);
            shown.Transform.Position = new Vector3(i % 10, i / 10, 20);
        }
    }

    /// <summary>Draws over the whole picture in the second pass of the immediate GUI.</summary>
    sealed class Painting : Component
    {
        bool second;

        public Action<IPainter>? Paint { get; set; }

        public double Milliseconds { get; private set; }

        protected internal override void OnGui()
        {
            second = !second;
            if (second || Paint == null) return;
            var start = Stopwatch.GetTimestamp();
            Paint(App.Renderer.Overlay);
            App.Renderer.FinishOverlay();
            Milliseconds = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }
}
