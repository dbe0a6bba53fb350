using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

/// <summary>A headless app with a manual clock, stepped frame by frame.</summary>
sealed class Stage : IDisposable
{
    /// <summary>In real time, and so long that only a hang reaches it.</summary>
    static readonly TimeSpan HangTimeout = TimeSpan.FromMinutes(3);

    readonly ManualTime time = new();

    /// <param name="change">Overrides parts of the default headless setup.</param>
    public Stage(int width = 720, int height = 1280, Func<AppSetup, AppSetup>? change = null)
    {
        Window = new HeadlessWindow(width, height);
        var setup = new AppSetup { Time = time, Window = Window, Echo = Lines.Add };
        App = new App(change?.Invoke(setup) ?? setup);
    }

    public App App { get; }
    public HeadlessWindow Window { get; }
    public World World => App.World;

    /// <summary>Everything logged so far.</summary>
    public List<LogEntry> Lines { get; } = [];

    public void Step(double seconds = 1 / 60.0, int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            time.Advance(seconds);
            App.Step();
        }
    }

    /// <summary>Steps frames while a worker thread, a socket or a process finishes. By default the clock stands still.</summary>
    public void StepUntil(Func<bool> condition, double frameLength = 0)
    {
        Assert.True(SpinWait.SpinUntil(StepAndCheck, HangTimeout), "Timed out.");

        bool StepAndCheck()
        {
            Step(frameLength);
            return condition();
        }
    }

    public void Dispose() => App.Dispose();
}
