namespace Vorn.Engine.Headless;

/// <summary>A host shell that returns results set by the test; calling a method without a result throws.</summary>
public sealed class FakeShell : IHostShell
{
    Action<string> report = static _ => { };

    public Dictionary<string, object?> Results { get; } = [];

    /// <summary>The calls so far, formatted like "OpenUI(shop, 0, )".</summary>
    public List<string> Calls { get; } = [];

    public void Start(Action<string> report) => this.report = report;

    /// <summary>Sends a host event to the app, as JSON.</summary>
    public void Report(string json) => report(json);

    public object? Call(string method, object?[] arguments)
    {
        Calls.Add($"{method}({string.Join(", ", arguments)})");
        return Results.TryGetValue(method, out var result)
            ? result
            : throw new MissingMethodException($"No result is set for {method}");
    }
}
