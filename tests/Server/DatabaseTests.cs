/*
 * Checks the database on real files in a temporary folder, which is made for each test and deleted
 * at its end. Each test opens the same folder more than once, because ids, locking and damage show
 * only when a database is opened again.
 */
namespace Vorn.Server.Tests;

public sealed class DatabaseTests : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-database-");

    public void Dispose() => folder.Delete(recursive: true);

    [Fact]
    public void Failed_transaction_changes_nothing_and_ids_are_not_reused()
    {
        using (var database = new Database(folder.FullName))
        {
            var names = new Table<string>(database, "names");
            names.Add(static id => $"kept {id}");
            names.Add(static id => $"deleted {id}");
            names.Remove(2);
            // The exception has to undo all three kinds of change and drop the announcement, and
            // still reach the caller.
            Assert.Throws<InvalidOperationException>(() => database.Transaction(() =>
            {
                names.Put(1, "changed");
                names.Remove(1);
                names.Add(static _ => "added");
                database.AfterCommit(static () => Assert.Fail("A change that was rolled back is announced."));
                throw new InvalidOperationException();
            }));
            var isAnnounced = false;
            database.Transaction(() =>
            {
                database.AfterCommit(() => isAnnounced = true);
                // The callback must wait for the commit, so it has not run inside the transaction.
                Assert.False(isAnnounced);
            });
            Assert.True(isAnnounced);
            Assert.Equal(["kept 1"], names.All);
        }
        using (var database = new Database(folder.FullName))
        {
            var names = new Table<string>(database, "names");
            names.Add(static id => $"new {id}");
            // Id 2 belonged to a removed row and stays used even after reopening. The id drawn in
            // the failed transaction was rolled back with it, so the next one is 3.
            Assert.Equal(["kept 1", "new 3"], names.All);
        }
    }

    [Fact]
    public void Database_that_is_in_use_or_damaged_is_refused()
    {
        // The first database stays open until the assertion is done, so the second meets its lock.
        using (new Database(folder.FullName)) Assert.Throws<IOException>(() => new Database(folder.FullName));
        File.WriteAllText(Path.Combine(folder.FullName, "world.db"), new string('x', 5000));
        Assert.Throws<IOException>(() => new Database(folder.FullName));
    }
}
