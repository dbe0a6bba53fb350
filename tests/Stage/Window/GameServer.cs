using System.Diagnostics;

namespace Vorn.World.Tests;

/// <summary>Runs the sample server as a child process, on free ports and with its own data folder.</summary>
sealed class GameServer : IDisposable
{
    readonly Process process;

    /// <param name="program">By default the server that is built next to the tests, in the same configuration.</param>
    public GameServer(string folder, string? program = null, bool withTutorial = false)
    {
        var here = new DirectoryInfo(AppContext.BaseDirectory);
        program ??= Path.Combine(here.Parent!.Parent!.FullName, "Vorn.Server", here.Name, "vorn-server");
        string[] arguments =
        [
            "--data", folder, "--world", SampleWorld.WorldFile, "--content", SampleWorld.Content,
            "--tutorial", withTutorial ? "on" : "off",
        ];
        process = Process.Start(new ProcessStartInfo(program, arguments)
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        process.ErrorDataReceived += (_, line) => Log += line.Data + "\n";
        process.BeginErrorReadLine();
        // "ready game=1234 web=5678"
        var ports = process.StandardOutput.ReadLine()!.Split(' ', '=');
        Address = $"127.0.0.1:{ports[2]}";
        Package = SampleWorld.InstallPackage(folder, $"http://127.0.0.1:{ports[4]}");
    }

    public string Address { get; }

    /// <summary>The folder of a client package that is pointed at this server.</summary>
    public string Package { get; }

    public string Log { get; private set; } = "";

    /// <summary>The server exits when its standard input is closed.</summary>
    public void Dispose()
    {
        process.StandardInput.Close();
        process.WaitForExit();
        process.Dispose();
    }
}
