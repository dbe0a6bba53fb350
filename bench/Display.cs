using System.Diagnostics;

namespace Vorn.Bench;

/// <summary>The user's X display, or a new Xvfb display if DISPLAY is not set.</summary>
sealed class Display : IDisposable
{
    readonly Process? xvfb;

    public Display()
    {
        Name = Environment.GetEnvironmentVariable("DISPLAY") ?? "";
        if (Name != "") return;
        // With -displayfd, Xvfb picks a free display and prints its number.
        var start = new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", "1280x1280x24", "-nolisten", "tcp"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        xvfb = Process.Start(start)!;
        Name = ":" + xvfb.StandardOutput.ReadLine();
    }

    public string Name { get; }

    public void Dispose()
    {
        if (xvfb == null) return;
        xvfb.Kill();
        xvfb.WaitForExit();
        xvfb.Dispose();
    }
}
