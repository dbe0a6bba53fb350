/*
 * Brings an installation into a bad state through altered responses, damaged files or an
 * interrupted update, then checks what the game loads. The disk carries its state from one GameRun
 * to the next within a test, while the network handler is chosen for each run. Most tests end in
 * AssertHonestStartLoads or AssertLoads, which compare a script, a table and the installed version
 * with what was published.
 */
using System.Text;
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Update.Tests;

/// <summary>Whatever happened before, after an honest start the game loads exactly the files on the signed list.</summary>
public sealed class RecoveryTests : IAsyncLifetime
{
    const string Script = "Content/lua/main.lua", Table = "Content/exlfile/items.file.bytes", Song = "late/song.txt";

    /// <summary>
    /// xUnit creates an instance for each test case, so each begins with a new disk and its own
    /// world.
    /// </summary>
    readonly FaultyDisk disk = new();
    PublishedWorld world = null!;
    string first = "";

    IFileStore Store => disk;

    public async ValueTask InitializeAsync()
    {
        world = await PublishedWorld.Start();
        // Start doesn't return the name of the version it published, so publishing the unchanged
        // sources supplies one.
        first = world.Publish();
    }

    public ValueTask DisposeAsync() => world.DisposeAsync();

    [Fact]
    public void Old_version_served_under_the_new_labels_is_replaced()
    {
        var second = Publish("return 2", "axe");
        var third = Publish("return 3", "bow");
        // The entries remain those of the third version, but the name is the second's. A game that
        // trusted the name would fetch old files for new entries.
        var labels = Encoding.UTF8.GetString(world.ReadStored(third, "info.txt")!).Replace(third, second);
        var attacker = new TamperingHandler((path, body) => path switch
        {
            "/" => EditResponse(body, response =>
            {
                response["data"] = labels;
                response["opurl"] = ((string)response["opurl"]!).Replace(third, second);
            }),
            _ => path.EndsWith("/info.txt") ? new ByteArrayContent([]) : null,
        });
        // The update must not complete. The disk is kept as it is, so the honest start has to cope
        // with whatever this run left.
        using (var game = new GameRun(world, disk, () => attacker)) Assert.False(game.Update());

        AssertHonestStartLoads(third, "return 3", "bow");
    }

    [Fact]
    public void File_reverted_to_the_package_is_dropped_without_a_change_line()
    {
        AssertHonestStartLoads(Publish("return 2", "axe"), "return 2", "axe");
        // Goes back to the contents that Start published, so the copies downloaded for the second
        // version are now out of date.
        var third = Publish("return 1", "sword");

        // The answer names the third version but lists no changes, so the game can't learn from it
        // that the old downloads must go.
        using var game = new GameRun(world, disk, () => WithChangeLines(third, ""));
        game.AssertUpdates();
        AssertLoads(game, third, "return 1", "sword");
    }

    [Theory]
    [InlineData("/signed.txt")]
    [InlineData($"/{Song}")]
    [InlineData("late\\song.txt")]
    public void Change_line_cannot_delete_a_file_under_another_spelling(string name)
    {
        world.Write($"Content/{Song}", "la");
        var second = world.Publish();
        // Also fetches the optional song, so that there is a file to lose.
        AssertHonestStartLoads(second, "return 1", "sword");

        // Entries after the "-" line ask for deletion. The version is the installed one, so the
        // odd spelling is the only thing the game has to act on.
        using var game = new GameRun(world, disk, () => WithChangeLines(second, $"-\r\n{name} 1 1\r\n"));
        Assert.True(game.Update());
        Assert.True(disk.Exists($"res/{Song}"));
        AssertLoads(game, second, "return 1", "sword");
    }

    /// <summary>Replaces each file of the download folder in turn: the lists, a script, a table and an optional file.</summary>
    [Theory]
    [InlineData("older")]
    [InlineData("truncated")]
    [InlineData("missing")]
    public void Changed_download_is_fetched_again(string damage)
    {
        world.Write($"Content/{Song}", "la");
        var second = Publish("return 2", "axe");
        AssertHonestStartLoads(second, "return 2", "axe");
        foreach (var path in disk.List("res"))
        {
            // The start at the end of each round repairs the folder, so only one file is damaged
            // at a time.
            if (damage == "missing") disk.Delete(path);
            else if (damage == "truncated") Store.Write(path, disk.Read(path).AsSpan(0, disk.Read(path)!.Length / 2));
            else Store.Write(path, world.ReadStored(first, path["res/".Length..]) ?? [1]);
            AssertHonestStartLoads(second, "return 2", "axe");
        }
    }

