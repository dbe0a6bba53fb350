using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Engine.Platform;
using Vorn.Gallery;
using Vorn.World.Tests;

namespace Vorn.Window.Tests;

/// <summary>Shows one gallery sheet in a real window, on a private virtual display.</summary>
sealed class GalleryWindow : IDisposable
{
    const string Title = "Vorn gallery";

    const int MaxFrames = 3000;
    const float FrameLength = 1 / 60f;

    readonly SheetBrowser browser;
    readonly string sheet;

    public GalleryWindow(string sheet)
    {
        this.sheet = sheet;
        Art.Pack();
        var options = new DesktopOptions(Title, Path.Combine(Art.Folder, "home"))
        {
            Size = (SheetBrowser.Width, SheetBrowser.Height),
            FixedDelta = FrameLength,
            // With a stopped clock and no worker threads, every asset is complete in the first frame that draws it.
            Time = new ManualTime(),
        };
        App = new App(Open(options) with { Echo = Lines.Add, Workers = new InlineTaskScheduler() });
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
        for (var frame = 0; !condition(); frame++)
        {
            Assert.True(frame < MaxFrames, "Timed out.");
            App.Step();
        }
    }

    /// <summary>
    /// Plays half a second, asserts that nothing was logged, and captures the frame. Saves a copy to out/pictures.
    /// </summary>
    public Screenshot TakeScreenshot()
    {
        // A few long frames, because software rendering is slow. Some sheets show the image of the frame before.
        App.Clock.FixedDelta = 0.5f / 3;
        Step(3);
        App.Clock.FixedDelta = FrameLength;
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
