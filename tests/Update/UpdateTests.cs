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
        using (var player = new GameRun(world, disk, () => network))
        {
            player.AssertUpdates();
            Assert.Equal(first, player.VerifyInstalledVersion(world));
            Assert.Equal("return 1", player.RunScript("lua/main"));
        }

        world.Write("Content/lua/main.lua", "return 2");
        world.Write("Content/notes/b.txt", "new");
        world.Write("Content/late/song.txt", "la");
        world.Delete("Content/notes/a.txt");
        var second = world.Publish();
        Assert.NotEqual(first, second);
        network = new CachingHandler();
        using (var player = new GameRun(world, disk, () => network))
        {
            player.AssertUpdates();
            Assert.Equal(second, player.VerifyInstalledVersion(world));
            Assert.Equal("return 2", player.RunScript("lua/main"));
            Assert.Equal("return 'view'", player.RunScript("lua/ui/view"));
            var asked = network.Requested.Where(name => name.StartsWith("notes/") || name.StartsWith("lua/"));
            Assert.Equal(["lua", "notes"], asked.Select(name => name.Split('/')[0]).Order());
            player.FetchOptional();
            Assert.Equal("la"u8, disk.Read("res/late/song.txt")!);
        }

        // Nothing is new, so nothing is written.
        var before = disk.Operations;
        using (var player = new GameRun(world, disk, () => network))
        {
            player.AssertUpdates();
            Assert.Equal(second, player.VerifyInstalledVersion(world));
        }
        Assert.True(disk.Operations - before < 5, $"{disk.Operations - before} changes");
    }
}
