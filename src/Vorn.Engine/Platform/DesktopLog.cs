using System.Text;

namespace Vorn.Engine.Platform;

/// <summary>Writes every entry to a file, and only warnings and errors to the terminal. Thread-safe.</summary>
/// <param name="path">Replaced by the first entry of each run.</param>
sealed class DesktopLog(string path, TextWriter terminal)
{
    /// <summary>In bytes. A server that provokes errors all the time must not fill the disk.</summary>
    const int MaxFileLength = 64 << 20;

    readonly Lock fileLock = new();
    bool started, stopped;

    /// <summary>Includes stack traces only for exceptions; the log viewer and error reports also have them for errors.</summary>
    public void Write(LogEntry entry)
    {
        var stack = entry.Kind == LogKind.Exception ? $"\n{entry.Stack}" : "";
        var line = $"{entry.Kind}: {entry.Text}{stack}".TrimEnd();
        if (entry.Kind != LogKind.Info) terminal.WriteLine(line);
        lock (fileLock) Append(line);
    }

    void Append(string line)
    {
        if (stopped) return;
        try
        {
            if (!started) Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            using var file = new FileStream(path, started ? FileMode.Append : FileMode.Create, FileAccess.Write, FileShare.Read);
            started = true;
            if (file.Length > MaxFileLength)
            {
                stopped = true;
                line = "The log ends here, because it is full.";
            }
            file.Write(Encoding.UTF8.GetBytes(line + "\n"));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            stopped = true;
            terminal.WriteLine($"Warning: The log can't be written: {e.Message}");
        }
    }
}
