using System.Globalization;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>This run's log file, "log0.txt". Earlier runs are kept as "log1.txt" to "log9.txt". Thread-safe.</summary>
sealed class LogFile(App app)
{
    const int OldestIndex = 9;

    readonly Lock fileLock = new();

    /// <summary>Null until the file is opened.</summary>
    public string? FilePath { get; private set; }

    /// <summary>A failed write loses only this line and is reported in the engine log.</summary>
    public void Write(string text, LogLevel level)
    {
        var now = app.Clock.LocalNow;
        var entry = string.Create(CultureInfo.InvariantCulture, $"[{level}] {now:T}'{now.Millisecond:D3} {text}");
        if (level == LogLevel.Error) app.Log.Error(entry);
        else app.Log.Info(entry);
        if (!entry.EndsWith('\n')) entry += '\n';
        try
        {
            lock (fileLock) app.Files.Append(Open(), Encoding.UTF8.GetBytes(entry));
        }
        catch (Exception e)
        {
            app.Log.Info($"{e.Message}\n{e.StackTrace}");
        }
    }

    /// <summary>Returns the file's path. The first call rotates the files of earlier runs.</summary>
    public string Open()
    {
        lock (fileLock)
        {
            if (FilePath != null) return FilePath;
            app.Files.Delete(PathOf(OldestIndex));
            for (var n = OldestIndex - 1; n >= 0; n--)
            {
                if (app.Files.Exists(PathOf(n))) app.Files.Move(PathOf(n), PathOf(n + 1));
            }
            return FilePath = PathOf(0);
        }
    }

    string PathOf(int run) => $"{app.Files.CachePath}/logs/log{run}.txt";
}
