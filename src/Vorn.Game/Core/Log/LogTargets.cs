using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The log destinations of one game instance.</summary>
sealed class LogTargets
{
    // Flows from the main thread to the tasks that it starts, so worker threads log to the same destinations.
    static readonly AsyncLocal<LogTargets?> Inherited = new();

    readonly int mainThread = Environment.CurrentManagedThreadId;

    public LogTargets()
    {
        var app = App.Current;
        Engine = app.Log;
        File = new LogFile(app);
        Log = text => Engine.Info($"{text}");
        LogWarning = text => Engine.Warning($"{text}");
        LogError = text => Engine.Error($"{text}");
        Inherited.Value = this;
    }

    public static LogTargets Current =>
        Inherited.Value is { } inherited && inherited.mainThread != Environment.CurrentManagedThreadId
            ? inherited
            : Shared.Of<LogTargets>();

    public Log Engine { get; }
    public LogFile File { get; }
    public BaseDelegate<object> Log { get; set; }
    public BaseDelegate<object> LogWarning { get; set; }
    public BaseDelegate<object> LogError { get; set; }
    public BaseDelegate<int, string>? LogCallBack { get; set; }

    /// <summary>Receives the text, stack trace and <see cref="LogKind"/> of every line. Set at start-up.</summary>
    public Action<string, string, int>? Reporter { get; set; }
}
