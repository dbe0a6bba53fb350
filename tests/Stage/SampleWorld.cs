using System.Text.Json;
using Vorn.Packing;

namespace Vorn.World.Tests;

/// <summary>The sample world, published once per process. Nothing writes to it afterwards, so tests can share it.</summary>
static class SampleWorld
{
    /// <summary>In seconds. A script call may have to wait for a garbage collection of all the worlds in the process.</summary>
    const float ScriptTimeout = 60;

    static readonly Lazy<string> folder = new(Publish);

    /// <summary>The root of the repository.</summary>
    public static string Root
    {
        get
        {
            var root = new DirectoryInfo(AppContext.BaseDirectory);
            while (!File.Exists(Path.Combine(root.FullName, "Vorn.slnx"))) root = root.Parent!;
            return root.FullName;
        }
    }

    /// <summary>The server's world file.</summary>
    public static string WorldFile => Path.Combine(folder.Value, "world.zip");

    /// <summary>The versions that the content server offers.</summary>
    public static string Content => Path.Combine(folder.Value, "content");

    /// <summary>Copies the client's package into a server's data folder, and points it at that server.</summary>
    /// <returns>The folder of the copy.</returns>
    public static string InstallPackage(string serverData, string apiHost)
    {
        var (original, copy) = (Path.Combine(folder.Value, "package"), Path.Combine(serverData, "package"));
        foreach (var file in Directory.EnumerateFiles(original, "*", SearchOption.AllDirectories))
        {
            var target = Path.Combine(copy, Path.GetRelativePath(original, file));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(file, target, overwrite: true);
        }
        var deployment = new
        {
            ApiHost = apiHost,
            RequestKey = File.ReadAllText(Path.Combine(serverData, "web-key")),
            PublisherKey = File.ReadAllText(Path.Combine(folder.Value, "publisher.pub")),
            LongestScriptCall = ScriptTimeout,
            LongestScriptStart = ScriptTimeout,
        };
        File.WriteAllText(Path.Combine(copy, "assets", "Resources", "deployment.json"), JsonSerializer.Serialize(deployment));
        return copy;
    }

    /// <summary>
    /// Publishes a first version. Packed assets are kept between runs, so only changed sources are repacked. Processes take
    /// turns at that, and each moves the result into a folder of its own.
    /// </summary>
    static string Publish()
    {
        var shared = Directory.CreateDirectory(Path.Combine(Root, "out", "test-world")).FullName;
        var own = Path.Combine(shared, $"process-{Environment.ProcessId}");
        using var turn = WaitForLock(Path.Combine(shared, "lock"));
        // An interrupted run may have left these.
        foreach (var stale in new[] { own, Path.Combine(shared, "content"), Path.Combine(shared, "package") })
        {
            if (Directory.Exists(stale)) Directory.Delete(stale, recursive: true);
        }
        Assert.Empty(PublishRun.Run(Path.Combine(Root, "world"), shared, TimeProvider.System).Problems);
        Directory.CreateDirectory(own);
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(own, recursive: true);
        foreach (var part in new[] { "content", "package" }) Directory.Move(Path.Combine(shared, part), Path.Combine(own, part));
        foreach (var file in new[] { "world.zip", "publisher.pub" })
        {
            File.Copy(Path.Combine(shared, file), Path.Combine(own, file));
        }
        return own;
    }

    static FileStream WaitForLock(string path)
    {
        while (true)
        {
            try
            {
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (File.Exists(path))
            {
                Thread.Sleep(200);
            }
        }
    }
}
