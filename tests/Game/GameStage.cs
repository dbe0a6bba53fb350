using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

/// <summary>A headless game of its own, whose clock the test moves one frame at a time.</summary>
sealed class GameStage : IDisposable
{
    readonly ManualTime time = new();

    /// <param name="change">Gives the app other parts than those without which it always runs.</param>
    public GameStage(Func<AppSetup, AppSetup>? change = null)
    {
        Shared.Forget();
        Window = new HeadlessWindow();
        // The program is new enough, and a package without lists needs no other update.
        var backEnd = new FakeWeb();
        backEnd.Answer("https://api.invalid", """{"state":"failed"}""");
        var setup = new AppSetup { Time = time, Window = Window, Echo = Lines.Add, Network = () => backEnd };
        setup = change?.Invoke(setup) ?? setup;
        App = new App(setup with { Package = new LeastPackage(setup.Package) });
    }

    public App App { get; }
    public HeadlessWindow Window { get; }

    /// <summary>Passes only when a test says so.</summary>
    public ManualTime Time => time;

    /// <summary>All that was logged.</summary>
    public List<LogEntry> Lines { get; } = [];

    /// <summary>What went wrong, as far as it was logged.</summary>
    public IEnumerable<string> Errors =>
        Lines.Where(line => line.Kind is LogKind.Error or LogKind.Exception or LogKind.Assert).Select(line => line.Text);

    /// <summary>Opens the first scene.</summary>
    public MainUpdate Boot()
    {
        App.World.Create("MainEnter").Add<MainEnter>();
        return MainUpdate.Instance;
    }

    /// <summary>Opens the first scene and steps until the login view is there.</summary>
    public MainUpdate BootToLogin()
    {
        var main = Boot();
        StepUntil(() => main.IsLoginViewLoaded);
        return main;
    }

    public void Step(double seconds = 1 / 60.0, int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            time.Advance(seconds);
            App.Step();
        }
    }

    /// <summary>Steps until something is true, for ten seconds at most.</summary>
    public void StepUntil(Func<bool> reached)
    {
        for (var i = 0; !reached(); i++)
        {
            Assert.True(i < 600, "It never came to that.");
            Step();
        }
    }

    public void Dispose()
    {
        App.Dispose();
        Shared.Forget();
    }
}
