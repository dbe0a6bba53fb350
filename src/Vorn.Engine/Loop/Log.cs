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
    /// <summary>True if a listener logged this entry. Listeners that log must skip such entries to avoid a loop.</summary>
    public bool FromListener { get; init; }
}

/// <summary>Accepts entries from any thread, echoes them at once and notifies listeners each frame on the main thread.</summary>
public sealed class Log(Action<LogEntry> echo)
{
    const int MaxRecent = 1_000;

    /// <summary>In characters. The rest of a longer text is dropped: it may quote a peer's message of any length.</summary>
    const int MaxLength = 1 << 13;

    // Per frame. One message can cause an error for each of a hundred thousand records, and a stack trace takes a millisecond.
    const int MaxPending = 20_000, MaxStackTraces = 100;

    readonly ConcurrentQueue<LogEntry> pending = new();
    readonly ConcurrentDictionary<string, bool> warned = new();
    readonly Queue<LogEntry> recent = new(MaxRecent);

    /// <summary>Distinguishes entries logged by listeners from those that other threads log during delivery.</summary>
    int deliveringThread;

    /// <summary>Entries that a listener itself logs are delivered in the next frame.</summary>
    public event Action<LogEntry>? Received;

    /// <summary>The most recently delivered entries, for listeners that subscribe late. Main thread only.</summary>
    public IReadOnlyCollection<LogEntry> Recent => recent;

    public void Info(string text) => Write(new LogEntry(LogKind.Info, text, ""));

    public void Warning(string text) => Write(new LogEntry(LogKind.Warning, text, ""));

    /// <summary>Logs a warning only the first time, for a lasting condition such as a missing device.</summary>
    public void WarningOnce(string text)
    {
        if (warned.TryAdd(text, true)) Warning(text);
    }

    public void Error(string text)
    {
        var stack = pending.Count < MaxStackTraces ? Environment.StackTrace : "";
        Write(new LogEntry(LogKind.Error, text, stack));
    }

    public void Exception(Exception e) =>
        Write(new LogEntry(LogKind.Exception, $"{e.GetType().Name}: {e.Message}", e.StackTrace ?? ""));

    public void Write(LogEntry entry)
    {
        var count = pending.Count;
        if (count > MaxPending) return;
        if (count == MaxPending) entry = new LogEntry(LogKind.Warning, "Further log lines of this frame are dropped.", "");
        if (entry.Text.Length > MaxLength) entry = entry with { Text = $"{entry.Text.AsSpan(0, MaxLength)}..." };
        if (deliveringThread == Environment.CurrentManagedThreadId) entry = entry with { FromListener = true };
        echo(entry);
        pending.Enqueue(entry);
    }

    internal void Deliver()
    {
        deliveringThread = Environment.CurrentManagedThreadId;
        for (var remaining = pending.Count; remaining > 0 && pending.TryDequeue(out var entry); remaining--)
        {
            if (recent.Count == MaxRecent) recent.Dequeue();
            recent.Enqueue(entry);
            try
            {
                Received?.Invoke(entry);
            }
            catch (Exception e)
            {
                // Bypass Write: a listener that always throws would otherwise generate entries forever.
                echo(new LogEntry(LogKind.Exception, $"A log listener failed: {e.Message}", e.StackTrace ?? ""));
            }
        }
        deliveringThread = 0;
    }
}
