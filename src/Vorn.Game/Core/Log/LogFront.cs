using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Where the lines of one game go.</summary>
sealed class LogFront
{
    // Work on other threads inherits it from the main one, which starts that work.
    static readonly AsyncLocal<LogFront?> Inherited = new();

    readonly int mainThread = Environment.CurrentManagedThreadId;

    public LogFront()
    {
        var app = App.Current;
        Engine = app.Log;
        File = new LogFile(app);
        Log = text => Engine.Info($"{text}");
        LogWarning = text => Engine.Warning($"{text}");
        LogError = text => Engine.Error($"{text}");
        Inherited.Value = this;
    }

    public static LogFront Current =>
        Inherited.Value is { } known && known.mainThread != Environment.CurrentManagedThreadId ? known : Shared.Of<LogFront>();

    public Log Engine { get; }
    public LogFile File { get; }
    public BaseDelegate<object> Log { get; set; }
    public BaseDelegate<object> LogWarning { get; set; }
    public BaseDelegate<object> LogError { get; set; }
    public BaseDelegate<int, string>? LogCallBack { get; set; }

    /// <summary>Receives the text, stack trace and <see cref="LogKind"/> of every line. Set at start-up.</summary>
    public Action<string, string, int>? Reporter { get; set; }
}
