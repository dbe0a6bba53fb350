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
/// What the framework logs through: the engine's log and the file of this run. Any thread that the game has started may
/// use it.
/// </summary>
public sealed class CustomDebug
{
    public static BaseDelegate<object> Log
    {
        get => LogFront.Current.Log;
        set => LogFront.Current.Log = value;
    }

    public static BaseDelegate<object> LogWarning
    {
        get => LogFront.Current.LogWarning;
        set => LogFront.Current.LogWarning = value;
    }

    public static BaseDelegate<object> LogError
    {
        get => LogFront.Current.LogError;
        set => LogFront.Current.LogError = value;
    }

    /// <summary>The scripts' ear: gets the <see cref="LogKind"/> and the text with its stack.</summary>
    public static BaseDelegate<int, string>? LogCallBack
    {
        get => LogFront.Current.LogCallBack;
        set => LogFront.Current.LogCallBack = value;
    }

    /// <summary>The file of this run; none before its first line.</summary>
    public static string? log_file_url => LogFront.Current.File.Address;

    static Log Engine => LogFront.Current.Engine;

    /// <summary>Listens to the engine's log from now on.</summary>
    public static void Init()
    {
        var log = App.Current.Log;
        log.Received += static line => OnGetLog(line.Text, line.Stack, (int)line.Kind);
        log.Received += static line =>
        {
            // A callback that logs would hear itself for ever.
            if (!line.FromListener) OnGetLogToView(line.Text, line.Stack, (int)line.Kind);
        };
    }

    public static void OnGetLog(string logString, string stackTrace, int type) =>
        LogFront.Current.Reporter?.Invoke(logString, stackTrace, type);

    public static void OnGetLogToView(string logString, string stackTrace, int type) =>
        LogCallBack?.Invoke(type, $"{logString}\n{stackTrace}");

    public static void LogFormat(string format, params object?[] args) => Engine.Info(Fill(format, args));

    public static void LogWarningFormat(string format, params object?[] args) => Engine.Warning(Fill(format, args));

    public static void LogErrorFormat(string format, params object?[] args) => Engine.Error(Fill(format, args));

    /// <summary>Writes a line to the file of this run, and to the engine's log.</summary>
    public static void Log2File(string msg, LogLevel log_type) => LogFront.Current.File.Write(msg, log_type);

    /// <summary>Finds this run's file now rather than with its first line.</summary>
    public static void InitLog2File() => LogFront.Current.File.Open();

    /// <summary>A line with a stray brace is better than none.</summary>
    internal static string Fill(string format, params object?[] args)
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
