using System.Diagnostics;
using Vorn.Client;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Packing;

namespace Vorn.World.Tests;

/// <summary>The game in a real window, stepped by the test.</summary>
sealed class GameWindow : IDisposable
{
    readonly string pictures = Directory.CreateDirectory(Path.Combine(Root, "out", "pictures")).FullName;

    public GameWindow(string folder, string world, GameServer server)
    {
        var package = Path.Combine(world, "package");
        File.WriteAllText(Path.Combine(package, "assets", "Resources", "deployment.json"), server.Deployment);

        var options = Options.Read(["--package", package, "--home", folder, "--size", "720x1280", "--frame-length", "--server", server.Address]);
        App = new App(Desktop.Open(options.ToDesktop()) with { Echo = Lines.Add });
        FirstScene.Build(options);
    }

    static string Root
    {
        get
        {
            var folder = new DirectoryInfo(AppContext.BaseDirectory);
            while (!File.Exists(Path.Combine(folder.FullName, "Vorn.slnx"))) folder = folder.Parent!;
            return folder.FullName;
        }
    }

    public App App { get; }

    public List<LogEntry> Lines { get; } = [];

    /// <summary>Publishes the sample world. It's kept from run to run: only what has changed is drawn anew.</summary>
    public static string Publish()
    {
        var world = Path.Combine(Root, "out", "test-world");
        Assert.Empty(PublishRun.Run(Path.Combine(Root, "world"), world, TimeProvider.System).Problems);
        return world;
    }

    /// <summary>Steps until something is true, for a minute at most.</summary>
    public void Until(Func<bool> reached)
    {
        var watch = Stopwatch.StartNew();
        do
        {
            App.Step();
            Assert.True(watch.Elapsed.TotalMinutes < 1, "It never came to that.");
        }
        while (!reached());
    }

    /// <summary>Lets the person see what there is now, and keeps it in out/pictures for others.</summary>
    public void Keep(string name)
    {
        // Pictures and glyphs may take some frames to arrive.
        for (var i = 0; i < 5; i++) App.Step();
        var picture = App.Renderer.Read(App.Renderer.Picture);
        File.WriteAllBytes(Path.Combine(pictures, name + ".png"), App.Pictures.EncodePng(picture));
    }

    public void Dispose()
    {
        App.Dispose();
        Shared.Forget();
    }
}
