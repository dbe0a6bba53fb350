using System.Diagnostics;

namespace Vorn.World.Tests;

/// <summary>The sample server, with free ports and a folder of its own.</summary>
sealed class GameServer : IDisposable
{
    readonly Process process;

    /// <param name="world">What was published.</param>
    public GameServer(string folder, string world)
    {
        // Built beside the tests, with the same configuration.
        var here = new DirectoryInfo(AppContext.BaseDirectory);
        var program = Path.Combine(here.Parent!.Parent!.FullName, "Vorn.Server", here.Name, "vorn-server");
        process = Process.Start(new ProcessStartInfo(program, ["--data", folder, "--content", Path.Combine(world, "content")])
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
        var key = File.ReadAllText(Path.Combine(folder, "web-key"));
        var publisher = File.ReadAllText(Path.Combine(world, "publisher.pub"));
        Deployment = $$"""
            { "ApiHost": "http://127.0.0.1:{{ports[4]}}", "RequestKey": "{{key}}", "PublisherKey": "{{publisher}}" }
            """;
    }

    public string Address { get; }

    /// <summary>What the client's package says of it.</summary>
    public string Deployment { get; }

    public string Log { get; private set; } = "";

    /// <summary>It ends by itself when its input does.</summary>
    public void Dispose()
    {
        process.StandardInput.Close();
        process.WaitForExit();
        process.Dispose();
    }
}
