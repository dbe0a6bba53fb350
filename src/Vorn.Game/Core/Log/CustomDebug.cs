using System.Globalization;
using Vorn.Engine;

namespace Vorn.Core;

public enum LogLevel : byte
{
    None,
    Info,
    Warning,
    Exception,
    Error,
}

/// <summary>
/// The game's logging API, writing to the engine log and this run's log file. Safe to use from any thread that the game
/// started.
/// </summary>
public sealed class CustomDebug
{
    public static BaseDelegate<object> Log
    {
        get => LogTargets.Current.Log;
        set => LogTargets.Current.Log = value;
    }

    public static BaseDelegate<object> LogWarning
    {
        get => LogTargets.Current.LogWarning;
        set => LogTargets.Current.LogWarning = value;
    }

    public static BaseDelegate<object> LogError
    {
        get => LogTargets.Current.LogError;
        set => LogTargets.Current.LogError = value;
    }

    /// <summary>The scripts' log listener. Receives the <see cref="LogKind"/> and the text with its stack trace.</summary>
    public static BaseDelegate<int, string>? LogCallBack
    {
        get => LogTargets.Current.LogCallBack;
        set => LogTargets.Current.LogCallBack = value;
    }

    /// <summary>The path of this run's log file; null until it is opened.</summary>
    public static string? log_file_url => LogTargets.Current.File.FilePath;

    static Log Engine => LogTargets.Current.Engine;

    /// <summary>Subscribes to the engine log.</summary>
    public static void Init()
    {
        var log = App.Current.Log;
        log.Received += static line => OnGetLog(line.Text, line.Stack, (int)line.Kind);
        log.Received += static line =>
        {
            // Skip lines logged by a listener, or a callback that logs would recurse forever.
            if (!line.FromListener) OnGetLogToView(line.Text, line.Stack, (int)line.Kind);
        };
    }

    public static void OnGetLog(string logString, string stackTrace, int type) =>
        LogTargets.Current.Reporter?.Invoke(logString, stackTrace, type);

    public static void OnGetLogToView(string logString, string stackTrace, int type) =>
        LogCallBack?.Invoke(type, $"{logString}\n{stackTrace}");

    public static void LogFormat(string format, params object?[] args) => Engine.Info(SafeFormat(format, args));

    public static void LogWarningFormat(string format, params object?[] args) => Engine.Warning(SafeFormat(format, args));

    public static void LogErrorFormat(string format, params object?[] args) => Engine.Error(SafeFormat(format, args));

    /// <summary>Writes a line to this run's log file and to the engine log.</summary>
    public static void Log2File(string msg, LogLevel log_type) => LogTargets.Current.File.Write(msg, log_type);

    /// <summary>Opens the log file now instead of on the first write.</summary>
    public static void InitLog2File() => LogTargets.Current.File.Open();

    /// <summary>Like string.Format, but returns a malformed format string unchanged instead of throwing.</summary>
    internal static string SafeFormat(string format, params object?[] args)
    {
        try
        {
            return string.Format(CultureInfo.InvariantCulture, format, args);
        }
        catch (FormatException)
        {
            return format;
        }
    }
}
