using Vorn.Engine;

namespace Vorn.World.Tests;

/// <summary>The faults of a seeded run. Each kind is recorded once, with the seed and the actions that led to it.</summary>
sealed class Findings(WorldStage stage, int seed) : IDisposable
{
    const int KeptActions = 40, KeptStackLines = 8;

    /// <summary>In real time. Only an endless loop keeps a single action busy for this long.</summary>
    static readonly TimeSpan hangTimeout = TimeSpan.FromMinutes(10);

    readonly Queue<string> actions = [];
    readonly Dictionary<string, string> reports = [];
    Timer? watchdog;

    public IReadOnlyCollection<string> Reports => reports.Values;

    string History => $"Seed {seed}, last actions:\n  {string.Join("\n  ", actions)}";

    public void Begin(string action)
    {
        actions.Enqueue($"{stage.Time:0.0} s: {action.ReplaceLineEndings(" ")}");
        if (actions.Count > KeptActions) actions.Dequeue();
        // A thread can't be interrupted, so a hang has to end the process.
        watchdog ??= new Timer(_ => Environment.FailFast($"The client hangs. {History}"));
        watchdog.Change(hangTimeout, Timeout.InfiniteTimeSpan);
    }

    /// <param name="fault">Faults that differ only in their numbers are of one kind.</param>
    public void Add(string fault, string details = "") =>
        reports.TryAdd(string.Concat(fault.Where(static c => !char.IsDigit(c))), $"{fault}\n{details}\n{History}\n");

    public void Add(LogEntry line) => Add($"{line.Text}\n{string.Join('\n', line.Stack.Split('\n').Take(KeptStackLines))}");

    public void Dispose() => watchdog?.Dispose();
}
