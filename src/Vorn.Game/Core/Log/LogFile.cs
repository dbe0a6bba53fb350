using System.Globalization;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The log file of this run, "log0.txt". Beside it lie those of the runs before, up to "log9.txt". Any thread.</summary>
sealed class LogFile(App app)
{
    const int Oldest = 9;

    readonly Lock door = new();

    /// <summary>None until it is open.</summary>
    public string? Address { get; private set; }

    /// <summary>A failure costs this line alone; the engine's log tells of it.</summary>
    public void Write(string text, LogLevel level)
    {
        var now = app.Clock.LocalNow;
        var entry = string.Create(CultureInfo.InvariantCulture, $"[{level}] {now:T}'{now.Millisecond:D3} {text}");
        if (level == LogLevel.Error) app.Log.Error(entry);
        else app.Log.Info(entry);
        if (!entry.EndsWith('\n')) entry += '\n';
        try
        {
            lock (door) app.Files.Append(Open(), Encoding.UTF8.GetBytes(entry));
        }
        catch (Exception e)
        {
            app.Log.Info($"{e.Message}\n{e.StackTrace}");
        }
    }

    /// <summary>The first call of a run moves the files of those before it on by one.</summary>
    public string Open()
    {
        lock (door)
        {
            if (Address != null) return Address;
            app.Files.Delete(AddressOf(Oldest));
            for (var n = Oldest - 1; n >= 0; n--)
            {
                if (app.Files.Exists(AddressOf(n))) app.Files.Move(AddressOf(n), AddressOf(n + 1));
            }
            return Address = AddressOf(0);
        }
    }

    string AddressOf(int run) => $"{app.Files.CachePath}/logs/log{run}.txt";
}
