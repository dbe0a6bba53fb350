using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;

namespace Vorn.Packing;

/// <summary>The outcome of publishing. If there are problems, nothing was published.</summary>
sealed record PublishResult(string Version, bool IsNew, IReadOnlyList<Problem> Problems);

/// <summary>
/// Publishes a world from three source folders. "Content" becomes a version on the content server. "BuiltIn" goes into the
/// package and changes only with a new installation. "Earlier" overrides content in the package with older files, so that the
/// first start has something to download. The world folder receives "content" for the server, "package" for the client, and
/// the publisher's key and the game server's world file, which must ship with neither.
/// </summary>
sealed class PublishRun : IDisposable
{
    const string Deployment = "deployment.json";

    readonly string sources, world;
    readonly PublisherKey key;
    readonly Versions versions;
    readonly App app;

    PublishRun(string sources, string world, TimeProvider time)
    {
        this.sources = sources;
        this.world = world;
        key = PublisherKey.Open(Path.Combine(world, "publisher.pem"));
        versions = new Versions(Path.Combine(world, "content", "android"), key, time);
        // File names and encryption keys depend on the deployment settings, so run the game's own code with those settings.
        var package = new MemoryFiles("/package");
        package.Put($"assets/Resources/{Deployment}", ReadDeployment());
        Shared.Forget();
        app = new App(new AppSetup { Package = package });
    }

    string Packed => Path.Combine(world, "packed");

    string Package => Path.Combine(world, "package");

    public static PublishResult Run(string sources, string world, TimeProvider time)
    {
        var problems = new List<Problem>();
        Pack("Content");
        Pack("BuiltIn");
        // A script in "Earlier" may require one in "Content", which is not packed yet if it has a problem.
        if (problems.Count == 0) Pack("Earlier", overridden: Path.Combine(world, "packed", "Content"));
        if (problems.Count > 0) return new PublishResult("", false, problems);
        using var run = new PublishRun(sources, world, time);
        return run.Publish();

        void Pack(string part, string? overridden = null)
        {
            var folder = Path.Combine(sources, part);
            if (!Directory.Exists(folder)) return;
            problems.AddRange(PackRun.Run(folder, Path.Combine(world, "packed", part), overridden).Problems);
        }
    }

    public void Dispose()
    {
        app.Dispose();
        Shared.Forget();
        key.Dispose();
    }

    PublishResult Publish()
    {
        // The game can start without these files, and downloads them in the background.
        var optional = ReadPaths("Content", "optional.paths");
        var content = Path.Combine(Packed, "Content");
        WorldFileWriter.Write(content, Path.Combine(world, WorldFileWriter.Name));
        var files = FileTree.Files(content).Where(static file => !WorldFileWriter.IsForServerOnly(file.Name))
            .Select(file => StoredFile.Make(file.Name, File.ReadAllBytes(file.Path), optional.Any(file.Name.StartsWith)))
            .Append(StoredFile.Make(
                "pb/messages.pb", File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "messages.pb")), false))
            .OrderBy(static file => file.Name, StringComparer.Ordinal).ToList();
        var packageChanged = UpdatePackage(files);
        var (version, isNew) = versions.Add(files);
        return new PublishResult(version, isNew || packageChanged, []);
    }

    /// <summary>Returns the path prefixes that a list file contains; none if there is no such file.</summary>
    string[] ReadPaths(string part, string name)
    {
        var list = Path.Combine(sources, part, name);
        return File.Exists(list) ? [.. File.ReadLines(list).Where(static line => line.Length > 0)] : [];
    }

    /// <summary>Returns the package's content: "Earlier" overrides applied, and the files in later.paths left out.</summary>
    List<StoredFile> FindEarlier(List<StoredFile> files)
    {
        var earlier = FileTree.Files(Path.Combine(Packed, "Earlier"))
            .Select(static file => StoredFile.Make(file.Name, File.ReadAllBytes(file.Path), false)).ToList();
        var later = ReadPaths("Earlier", "later.paths");
        var missing = FileTree.Files(Path.Combine(Packed, "Content")).Where(file => Array.Exists(later, file.Name.StartsWith))
            .Select(static file => StoredFile.Make(file.Name, [], false));
        var changed = missing.Concat(earlier).Select(static file => file.Name).ToHashSet();
        var all = files.Where(file => !changed.Contains(file.Name)).Concat(earlier);
        return [.. all.OrderBy(static file => file.Name, StringComparer.Ordinal)];
    }

    /// <summary>Rebuilds the package only if the built-in files changed; other content reaches clients as an update.</summary>
    /// <returns>True if the package was rebuilt.</returns>
    bool UpdatePackage(List<StoredFile> newest)
    {
        var builtIn = FileTree.Files(Path.Combine(Packed, "BuiltIn"))
            .ToDictionary(static file => file.Name, static file => File.ReadAllBytes(file.Path));
        builtIn[Deployment] = ReadDeployment();
        var stamp = StoredFile.Stamp(builtIn);
        var stampFile = Package + ".stamp";
        if (File.Exists(stampFile) && File.ReadAllText(stampFile) == stamp && Directory.Exists(Package)) return false;

        var files = FindEarlier(newest);
        var (version, _) = versions.Add(files);
        FileTree.Replace(Package, folder =>
        {
            foreach (var (name, data) in builtIn) FileTree.Write(folder, $"assets/Resources/{name}", data);
            foreach (var file in files.Where(static file => !file.IsOptional))
            {
                FileTree.Write(folder, $"assets/{(file.IsScript ? "Resources" : "res")}/{file.Name}", file.Data);
            }
            foreach (var list in new[] { ResFileManager.infoName, SignedList.FileName })
            {
                FileTree.Write(folder, $"assets/res/{list}", versions.ReadList(version, list));
            }
            FileTree.Write(folder, $"assets/res/{ResFileManager.opinfoName}", Versions.MakeList(version, new(), new()));
        });
        FileTree.ReplaceFile(stampFile, Encoding.UTF8.GetBytes(stamp));
        return true;
    }

    /// <summary>Returns the deployment settings with this world's public key added.</summary>
    byte[] ReadDeployment()
    {
        var file = Path.Combine(Packed, "BuiltIn", Deployment);
        var settings = File.Exists(file) ? JsonNode.Parse(File.ReadAllBytes(file))!.AsObject() : [];
        settings[nameof(Core.Deployment.PublisherKey)] = key.Public;
        return Encoding.UTF8.GetBytes(settings.ToJsonString(new JsonSerializerOptions { WriteIndented = true }));
    }
}
