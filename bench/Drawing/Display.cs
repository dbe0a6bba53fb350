using System.Diagnostics;

namespace Vorn.Bench;

/// <summary>The display of whoever runs this, or one that nobody sees when there is none.</summary>
sealed class Display : IDisposable
{
    readonly Process? screen;

    public Display()
    {
        Name = Environment.GetEnvironmentVariable("DISPLAY") ?? "";
        if (Name != "") return;
        // It writes the number of the first display that is free.
        var start = new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", "1280x800x24", "-nolisten", "tcp"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        screen = Process.Start(start)!;
        Name = ":" + screen.StandardOutput.ReadLine();
    }

    public string Name { get; }

    public void Dispose()
    {
        if (screen == null) return;
        screen.Kill();
        screen.WaitForExit();
        screen.Dispose();
    }
}
