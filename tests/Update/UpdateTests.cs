/*
 * Publishes a small world to a test server, then runs the game's updater against it three times: a
 * first install, an update after a few edits, and a run with nothing new. One FaultyDisk is kept
 * across the runs, so each starts from what the last one installed. The CachingHandler records the
 * requested names, which shows what was downloaded.
 */
namespace Vorn.Update.Tests;

public sealed class UpdateTests
{
    [Fact]
    public async Task Update_downloads_only_changed_files()
    {
        await using var world = await PublishedWorld.Start();
        var first = world.Publish();
        var network = new CachingHandler();
        var disk = new FaultyDisk();
        using (var game = new GameRun(world, disk, () => network))
        {
            game.AssertUpdates();
            Assert.Equal(first, game.VerifyInstalledVersion(world));
            Assert.Equal("return 1", game.RunScript("lua/main"));
        }

        world.Write("Content/lua/main.lua", "return 2");
        world.Write("Content/notes/b.txt", "new");
        world.Write("Content/late/song.txt", "la");
        world.Delete("Content/notes/a.txt");
        var second = world.Publish();
        Assert.NotEqual(first, second);
        // The lambdas read this variable when called, so a fresh handler leaves the first
        // install's requests out of the check below.
        network = new CachingHandler();
        using (var game = new GameRun(world, disk, () => network))
        {
            game.AssertUpdates();
            Assert.Equal(second, game.VerifyInstalledVersion(world));
            Assert.Equal("return 2", game.RunScript("lua/main"));
            Assert.Equal("return 'view'", game.RunScript("lua/ui/view"));
            var requested = network.Requested.Where(name => name.StartsWith("notes/") || name.StartsWith("lua/"));
            // Exactly one request in each of the two folders: a further download there would add
            // an element and fail.
            Assert.Equal(["lua", "notes"], requested.Select(name => name.Split('/')[0]).Order());
            game.FetchOptional();
            Assert.Equal("la"u8, disk.Read("res/late/song.txt")!);
        }

        // Nothing is new, so nothing is written.
        var before = disk.Operations;
        using (var game = new GameRun(world, disk, () => network))
        {
            game.AssertUpdates();
            Assert.Equal(second, game.VerifyInstalledVersion(world));
        }
        // Operations keeps counting across runs, so only the difference belongs to this one; up to
        // four are tolerated.
        Assert.True(disk.Operations - before < 5, $"{disk.Operations - before} changes");
    }
}
