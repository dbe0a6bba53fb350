/*
 * Simulates power cuts during an update and checks what the next start makes of the disk.
 * AfterCrash derives each disk from an earlier one, with a kind of loss and optionally the number
 * of the operation that fails. The first test tries each operation of a whole update, and the
 * second interrupts the replay of the journal, update.txt, again and again.
 */
using Vorn.Core;

namespace Vorn.Update.Tests;

public sealed class PowerCutTests
{
    /// <summary>The number of downloads that the updater runs at once.</summary>
    const int ParallelDownloads = 3;

    /// <summary>
    /// Crashes an update at each of its disk operations in turn. The next start must find one complete version, and finish
    /// the update without downloading completed files again.
    /// </summary>
    [Theory]
    [InlineData(Loss.Nothing)]
    [InlineData(Loss.Everything)]
    [InlineData(Loss.Contents)]
    [InlineData(Loss.ContentsAndLastNames)]
    public async Task Crash_at_any_disk_operation_leaves_the_old_or_the_new_version(Loss loss)
    {
        await using var world = await PublishedWorld.Start();
        world.Write("Content/notes/b.txt", "old");
        var first = world.Publish();
        var installed = new FaultyDisk();
        using (var game = new GameRun(world, installed, () => new CachingHandler())) game.AssertUpdates();

        world.Write("Content/lua/main.lua", "return 2");
        world.Write("Content/notes/a.txt", "changed");
        // Together with the edits around it, this makes the update change, add and delete files,
        // so crashes can hit each kind of work.
        for (var i = 0; i < 5; i++) world.Write($"Content/notes/new{i}.txt", $"{i}");
        world.Delete("Content/notes/b.txt");
        var second = world.Publish();
        // Shared by the later runs, so repeated downloads come from its cache. Requested records
        // cached answers too, so the count below stays right.
        var network = new CachingHandler();
        // An undisturbed run comes first, because its number of operations sets the range of crash
        // points.
        var whole = installed.AfterCrash(Loss.Nothing);
        using (var game = new GameRun(world, whole, () => network))
        {
            game.AssertUpdates();
            Assert.Equal(second, game.VerifyInstalledVersion(world));
        }

        var found = new HashSet<string>();
        for (var crash = 1; crash <= whole.Operations; crash++)
        {
            var disk = installed.AfterCrash(Loss.Nothing, crash);
            network.Requested.Clear();
            using (var game = new GameRun(world, disk, () => network)) game.Update(() => disk.HasFailed);
            // Copied because the queue is cleared before the next start.
            var before = network.Requested.ToHashSet();

            disk = disk.AfterCrash(loss);
            network.Requested.Clear();
            using var next = new GameRun(world, disk, () => network);
            // Checked before updating, to see which version the crash itself left.
            found.Add(next.VerifyInstalledVersion(world));
            next.AssertUpdates();
            Assert.Equal(second, next.VerifyInstalledVersion(world));
            var again = network.Requested.Where(name => name.StartsWith("notes/") || name.StartsWith("lua/"))
                .Intersect(before).Count();
            // A file requested before the crash may not have been stored yet. That can be true of
            // as many files as are downloaded at once.
            Assert.True(again <= ParallelDownloads, $"{again} files were fetched again after operation {crash}.");
        }
        // Both versions must turn up, or the crash points didn't reach both sides of the switch.
        Assert.Equal([first, second], found.Order());
    }

    /// <summary>Replaying the update journal must be idempotent.</summary>
    [Fact]
    public async Task Journal_replay_completes_despite_repeated_crashes()
    {
        await using var world = await PublishedWorld.Start();
        var disk = new FaultyDisk();
        using (var game = new GameRun(world, disk, () => new CachingHandler())) game.AssertUpdates();
        world.Write("Content/notes/a.txt", "changed");
        world.Write("Content/notes/b.txt", "new");
        world.Delete("Content/lua/ui/view.lua");
        var version = world.Publish();
        var network = new CachingHandler();
        // Crash at the first operation after the journal is written.
        var start = disk;
        // Each round begins again from the installed state and fails one operation later, until a
        // crash leaves the journal behind.
        for (var crash = 1; !disk.Exists("update.txt"); crash++)
        {
            disk = start.AfterCrash(Loss.Nothing, crash);
            using var game = new GameRun(world, disk, () => network);
            game.Update(() => disk.HasFailed);
        }
        // Unlike above, each round continues from the disk of the previous one. The failure moves
        // one operation later each time, so a replay can finally finish and remove the journal.
        for (var crash = 1; disk.Exists("update.txt"); crash++)
        {
            disk = disk.AfterCrash(Loss.Everything, crash);
            using var game = new GameRun(world, disk, () => network);
            try
            {
                UpdateJournal.Finish();
            }
            catch (IOException)
            {
                // The disk failed again; retry.
            }
        }
        // No update runs here: the replayed journal alone must have produced the new version.
        using var last = new GameRun(world, disk.AfterCrash(Loss.Everything), () => network);
        Assert.Equal(version, last.VerifyInstalledVersion(world));
    }
}
