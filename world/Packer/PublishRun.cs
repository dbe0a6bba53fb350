using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;

namespace Vorn.Packing;

/// <summary>With problems, nothing was published.</summary>
sealed record PublishResult(string Version, bool IsNew, IReadOnlyList<Problem> Problems);

/// <summary>
/// Brings a world up to date with its sources. "Content" becomes a version on the content server, "BuiltIn" what only a new
/// installation can change. "Earlier" says how the content was when the package was made, so that a first start has something
/// to fetch. The folder of a world holds "content" for the server, "package" for the player, and the publisher's key, which
/// belongs to neither.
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
        (this.sources, this.world) = (sources, world);
        key = PublisherKey.Open(Path.Combine(world, "publisher.pem"));
        versions = new Versions(Path.Combine(world, "content", "android"), key, time);
        // Names and keys are those that the deployment's settings say, so the game's own code must find them.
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
        foreach (var part in new[] { "Content", "BuiltIn", "Earlier" })
        {
            if (!Directory.Exists(Path.Combine(sources, part))) continue;
            problems.AddRange(PackRun.Run(Path.Combine(sources, part), Path.Combine(world, "packed", part)).Problems);
        }
        if (problems.Count > 0) return new PublishResult("", false, problems);
        using var run = new PublishRun(sources, world, time);
        return run.Publish();
    }

    public void Dispose()
    {
        app.Dispose();
        Shared.Forget();
        key.Dispose();
    }

    PublishResult Publish()
    {
        var late = ReadLatePaths();
        var files = Tree.Files(Path.Combine(Packed, "Content"))
            .Select(file => StoredFile.Make(file.Name, File.ReadAllBytes(file.Path), Array.Exists(late, file.Name.StartsWith)))
            .OrderBy(static file => file.Name, StringComparer.Ordinal).ToList();
        var isInstalledAnew = Install(files);
        var (version, isNew) = versions.Add(files);
        return new PublishResult(version, isNew || isInstalledAnew, []);
    }

    /// <summary>The beginnings of the paths that a player can do without at first.</summary>
    string[] ReadLatePaths() => ReadPaths("Content", "optional.paths");

    string[] ReadPaths(string part, string name)
    {
        var list = Path.Combine(sources, part, name);
        return File.Exists(list) ? [.. File.ReadLines(list).Where(static line => line.Length > 0)] : [];
    }

    /// <summary>The content as it was: with other files in some places, and without those that came later.</summary>
    List<StoredFile> FindEarlier(List<StoredFile> files)
    {
        var earlier = Tree.Files(Path.Combine(Packed, "Earlier"))
            .Select(static file => StoredFile.Make(file.Name, File.ReadAllBytes(file.Path), false)).ToList();
        var later = ReadPaths("Earlier", "later.paths");
        var missing = Tree.Files(Path.Combine(Packed, "Content")).Where(file => Array.Exists(later, file.Name.StartsWith))
            .Select(static file => StoredFile.Make(file.Name, [], false));
        var changed = missing.Concat(earlier).Select(static file => file.Name).ToHashSet();
        var all = files.Where(file => !changed.Contains(file.Name)).Concat(earlier);
        return [.. all.OrderBy(static file => file.Name, StringComparer.Ordinal)];
    }

    /// <summary>The package stays as long as it can: players get newer content from the server.</summary>
    /// <returns>False when it has stayed.</returns>
    bool Install(List<StoredFile> newest)
    {
        var builtIn = Tree.Files(Path.Combine(Packed, "BuiltIn"))
            .ToDictionary(static file => file.Name, static file => File.ReadAllBytes(file.Path));
        builtIn[Deployment] = ReadDeployment();
        var stamp = StoredFile.Stamp(builtIn);
        var stampFile = Package + ".stamp";
        if (File.Exists(stampFile) && File.ReadAllText(stampFile) == stamp && Directory.Exists(Package)) return false;

        var files = FindEarlier(newest);
        var (version, _) = versions.Add(files);
        Tree.Replace(Package, folder =>
        {
            foreach (var (name, data) in builtIn) Tree.Write(folder, $"assets/Resources/{name}", data);
            foreach (var file in files.Where(static file => !file.IsOptional))
            {
                Tree.Write(folder, $"assets/{(file.IsScript ? "Resources" : "res")}/{file.Name}", file.Data);
            }
            foreach (var list in new[] { ResFileManager.infoName, SignedList.FileName })
            {
                Tree.Write(folder, $"assets/res/{list}", versions.ReadList(version, list));
            }
            Tree.Write(folder, $"assets/res/{ResFileManager.opinfoName}", Versions.MakeList(version, new(), new()));
        });
        File.WriteAllText(stampFile, stamp);
        return true;
    }

    /// <summary>The settings of the sources, with the key that this world signs with.</summary>
    byte[] ReadDeployment()
    {
        var file = Path.Combine(Packed, "BuiltIn", Deployment);
        var settings = File.Exists(file) ? JsonNode.Parse(File.ReadAllBytes(file))!.AsObject() : [];
        settings[nameof(Core.Deployment.PublisherKey)] = key.Public;
        return Encoding.UTF8.GetBytes(settings.ToJsonString(new JsonSerializerOptions { WriteIndented = true }));
    }
}
