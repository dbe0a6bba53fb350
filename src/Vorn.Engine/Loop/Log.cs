using System.Collections.Concurrent;

namespace Vorn.Engine;

public enum LogKind
{
    Error,
    Assert,
    Warning,
    Info,
    Exception,
}

public readonly record struct LogEntry(LogKind Kind, string Text, string Stack)
{
    /// <summary>Written by a listener while it heard another. Whoever answers every line must leave these out.</summary>
    public bool FromListener { get; init; }
}

/// <summary>Takes lines from any thread, echoes them at once and tells its listeners once a frame, on the main thread.</summary>
public sealed class Log(Action<LogEntry> echo)
{
    const int MostRecent = 1_000;

    readonly ConcurrentQueue<LogEntry> waiting = new();
    readonly Queue<LogEntry> recent = new(MostRecent);

    /// <summary>Tells the listeners' lines from those that other threads write meanwhile.</summary>
    int deliveringThread;

    /// <summary>What a listener logs itself is delivered with the next frame.</summary>
    public event Action<LogEntry>? Received;

    /// <summary>The newest lines that were delivered, for a listener that comes late. Main thread only.</summary>
    public IReadOnlyCollection<LogEntry> Recent => recent;

    public void Info(string text) => Write(new LogEntry(LogKind.Info, text, ""));

    public void Warning(string text) => Write(new LogEntry(LogKind.Warning, text, ""));

    public void Error(string text) => Write(new LogEntry(LogKind.Error, text, Environment.StackTrace));

    public void Exception(Exception e) =>
        Write(new LogEntry(LogKind.Exception, $"{e.GetType().Name}: {e.Message}", e.StackTrace ?? ""));

    public void Write(LogEntry entry)
    {
        if (deliveringThread == Environment.CurrentManagedThreadId) entry = entry with { FromListener = true };
        echo(entry);
        waiting.Enqueue(entry);
    }

    internal void Deliver()
    {
        deliveringThread = Environment.CurrentManagedThreadId;
        for (var left = waiting.Count; left > 0 && waiting.TryDequeue(out var entry); left--)
        {
            if (recent.Count == MostRecent) recent.Dequeue();
            recent.Enqueue(entry);
            try
            {
                Received?.Invoke(entry);
            }
            catch (Exception e)
            {
                // Not through Write: a listener that always fails would keep the log busy for ever.
                echo(new LogEntry(LogKind.Exception, $"A log listener failed: {e.Message}", e.StackTrace ?? ""));
            }
        }
        deliveringThread = 0;
    }
}