    [Fact]
    public void Table_swapped_while_the_game_runs_is_fetched_again()
    {
        Publish("return 1", "axe");
        using var game = new GameRun(world, disk, () => new CachingHandler());
        game.AssertUpdates();
        // The swap comes after the update, and no other update follows. Loading the table must
        // itself notice the change and fetch the right content.
        Store.Write($"res/{TableName}", world.ReadStored(first, TableName));
        Assert.Equal("axe", game.LoadTable("items"));
    }

    [Fact]
    public void Damaged_package_files_are_replaced_by_one_download()
    {
        File.WriteAllText(Path.Combine(world.Package, "assets/res", TableName), "damaged");
        // Only scripts directly in the lua folder are deleted; GetFiles doesn't descend into
        // lua/ui.
        foreach (var script in Directory.GetFiles(Path.Combine(world.Package, "assets/Resources/lua"))) File.Delete(script);
        AssertHonestStartLoads(first, "return 1", "sword");

        var network = new CachingHandler();
        using var game = new GameRun(world, disk, () => network);
        game.AssertUpdates();
        AssertLoads(game, first, "return 1", "sword");
        // The second start has an empty cache, so any repeated download would show here. The
        // replacements must therefore have been kept. A path without "/res/" is recorded whole,
        // hence "/".
        Assert.Equal(["/", "signed.txt"], network.Requested.Distinct());
    }

    [Fact]
    public void Staged_file_of_an_interrupted_update_is_verified()
    {
        var second = Publish("return 2", "axe");
        // Empty scripts keep the update from finishing, while the table can still be downloaded
        // and staged.
        var withholder = new TamperingHandler((path, _) => path.Contains("/lua/") ? new ByteArrayContent([]) : null);
        using (var game = new GameRun(world, disk, () => withholder))
        {
            Assert.False(game.Update());
        }
        // Confirms that the table was staged; otherwise the swap below would test nothing.
        Assert.True(disk.Exists($"resHot/{TableName}"));
        Store.Write($"resHot/{TableName}", world.ReadStored(first, TableName));

        AssertHonestStartLoads(second, "return 2", "axe");
    }

    [Fact]
    public void Files_that_the_version_dropped_or_replaced_are_not_loaded()
    {
        world.Write($"Content/{Song}", "la");
        AssertHonestStartLoads(world.Publish(), "return 1", "sword");
        world.Write($"Content/{Song}", "lu");
        world.Delete("Content/lua/ui/view.lua");
        world.Publish();

        using var game = new GameRun(world, disk, () => new CachingHandler());
        game.AssertUpdates();
        Assert.Null(game.RunScript("lua/ui/view"));
        // The update removes the outdated song but doesn't bring the new one, which arrives only
        // with FetchOptional.
        Assert.False(disk.Exists($"res/{Song}"));
        game.FetchOptional();
        Assert.Equal("lu"u8, disk.Read($"res/{Song}")!);
    }

    /// <summary>
    /// Read from the published list rather than built from Table. Single fails unless exactly one
    /// required file ends in .bytes. The tests also use this name for later versions, so it must
    /// stay the same when the content changes.
    /// </summary>
    string TableName => world.RequiredFiles(first).Single(name => name.EndsWith(".bytes"));

    string Publish(string script, string table)
    {
        world.Write(Script, script);
        world.Write(Table, table);
        return world.Publish();
    }

    /// <summary>
    /// A new handler for each start keeps answers of earlier runs out. Optional files are fetched
    /// before the check, so their content is compared as well.
    /// </summary>
    void AssertHonestStartLoads(string version, string script, string table)
    {
        using var game = new GameRun(world, disk, () => new CachingHandler());
        game.AssertUpdates();
        game.FetchOptional();
        AssertLoads(game, version, script, table);
        Assert.Empty(game.Errors);
    }

    void AssertLoads(GameRun game, string version, string script, string table)
    {
        Assert.Equal((script, table), (game.RunScript("lua/main"), game.LoadTable("items")));
        Assert.Equal(version, game.VerifyInstalledVersion(world));
    }

    /// <summary>
    /// Rewrites only the answer to "/"; null leaves other responses as they are. The given lines
    /// take the place of the server's list of changes, and an empty string means that none are
    /// announced.
    /// </summary>
    static TamperingHandler WithChangeLines(string version, string lines) => new((path, body) =>
        path == "/" ? EditResponse(body, response => response["data"] = $"{version}\r\n000000000000\r\n{lines}") : null);

    static ByteArrayContent EditResponse(byte[] body, Action<JsonNode> change) => new(TamperingHandler.EditJson(body, change));
}
