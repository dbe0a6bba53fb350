namespace Vorn.Engine.Headless;

/// <summary>A host that gives the answers of a test; a method without one fails.</summary>
public sealed class FakeShell : IHostShell
{
    Action<string> report = static _ => { };

    public Dictionary<string, object?> Answers { get; } = [];

    /// <summary>What was called, such as "OpenUI(shop, 0, )".</summary>
    public List<string> Calls { get; } = [];

    public void Start(Action<string> report) => this.report = report;

    /// <summary>Tells the program of an event, as JSON text.</summary>
    public void Report(string json) => report(json);

    public object? Call(string method, object?[] arguments)
    {
        Calls.Add($"{method}({string.Join(", ", arguments)})");
        return Answers.TryGetValue(method, out var answer) ? answer : throw new MissingMethodException($"{method} has no answer");
    }
}
