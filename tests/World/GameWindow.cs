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
    readonly string pictures;

    public GameWindow(string folder, GameServer server)
    {
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(root.FullName, "Vorn.slnx"))) root = root.Parent!;
        pictures = Directory.CreateDirectory(Path.Combine(root.FullName, "out", "pictures")).FullName;
        // Kept from run to run: only what has changed is drawn anew.
        var package = Path.Combine(root.FullName, "out", "test-package");
        foreach (var (source, target) in new[] { ("BuiltIn", "Resources"), ("Content", "res") })
        {
            Assert.Empty(PackRun.Run(Path.Combine(root.FullName, "world", source), Path.Combine(package, "assets", target)).Problems);
        }
        // Installed scripts are built in.
        var scripts = Path.Combine(package, "assets", "Resources", "lua");
        if (Directory.Exists(scripts)) Directory.Delete(scripts, recursive: true);
        Directory.Move(Path.Combine(package, "assets", "res", "lua"), scripts);
        File.WriteAllText(Path.Combine(package, "assets", "Resources", "deployment.json"), server.Deployment);

        var options = Options.Read(["--package", package, "--home", folder, "--size", "720x1280", "--frame-length", "--server", server.Address]);
        App = new App(Desktop.Open(options.ToDesktop()) with { Echo = Lines.Add });
        FirstScene.Build(options);
    }

    public App App { get; }

    public List<LogEntry> Lines { get; } = [];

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
