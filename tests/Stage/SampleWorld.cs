using Vorn.Packing;

namespace Vorn.World.Tests;

/// <summary>The sample world, published once per process. Nothing writes to it afterwards, so tests can share it.</summary>
static class SampleWorld
{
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
        var key = File.ReadAllText(Path.Combine(serverData, "web-key"));
        var publisher = File.ReadAllText(Path.Combine(folder.Value, "publisher.pub"));
        File.WriteAllText(
            Path.Combine(copy, "assets", "Resources", "deployment.json"),
            $$"""{ "ApiHost": "{{apiHost}}", "RequestKey": "{{key}}", "PublisherKey": "{{publisher}}" }""");
        return copy;
    }

    /// <summary>Publishes a first version. Packed assets are kept between runs, so only changed sources are repacked.</summary>
    static string Publish()
    {
        var world = Path.Combine(Root, "out", "test-world");
        foreach (var part in new[] { "content", "package" })
        {
            if (Directory.Exists(Path.Combine(world, part))) Directory.Delete(Path.Combine(world, part), recursive: true);
        }
        Assert.Empty(PublishRun.Run(Path.Combine(Root, "world"), world, TimeProvider.System).Problems);
        return world;
    }
}
