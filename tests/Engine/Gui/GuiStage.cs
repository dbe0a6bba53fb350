using System.Numerics;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

/// <summary>A headless app with one component that draws what the test gives it, and a look at what came out.</summary>
sealed class GuiStage : IDisposable
{
    readonly RecordingDevice screen = new();
    readonly Stage stage;
    readonly Sketch sketch = new();

    public GuiStage()
    {
        stage = new Stage(change: setup => setup with { Graphics = screen });
        stage.World.Create("sketch").Add(sketch);
        stage.Step();
    }

    /// <summary>Four corners, clockwise from the upper left one, in pixels from the upper left corner of the screen.</summary>
    public readonly record struct Quad(Texture? Texture, Vector2[] Places, Rect Part, Color32 Color)
    {
        public Rect Area => Rect.Between(Places[0], Places[2]);
    }

    public App App => stage.App;
    public Gui Gui => stage.App.Gui;
    public HeadlessWindow Window => stage.Window;
    public List<LogEntry> Lines => stage.Lines;

    /// <summary>All that the last frame drew, from the bottom up.</summary>
    public List<Quad> Quads => [.. screen.Draws.SelectMany(Read)];

    public Action<Gui> Draw
    {
        set => sketch.Draw = value;
    }

    public void Add(string name, Component component) => stage.World.Create(name).Add(component);

    public void Step(int frames = 1) => stage.Step(frames: frames);

    /// <summary>Steps a frame for each thing that the pointer does. Places run from the upper left corner.</summary>
    public void Point(params ReadOnlySpan<(WindowEventKind Kind, float X, float Y)> path)
    {
        foreach (var (kind, x, y) in path)
        {
            Window.Push(new WindowEvent(kind, x, Window.Height - y));
            Step();
        }
    }

    public void Tap(float x, float y) => Point((WindowEventKind.PointerPressed, x, y), (WindowEventKind.PointerReleased, x, y));

    public void Type(string text)
    {
        Window.Push(new WindowEvent(WindowEventKind.TextTyped, Text: text));
        Step();
    }

    public void Press(Key key)
    {
        Window.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: key));
        Window.Push(new WindowEvent(WindowEventKind.KeyReleased, Key: key));
        Step(2);
    }

    public void Dispose()
    {
        stage.Dispose();
        screen.Dispose();
    }

    IEnumerable<Quad> Read(RecordedDraw draw)
    {
        // Two triangles each: 0 1 2 and 0 2 3.
        foreach (var corners in draw.Corners.Chunk(6))
        {
            Vertex[] four = [corners[0], corners[1], corners[2], corners[5]];
            var places = four.Select(corner => new Vector2(corner.Position.X, Window.Height - corner.Position.Y));
            yield return new Quad(draw.MainTexture, [.. places], Rect.Between(four[3].Uv, four[1].Uv), four[0].Color);
        }
    }

    sealed class Sketch : Component
    {
        public Action<Gui> Draw { get; set; } = static _ => { };

        protected internal override void OnGui() => Draw(App.Gui);
    }
}
