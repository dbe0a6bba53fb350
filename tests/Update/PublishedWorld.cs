/*
 * Keeps a temporary folder with the editable sources, the published world and the server's own
 * folder. Start writes a small set of sources, publishes them and only then starts the server on
 * the published content. Later calls of Write and Delete touch only the sources, so a game can't
 * see them before Publish. Disposal stops the server before it deletes the folder.
 */
using System.Text;
using Vorn.Packing;
using Vorn.Server;

namespace Vorn.Update.Tests;

/// <summary>Editable content sources, and a server that serves the versions published from them.</summary>
sealed class PublishedWorld : IAsyncDisposable
{
    const string RequestKey = "abcdefghijklmnopqrstu";

    readonly string root = Directory.CreateTempSubdirectory("vorn-update-").FullName;
    GameServer? server;

    public PublishedWorld()
    {
        // The same key goes into the published sources and the server's folder, so that the two
        // sides agree.
        Write("BuiltIn/deployment.file.json", $$"""{ "RequestKey": "{{RequestKey}}" }""");
        Directory.CreateDirectory(Path("server"));
        File.WriteAllText(Path("server/web-key"), RequestKey);
    }

    /// <summary>
    /// Usable only once Start has created the server, as the port comes from it.
    /// </summary>
    public string Address => $"http://127.0.0.1:{server!.WebPort}";

    public string Package => Path("world/package");

    public static async Task<PublishedWorld> Start()
    {
        var world = new PublishedWorld();
        world.Write("Content/lua/main.lua", "return 1");
        world.Write("Content/lua/ui/view.lua", "return 'view'");
        world.Write("Content/exlfile/items.file.bytes", "sword");
        world.Write("Content/notes/a.txt", "first");
        // Makes files under late/ optional: they are stored apart and fetched separately from the
        // required ones.
        world.Write("Content/optional.paths", "late/");
        world.Publish();
        var settings = new Settings { Folder = world.Path("server"), Content = world.Path("world/content") };
        world.server = new GameServer(settings, TimeProvider.System, new Random(1), _ => { });
        await world.server.Start();
        return world;
    }

    public void Write(string path, string text)
    {
        var file = Path($"sources/{path}");
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    /// <summary>
    /// Deleting a file that doesn't exist does nothing, but a missing folder throws.
    /// </summary>
    public void Delete(string path) => File.Delete(Path($"sources/{path}"));

    /// <summary>Publishes the sources and returns the newest version.</summary>
    public string Publish()
    {
        // Each run sees the same time, so the clock can't tell two versions apart.
        var result = PublishRun.Run(Path("sources"), Path("world"), new StoppedClock());
        Assert.Empty(result.Problems);
        return result.Version;
    }

    /// <summary>Returns a file as stored on the content server, or null if the version doesn't have it.</summary>
    public byte[]? ReadStored(string version, string name)
    {
        // A version keeps required files under "hot" and optional ones under "optional", so both
        // are tried, in that order.
        var candidates = new[] { "hot", "optional" }.Select(part => Path($"world/content/android/{version}/{part}/res/{name}"));
        return candidates.FirstOrDefault(File.Exists) is { } file ? File.ReadAllBytes(file) : null;
    }

    /// <summary>
    /// Takes the text before the first space, so "a.txt 12 34" gives "a.txt". Lines without a space
    /// aren't file entries and are skipped.
    /// </summary>
    public IEnumerable<string> RequiredFiles(string version) =>
        Encoding.UTF8.GetString(ReadStored(version, "info.txt")!).Split('\n').Where(line => line.Contains(' '))
            .Select(line => line.Split(' ')[0]);

    public async ValueTask DisposeAsync()
    {
        if (server != null) await server.DisposeAsync();
        Directory.Delete(root, recursive: true);
    }

    /// <summary>
    /// Hides System.IO.Path inside this class, which is why the framework's class is written out in
    /// full.
    /// </summary>
    string Path(string name) => System.IO.Path.Combine(root, name);

    /// <summary>Frozen, to check that versions published within the same second get distinct names.</summary>
    sealed class StoppedClock : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => new(2026, 1, 2, 3, 4, 5, default);
    }
}
