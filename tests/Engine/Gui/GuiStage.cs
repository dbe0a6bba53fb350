using System.Numerics;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

/// <summary>A headless app that runs a test's immediate-mode GUI callback and records the drawn quads.</summary>
sealed class GuiStage : IDisposable
{
    readonly RecordingDevice device = new();
    readonly Stage stage;
    readonly GuiCallback callback = new();

    public GuiStage()
    {
        stage = new Stage(change: setup => setup with { Graphics = device });
        stage.World.Create("sketch").Add(callback);
        stage.Step();
    }

    /// <summary>Corners run clockwise from the top left, in pixels from the top left of the device.</summary>
    public readonly record struct Quad(Texture? Texture, Vector2[] Corners, Rect Uv, Color32 Color)
    {
        public Rect Area => Rect.Between(Corners[0], Corners[2]);
    }

    public App App => stage.App;
    public Gui Gui => stage.App.Gui;
    public HeadlessWindow Window => stage.Window;
    public List<LogEntry> Lines => stage.Lines;

    /// <summary>The quads of the last frame, in draw order.</summary>
    public List<Quad> Quads => [.. device.Draws.SelectMany(Read)];

    public Action<Gui> Draw
    {
        set => callback.Draw = value;
    }

    public void Add(string name, Component component) => stage.World.Create(name).Add(component);

    public void Step(int frames = 1) => stage.Step(frames: frames);

    /// <summary>Sends the pointer events, one per frame. Coordinates are from the top left of the device.</summary>
    public void SendPointer(params ReadOnlySpan<(WindowEventKind Kind, float X, float Y)> path)
    {
        foreach (var (kind, x, y) in path)
        {
            Window.Push(new WindowEvent(kind, x, Window.Height - y));
            Step();
        }
    }

    public void Tap(float x, float y) =>
        SendPointer((WindowEventKind.PointerPressed, x, y), (WindowEventKind.PointerReleased, x, y));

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
        device.Dispose();
    }

    IEnumerable<Quad> Read(RecordedDraw draw)
    {
        // Each quad is two triangles: 0 1 2 and 0 2 3.
        foreach (var corners in draw.Vertices.Chunk(6))
        {
            Vertex[] four = [corners[0], corners[1], corners[2], corners[5]];
            var positions = four.Select(corner => new Vector2(corner.Position.X, Window.Height - corner.Position.Y));
            yield return new Quad(draw.MainTexture, [.. positions], Rect.Between(four[3].Uv, four[1].Uv), four[0].Color);
        }
    }

    sealed class GuiCallback : Component
    {
        public Action<Gui> Draw { get; set; } = static _ => { };

        protected internal override void OnGui() => Draw(App.Gui);
    }
}
