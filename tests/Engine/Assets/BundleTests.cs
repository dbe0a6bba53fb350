/*
 * Checks how bundles are opened, from bytes or from disk, and how their assets are loaded,
 * referenced, unloaded and rejected when corrupt. Write builds the bytes of a bundle and Open
 * hands them to the stage, while the Link asset type stands for any asset that refers to another.
 * The stage's persistent files lie in a temporary folder, which Dispose deletes after the stage.
 * Bad input must give null and a log line, never an exception, so the tests count the lines in the
 * stage's log.
 */
using System.Text;

namespace Vorn.Engine.Tests;

public sealed class BundleTests : IDisposable
{
    readonly Stage stage;
    readonly string folder = Directory.CreateTempSubdirectory("vorn-bundles-").FullName;

    /// <summary>
    /// Field initialisers run before the constructor body, so the folder already exists when the
    /// stage is set up to use it.
    /// </summary>
    public BundleTests() => stage = new Stage(change: setup => setup with { Persistent = new DiskFiles(folder) });

    public void Dispose()
    {
        stage.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>References another asset, as a material references its textures.</summary>
    sealed class Link(EngineObject? to) : Asset
    {
        /// <summary>
        /// Null when the reference did not resolve.
        /// </summary>
        public EngineObject? To { get; } = to;
    }

    void AddLinks() => stage.App.Bundles.Types.Add("link", ReadLink);

    /// <summary>
    /// The asset's bytes are the reference itself, such as "cloth" or "cloth#blue". Find runs while
    /// the link is being loaded, so loading one link also loads its target, and a ring of links
    /// leads back to an asset that is still loading.
    /// </summary>
    static Link ReadLink(AssetInput input) => new(input.Find(Encoding.UTF8.GetString(input.Read()), typeof(Asset)));

    /// <summary>
    /// Null if the bundle is refused. Tests that need an open bundle assert otherwise with "!".
    /// </summary>
    Bundle? Open(string id, params (string Name, string Type, string Text)[] assets) =>
        stage.App.Bundles.Open(Write(id, assets), id);

    static byte[] Write(string id, params (string Name, string Type, string Text)[] assets)
    {
        var writer = new BundleWriter(id);
        foreach (var (name, type, text) in assets) writer.Add(name, type, Encoding.UTF8.GetBytes(text));
        return writer.ToArray();
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(16, false)]
    [InlineData(0, true)]
    [InlineData(16, true)]
    public void Assets_round_trip_through_a_bundle(int skip, bool fromFile)
    {
        // Puts zero bytes in front of the bundle, so positions inside it must be counted from skip
        // and not from the start of the file.
        byte[] file = [.. new byte[skip], .. Write("tips", ("hot_tip", "data", "多喝热水"), ("a/b.txt", "data", ""))];
        var path = Path.Combine(folder, "tips.bndl");
        File.WriteAllBytes(path, file);
        var bundle = fromFile ? stage.App.Bundles.Open(path, skip)! : stage.App.Bundles.Open(file, "tips", skip)!;

        Assert.Equal(["hot_tip", "a/b.txt"], bundle.Names);
        var tip = Assert.IsType<DataFile>(bundle.Load("hot_tip"));
        Assert.Equal(("hot_tip", "多喝热水"), (tip.Name, tip.Text));
        Assert.Equal([tip, bundle.Load("a/b.txt")!], bundle.LoadAll());
        // The bundle keeps the full key "a/b.txt", but the asset's own name loses the folder and
        // the extension.
        Assert.Equal("b", ((DataFile)bundle.LoadAll()[1]).Name);
        // Names are case-sensitive.
        Assert.Null(bundle.Load("Hot_tip"));
        Assert.Empty(stage.Lines);
    }

    [Fact]
    public void References_resolve_only_into_open_bundles()
    {
        AddLinks();
        var cloth = Open("cloth", ("red", "data", ""), ("blue", "data", ""))!;
        var coat = Open("coat", ("first", "link", "cloth"), ("named", "link", "cloth#blue"), ("lost", "link", "cloth#green"))!;
        // A bare bundle id takes the first fitting asset, "red", and "#blue" picks one by name.
        // The missing "green" gives null without a log line.
        Assert.Equal(["red", "blue", null], coat.LoadAll().Select(link => (((Link)link).To as Asset)?.Name));
        cloth.Unload();
        Assert.Null(((Link)Open("hat", ("hat", "link", "cloth"))!.LoadAll()[0]).To);
        // The coat bundle is open but holds only links, so there is no DataFile to find.
        Assert.Null(stage.App.Bundles.Find("coat", typeof(DataFile)));
        Assert.Empty(stage.Lines);
    }

    [Fact]
    public void Reference_cycle_is_broken_with_null()
    {
        AddLinks();
        // Loading a starts loading b, whose reference leads back to the unfinished a and gets
        // null. So a points to b, and b to nothing.
        var ring = Open("ring", ("a", "link", "ring#b"), ("b", "link", "ring#a"))!;
        var a = (Link)ring.Load("a")!;
        Assert.Null(((Link)a.To!).To);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Loaded_assets_outlive_their_bundle_unless_unloaded_with_it(bool destroyTaken)
    {
        // A template and a data file cover both a scene object and a plain asset.
        var bundle = Open("props", ("lamp", "template", "{}"), ("tip", "data", ""))!;
        var taken = bundle.LoadAll();
        bundle.Unload(destroyTaken);
        Assert.Equal([!destroyTaken, !destroyTaken], taken.Select(thing => thing.Exists()));
        // The bundle can be reopened, and then returns new instances.
        Assert.NotSame(taken[0], Open("props", ("lamp", "template", "{}"))!.Load("lamp"));
    }

    [Fact]
    public void Destroyed_asset_is_reloaded()
    {
        var bundle = Open("tips", ("tip", "data", "x"))!;
        var first = (Asset)bundle.Load("tip")!;
        first.Destroy();
        // The bundle must not hand out the destroyed instance again, but read the asset anew.
        Assert.True(bundle.Load("tip").Exists());
    }

    [Fact]
    public void Corrupt_asset_does_not_affect_the_others()
    {
        // The type "sculpture" is not registered and "no mesh" is not valid mesh data. The two
        // failures are logged in bundle order, so 'bad' is the second line.
        var bundle = Open("mixed", ("odd", "sculpture", ""), ("bad", "mesh", "no mesh"), ("good", "data", ""))!;
        Assert.Equal(["good"], bundle.LoadAll().Select(asset => ((Asset)asset).Name));
        Assert.Equal(2, stage.Lines.Count);
        Assert.Contains("'bad' of bundle 'mixed'", stage.Lines[1].Text);
    }

    public static TheoryData<string, byte[]> BrokenFiles()
    {
        // The three bytes of data come last in the file, so dropping one byte cuts the data and
        // leaves the manifest whole.
        var whole = Write("x", ("a", "data", "abc"));
        // The edits rely on the header layout: the version is at byte 4 and the manifest length in
        // bytes 8 to 11, where four times 255 reads as -1. The overflow case uses the largest long
        // as offset, so adding the length of 9 wraps to a negative end that a plain comparison
        // with the file size would let through. The 100,000 open brackets must end in an error and
        // not in a stack overflow.
        return new()
        {
            { "empty", [] },
            { "text", Encoding.UTF8.GetBytes("<html>404 not found</html>") },
            { "newer version", [.. whole[..4], 9, .. whole[5..]] },
            { "negative manifest length", [.. whole[..8], 255, 255, 255, 255, .. whole[12..]] },
            { "manifest longer than the file", [.. whole[..8], 0, 0, 1, 0, .. whole[12..]] },
            { "cut off in the data", whole[..^1] },
            { "cut off in the manifest", whole[..40] },
            { "offset that overflows",
                WithManifest("""{"id":"x","assets":[{"name":"a","type":"b","offset":9223372036854775807,"length":9}]}""") },
            { "no id", WithManifest("""{"assets":[]}""") },
            { "null name", WithManifest("""{"id":"x","assets":[{"name":null,"type":"data","offset":0,"length":0}]}""") },
            { "nested without end", WithManifest(new string('[', 100_000)) },
        };
    }

    /// <summary>
    /// The JSON must be ASCII, because its count of characters is written as its length in bytes.
    /// No asset data follows the manifest.
    /// </summary>
    static byte[] WithManifest(string json)
    {
        var head = new byte[BundleFormat.HeaderLength];
        BundleFormat.WriteHeader(head, json.Length);
        return [.. head, .. Encoding.UTF8.GetBytes(json)];
    }

    [Theory]
    [MemberData(nameof(BrokenFiles))]
    public void Corrupt_bundle_returns_null_and_logs_once(string what, byte[] file)
    {
        // Three attempts, from bytes, from disk and from a missing path, must log one line each.
        // The first passes the case's name as the bundle's, which is how it gets into the message.
        Assert.Null(stage.App.Bundles.Open(file, what));
        var path = Path.Combine(folder, "broken");
        File.WriteAllBytes(path, file);
        Assert.Null(stage.App.Bundles.Open(path));
        Assert.Null(stage.App.Bundles.Open(path + " that is missing"));
        Assert.Equal(3, stage.Lines.Count);
        Assert.Contains(what, stage.Lines[0].Text);
    }

    [Fact]
    public void Fuzzed_bytes_load_or_fail_with_bounded_memory()
    {
        var mesh = MeshFormat.Write(new Mesh { Vertices = new System.Numerics.Vector3[3], Submeshes = { new[] { 0, 1, 2 } } });
        var writer = new BundleWriter("fuzz");
        writer.Add("mesh", "mesh", mesh);
        writer.Add("tree", "template", """{"rect":{"size":[1,2]},"Camera":{"near":3},"children":[{"name":"a"}]}"""u8.ToArray());
        // Refers to a mesh where a texture is expected, so a reference of the wrong type is
        // covered even when no byte has changed.
        writer.Add("sprite", "sprite", SpriteFormat.Write("fuzz#mesh", default, default, default));
        var whole = writer.ToArray();
        // A fixed seed repeats the same damage in every run, so a failing round can be reproduced
        // from its number.
        var random = new Random(20);
        for (var round = 0; round < 2_000; round++)
        {
            // Keeps between half and all of the file; the + 1 is needed because the upper bound is
            // exclusive. The range makes a copy, so the one to five changed bytes do not carry
            // over into the next round.
            var file = whole[..random.Next(whole.Length / 2, whole.Length + 1)];
            for (var change = random.Next(1, 6); change > 0; change--) file[random.Next(file.Length)] = (byte)random.Next(256);
            var before = GC.GetAllocatedBytesForCurrentThread();
            var bundle = stage.App.Bundles.Open(file, "fuzz");
            bundle?.LoadAll();
            // Frees the id "fuzz" and the loaded assets before the next round opens the bundle
            // again.
            bundle?.Unload(destroyLoaded: true);
            var bytes = GC.GetAllocatedBytesForCurrentThread() - before;
            // A damaged count must not be trusted as an allocation size. The counter covers only
            // this thread.
            Assert.True(bytes < 2_000_000, $"round {round} allocated {bytes} bytes");
        }
    }
}
