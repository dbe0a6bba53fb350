using System.Collections.Concurrent;
using System.Diagnostics;
using System.Numerics;
using Vorn.Client;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Engine.Platform;

namespace Vorn.World.Tests;

/// <summary>
/// The game in a real window, stepped by the test. Its clock advances by frames, so on a slow machine the game slows down
/// together with its timeouts.
/// </summary>
sealed class GameWindow : IDisposable
{
    /// <summary>In seconds of game time.</summary>
    const double FrameLength = 1 / 30.0, StepTimeout = 120, ReactionTime = 0.15;

    /// <summary>Keeps two clicks at the same position from counting as a double click. In seconds of game time.</summary>
    const double ClickPause = 0.6;

    /// <summary>Besides the frames of screenshots, one in this many is drawn, so that the driver meets all that shows.</summary>
    const int DrawInterval = 8;

    readonly ManualTime time = new(DateTimeOffset.UtcNow);
    readonly SkippingDevice graphics;

    /// <param name="change">Overrides parts of the default app setup.</param>
    public GameWindow(string home, GameServer server, InputDriver input, Func<AppSetup, AppSetup>? change)
    {
        Input = input;
        var options = Options.Parse(["--package", server.Package, "--home", home, "--size", input.Size, "--servers-here"]);
        var setup = Desktop.Open(options.ToDesktop() with { Time = time });
        setup = setup with { Graphics = graphics = new SkippingDevice(setup.Graphics), Echo = Lines.Enqueue };
        App = new App(change?.Invoke(setup) ?? setup);
        FirstScene.Build();
    }

    public App App { get; }

    public InputDriver Input { get; }

    /// <summary>Workers and sockets log too.</summary>
    public ConcurrentQueue<LogEntry> Lines { get; } = [];

    /// <summary>
    /// Steps frames until the condition holds. They run no faster than real time, because the test may be waiting for the
    /// server or a worker thread.
    /// </summary>
    public void StepUntil(Func<bool> condition)
    {
        for (var waited = 0.0; waited < StepTimeout; waited += FrameLength)
        {
            var start = Stopwatch.GetTimestamp();
            Step();
            if (condition()) return;
            var rest = TimeSpan.FromSeconds(FrameLength) - Stopwatch.GetElapsedTime(start);
            if (rest > TimeSpan.Zero) Thread.Sleep(rest);
        }
        WriteScreenshot("timeout");
        Assert.Fail($"Timed out. The log ends:\n{string.Join('\n', Lines.TakeLast(15).Select(static line => line.Text))}");
    }

    /// <summary>Runs that many seconds of game time, as fast as possible.</summary>
    public void Wait(double seconds)
    {
        for (var frames = Math.Round(seconds / FrameLength); frames > 0; frames--) Step();
    }

    public void WaitForPanel(string panel) => StepUntil(() => Panels.IsOpen(panel));

    /// <param name="fromLeft">Clicks this many pixels from the element's left edge instead of at its centre.</param>
    public void Click(string panel, string element, int? fromLeft = null)
    {
        // A panel ignores touches while it opens, and a response from the server may just have opened it again.
        WaitForPanel(panel);
        var bounds = Panels.Bounds(panel, element);
        Click(bounds.Center with { X = (bounds.X + fromLeft) ?? bounds.Center.X }, ClickPause);
    }

    public void DoubleClick(string panel, string element)
    {
        var center = Panels.Bounds(panel, element).Center;
        // Without a pause, so that a busy machine doesn't turn this into two clicks.
        Click(center, pause: 0);
        Click(center, ClickPause);
    }

    /// <param name="name">As for <see cref="Icons.Button"/>.</param>
    public void ClickIcon(string name)
    {
        StepUntil(() => Icons.IsReady(name));
        Click(Icons.Panel, Icons.Button(name));
    }

    public void Drag(string panel, string from, string to)
    {
        var (start, end) = (ToDisplay(Panels.Bounds(panel, from).Center), ToDisplay(Panels.Bounds(panel, to).Center));
        Input.Press(start.X, start.Y);
        StepUntil(() => App.Input.MouseHeld);
        var pressed = App.Input.MousePosition;
        Input.MoveTo(end.X, end.Y);
        StepUntil(() => !App.Input.MousePosition.Near(pressed));
        Wait(ReactionTime);
        Input.Release();
        StepUntil(() => App.Input.MouseUp);
    }

    public void TypeInto(string panel, string field, string text)
    {
        Click(panel, field);
        StepUntil(() => App.Window.TextArea != null);
        if (text.All(char.IsAscii)) Input.Type(text);
        else InputDriver.Commit(text);
        StepUntil(() => Panels.Read(panel, field) == text);
    }

    /// <summary>Saves a screenshot to out/pictures, and checks that every visible text fits its element.</summary>
    public void SaveScreenshot(string name)
    {
        // Textures and glyphs may take a few frames to load.
        Wait(ReactionTime);
        WriteScreenshot(name);
        Assert.Empty(Panels.OverflowingTexts());
    }

    public void Dispose()
    {
        App.Dispose();
        graphics.Dispose();
        Shared.Forget();
    }

    /// <param name="pause">Seconds of game time to wait after the click.</param>
    void Click(Vector2 position, double pause)
    {
        var (x, y) = ToDisplay(position);
        Input.Click(x, y);
        StepUntil(() => App.Input.MouseUp);
        Wait(pause);
    }

    void Step(bool mustDraw = false)
    {
        graphics.IsSkipping = !mustDraw && App.Clock.Frame % DrawInterval != 0;
        time.Advance(FrameLength);
        App.Step();
    }

    void WriteScreenshot(string name)
    {
        Step(mustDraw: true);
        var frame = App.RenderPipeline.ReadPixels(App.RenderPipeline.ScreenTarget);
        var folder = Directory.CreateDirectory(Path.Combine(SampleWorld.Root, "out", "pictures"));
        File.WriteAllBytes(Path.Combine(folder.FullName, $"{name}-{App.Device.Language}.png"), App.Images.EncodePng(frame));
    }

    /// <summary>The display counts rows from the top, the game from the bottom.</summary>
    (int X, int Y) ToDisplay(Vector2 point) => ((int)point.X, (int)(App.Screen.Height - point.Y));
}
