using System.Diagnostics;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Gallery;
using Vorn.World.Tests;

namespace Vorn.Window.Tests;

/// <summary>Somebody who looks at one sheet of the gallery, in a real window on a display of his own.</summary>
sealed class Visit : IDisposable
{
    const string Title = "Vorn gallery";

    // Long enough for a machine that is busy with other things.
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    readonly Hall hall;
    readonly string sheet;

    public Visit(string sheet)
    {
        this.sheet = sheet;
        Art.Pack();
        var options = new DesktopOptions(Title, Path.Combine(Art.Folder, "home"))
        {
            Size = (Hall.Width, Hall.Height),
            FrameLength = 1 / 60f,
        };
        App = new App(Open(options) with { Echo = Lines.Add });
        hall = App.World.Create("hall").Add<Hall>();
        hall.Show(Array.FindIndex(Hall.Sheets, known => known.Name == sheet));
        Step(2);
        Person.LookAt(Title);
    }

    public App App { get; }

    public Person Person { get; } = new();

    public Sheet Sheet => hall.Sheet;

    /// <summary>All that was logged.</summary>
    public List<LogEntry> Lines { get; } = [];

    public void Step(int frames)
    {
        for (var i = 0; i < frames; i++) App.Step();
    }

    /// <summary>Goes on until it is so, which takes some frames when an event comes from outside.</summary>
    public void StepUntil(Func<bool> isSo)
    {
        var watch = Stopwatch.StartNew();
        while (!isSo())
        {
            Assert.True(watch.Elapsed < Patience, "It never came to that.");
            App.Step();
        }
    }

    /// <summary>
    /// What is seen once all pictures have come, kept in out/pictures for people to look at. Nothing may have been logged.
    /// </summary>
    public Photo Take()
    {
        Step(30);
        Assert.Empty(Lines);
        var picture = App.Renderer.Read(App.Renderer.Picture);
        var folder = Directory.CreateDirectory(Path.Combine(Art.Folder, "..", "pictures"));
        File.WriteAllBytes(Path.Combine(folder.FullName, $"gallery-{sheet}.png"), App.Pictures.EncodePng(picture));
        return new Photo(picture);
    }

    AppSetup Open(DesktopOptions options)
    {
        try
        {
            return Desktop.Open(options);
        }
        catch
        {
            // Nobody else would end the display.
            Person.Dispose();
            throw;
        }
    }

    public void Dispose()
    {
        App.Dispose();
        Person.Dispose();
    }
}
