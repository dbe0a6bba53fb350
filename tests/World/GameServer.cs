using System.Diagnostics;

namespace Vorn.World.Tests;

/// <summary>Runs the sample server as a child process, on free ports and with its own data folder.</summary>
sealed class GameServer : IDisposable
{
    readonly Process process;

    /// <param name="world">The folder of the published world.</param>
    public GameServer(string folder, string world)
    {
        // The server is built next to the tests, in the same configuration.
        var here = new DirectoryInfo(AppContext.BaseDirectory);
        var program = Path.Combine(here.Parent!.Parent!.FullName, "Vorn.Server", here.Name, "vorn-server");
        string[] arguments =
            ["--data", folder, "--world", Path.Combine(world, "world.zip"), "--content", Path.Combine(world, "content")];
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
        Deployment = DeploymentFor($"http://127.0.0.1:{ports[4]}", folder, world);
    }

    public string Address { get; }

    /// <summary>The deployment.json that points a client at this server.</summary>
    public string Deployment { get; }

    public string Log { get; private set; } = "";

    /// <param name="folder">The server's data folder.</param>
    public static string DeploymentFor(string apiHost, string folder, string world)
    {
        var key = File.ReadAllText(Path.Combine(folder, "web-key"));
        var publisher = File.ReadAllText(Path.Combine(world, "publisher.pub"));
        return $$"""{ "ApiHost": "{{apiHost}}", "RequestKey": "{{key}}", "PublisherKey": "{{publisher}}" }""";
    }

    /// <summary>The server exits when its standard input is closed.</summary>
    public void Dispose()
    {
        process.StandardInput.Close();
        process.WaitForExit();
        process.Dispose();
    }
}
