using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

// Outline: core's own replaces it.
sealed class GameStage : IDisposable
{
    readonly ManualTime time = new();

    public GameStage(Func<AppSetup, AppSetup>? change = null)
    {
        Shared.Forget();
        var setup = new AppSetup { Time = time, Window = Window, Echo = Lines.Add };
        App = new App(change?.Invoke(setup) ?? setup);
    }

    public App App { get; }
    public HeadlessWindow Window { get; } = new();
    public List<LogEntry> Lines { get; } = [];
    public IEnumerable<string> Errors => Lines.Where(line => line.Kind == LogKind.Error).Select(line => line.Text);

    public void Step(double seconds = 1 / 60.0, int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            time.Advance(seconds);
            App.Step();
        }
    }

    public void Dispose()
    {
        App.Dispose();
        Shared.Forget();
    }
}
