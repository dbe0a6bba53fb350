using System.Diagnostics;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Gallery;
using Vorn.World.Tests;

namespace Vorn.Window.Tests;

/// <summary>Shows one gallery sheet in a real window, on a private virtual display.</summary>
sealed class GalleryWindow : IDisposable
{
    const string Title = "Vorn gallery";

    // Generous, for heavily loaded machines.
    static readonly TimeSpan StepTimeout = TimeSpan.FromMinutes(1);

    readonly SheetBrowser browser;
    readonly string sheet;

    public GalleryWindow(string sheet)
    {
        this.sheet = sheet;
        Art.Pack();
        var options = new DesktopOptions(Title, Path.Combine(Art.Folder, "home"))
        {
            Size = (SheetBrowser.Width, SheetBrowser.Height),
            FixedDelta = 1 / 60f,
        };
        App = new App(Open(options) with { Echo = Lines.Add });
        browser = App.World.Create("browser").Add<SheetBrowser>();
        browser.Show(Array.FindIndex(SheetBrowser.Sheets, known => known.Name == sheet));
        Step(2);
        Input.Focus(Title);
    }

    public App App { get; }

    public InputDriver Input { get; } = new();

    public Sheet Sheet => browser.Sheet;

    /// <summary>Everything logged so far.</summary>
    public List<LogEntry> Lines { get; } = [];

    public void Step(int frames)
    {
        for (var i = 0; i < frames; i++) App.Step();
    }

    /// <summary>Steps frames until the condition holds; input events take a few frames to arrive.</summary>
    public void StepUntil(Func<bool> condition)
    {
        var watch = Stopwatch.StartNew();
        while (!condition())
        {
            Assert.True(watch.Elapsed < StepTimeout, "It never came to that.");
            App.Step();
        }
    }

    /// <summary>
    /// Waits for textures to load, asserts that nothing was logged, and captures the frame. Saves a copy to out/pictures.
    /// </summary>
    public Screenshot TakeScreenshot()
    {
        Step(30);
        Assert.Empty(Lines);
        var frame = App.RenderPipeline.ReadPixels(App.RenderPipeline.ScreenTarget);
        var folder = Directory.CreateDirectory(Path.Combine(Art.Folder, "..", "pictures"));
        File.WriteAllBytes(Path.Combine(folder.FullName, $"gallery-{sheet}.png"), App.Images.EncodePng(frame));
        return new Screenshot(frame);
    }

    AppSetup Open(DesktopOptions options)
    {
        try
        {
            return Desktop.Open(options);
        }
        catch
        {
            // The constructor is failing, so Dispose will never run to stop the display.
            Input.Dispose();
            throw;
        }
    }

    public void Dispose()
    {
        App.Dispose();
        Input.Dispose();
    }
}
