using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

/// <summary>An isolated headless game with a manual clock, stepped frame by frame.</summary>
sealed class GameStage : IDisposable
{
    readonly ManualTime time = new();

    /// <param name="change">Overrides parts of the default headless setup.</param>
    public GameStage(Func<AppSetup, AppSetup>? change = null)
    {
        Shared.Forget();
        Window = new HeadlessWindow();
        // The back end reports no newer client version, and a package without file lists needs no hot update.
        var backEnd = new FakeWeb();
        backEnd.Respond("https://api.invalid", """{"state":"failed"}""");
        var setup = new AppSetup { Time = time, Window = Window, Echo = Lines.Add, Network = () => backEnd };
        setup = change?.Invoke(setup) ?? setup;
        App = new App(setup with { Package = new MinimalPackage(setup.Package) });
    }

    public App App { get; }
    public HeadlessWindow Window { get; }

    /// <summary>Advances only when the test advances it.</summary>
    public ManualTime Time => time;

    /// <summary>Everything logged so far.</summary>
    public List<LogEntry> Lines { get; } = [];

    /// <summary>The logged errors, exceptions and failed assertions.</summary>
    public IEnumerable<string> Errors =>
        Lines.Where(line => line.Kind is LogKind.Error or LogKind.Exception or LogKind.Assert).Select(line => line.Text);

    /// <summary>Opens the first scene.</summary>
    public MainUpdate Boot()
    {
        App.World.Create("MainEnter").Add<MainEnter>();
        return MainUpdate.Instance;
    }

    /// <summary>Opens the first scene and steps until the login view has loaded.</summary>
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

    /// <summary>Steps until the condition holds; after 600 steps, fails with the errors that the game has logged.</summary>
    /// <param name="step">By default, a frame at 60 frames per second.</param>
    public void StepUntil(Func<bool> condition, Action? step = null)
    {
        for (var i = 0; !condition(); i++)
        {
            if (i == 600) Assert.Fail($"Timed out waiting for the condition.\n{string.Join('\n', Errors)}");
            if (step == null) Step();
            else step();
        }
    }

    public void Dispose()
    {
        App.Dispose();
        Shared.Forget();
    }
}
