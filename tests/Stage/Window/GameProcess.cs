using System.Diagnostics;

namespace Vorn.World.Tests;

/// <summary>Runs a published game as a child process, on the display of an <see cref="InputDriver"/>.</summary>
sealed class GameProcess : IDisposable
{
    readonly Process process;
    readonly string logFile;

    public GameProcess(string program, string home, GameServer server, InputDriver input)
    {
        logFile = Path.Combine(home, "game.log");
        string[] arguments = ["--package", server.Package, "--home", home, "--size", input.Size, "--servers-here"];
        process = Process.Start(new ProcessStartInfo(program, arguments)
        {
            Environment = { ["DISPLAY"] = input.Display, ["SDL_VIDEO_DRIVER"] = "x11", ["SDL_AUDIO_DRIVER"] = "dummy" },
        })!;
    }

    public bool HasExited => process.HasExited;

    /// <summary>The lines so far. Each entry starts with its kind, such as "Error: ".</summary>
    public string[] ReadLog()
    {
        if (!File.Exists(logFile)) return [];
        using var reader = new StreamReader(new FileStream(logFile, FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
        return reader.ReadToEnd().Split('\n');
    }

    public void Dispose()
    {
        process.Kill(entireProcessTree: true);
        process.WaitForExit();
        process.Dispose();
    }
}
