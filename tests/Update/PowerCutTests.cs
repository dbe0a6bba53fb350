using Vorn.Core;

namespace Vorn.Update.Tests;

public sealed class PowerCutTests
{
    /// <summary>As many are on their way together.</summary>
    const int Together = 3;

    /// <summary>
    /// An update dies at each of its operations on the disk, in turn. The next start finds one version, whole, and gets the
    /// other without fetching again what had arrived.
    /// </summary>
    [Theory]
    [InlineData(Loss.Nothing)]
    [InlineData(Loss.Everything)]
    [InlineData(Loss.Contents)]
    [InlineData(Loss.ContentsAndLastNames)]
    public async Task Whenever_an_update_dies_the_old_version_or_the_new_one_is_there(Loss loss)
    {
        await using var world = await World.Start();
        world.Write("Content/notes/b.txt", "old");
        var first = world.Publish();
        var installed = new FragileDisk();
        using (var player = new Player(world, installed, () => new Memory())) player.UpdateWell();

        world.Write("Content/lua/main.lua", "return 2");
        world.Write("Content/notes/a.txt", "changed");
        for (var i = 0; i < 5; i++) world.Write($"Content/notes/new{i}.txt", $"{i}");
        world.Delete("Content/notes/b.txt");
        var second = world.Publish();
        var network = new Memory();
        var whole = installed.After(Loss.Nothing);
        using (var player = new Player(world, whole, () => network))
        {
            player.UpdateWell();
            Assert.Equal(second, player.FindVersion(world));
        }

        var found = new HashSet<string>();
        for (var death = 1; death <= whole.Operations; death++)
        {
            var disk = installed.After(Loss.Nothing, death);
            network.Asked.Clear();
            using (var player = new Player(world, disk, () => network)) player.Update(() => disk.IsDead);
            var before = network.Asked.ToHashSet();

            disk = disk.After(loss);
            network.Asked.Clear();
            using var next = new Player(world, disk, () => network);
            found.Add(next.FindVersion(world));
            next.UpdateWell();
            Assert.Equal(second, next.FindVersion(world));
            var again = network.Asked.Where(name => name.StartsWith("notes/") || name.StartsWith("lua/"))
                .Intersect(before).Count();
            Assert.True(again <= Together, $"{again} files were fetched again after operation {death}.");
        }
        Assert.Equal([first, second], found.Order());
    }

    /// <summary>The steps of a journal may be taken any number of times.</summary>
    [Fact]
    public async Task An_exchange_that_dies_again_and_again_comes_to_its_end()
    {
        await using var world = await World.Start();
        var disk = new FragileDisk();
        using (var player = new Player(world, disk, () => new Memory())) player.UpdateWell();
        world.Write("Content/notes/a.txt", "changed");
        world.Write("Content/notes/b.txt", "new");
        world.Delete("Content/lua/ui/view.lua");
        var version = world.Publish();
        var network = new Memory();
        // It dies with the first step that follows the journal.
        var start = disk;
        for (var death = 1; !disk.Exists("update.txt"); death++)
        {
            disk = start.After(Loss.Nothing, death);
            using var player = new Player(world, disk, () => network);
            player.Update(() => disk.IsDead);
        }
        for (var death = 1; disk.Exists("update.txt"); death++)
        {
            disk = disk.After(Loss.Everything, death);
            using var player = new Player(world, disk, () => network);
            try
            {
                UpdateJournal.Finish();
            }
            catch (IOException)
            {
                // Dead again.
            }
        }
        using var last = new Player(world, disk.After(Loss.Everything), () => network);
        Assert.Equal(version, last.FindVersion(world));
    }
}
