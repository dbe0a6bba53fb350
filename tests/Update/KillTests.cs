/*
 * Kills a child process in the middle of an update and checks that the game it leaves on disk is
 * still usable. One complete run counts the disk operations, and that count decides where the
 * kills fall. Each kill gets its own copy of the installed first version. Afterwards GameRun opens
 * the copies one by one in this process, checks them and completes the update.
 */
using System.Diagnostics;
using System.Globalization;
using Vorn.Engine;

namespace Vorn.Update.Tests;

public sealed class KillTests : IDisposable
{
    const int Kills = 20;

    /// <summary>128 plus the number of SIGKILL.</summary>
    const int KilledExitCode = 137;

    /// <summary>Enough files for several downloads to be in progress at most kills.</summary>
    const int NewFiles = 60;

    readonly string root = Directory.CreateTempSubdirectory("vorn-kill-").FullName;

    public void Dispose() => Directory.Delete(root, recursive: true);

    /// <summary>Kills a real process that writes to a real disk, at moments spread over the whole update.</summary>
    [Fact]
    public async Task Killed_update_leaves_either_the_old_or_the_new_version()
    {
        await using var world = await PublishedWorld.Start();
        for (var i = 0; i < NewFiles; i++) world.Write($"Content/notes/{i}.txt", "old");
        var first = world.Publish();
        Assert.NotNull(await Update(world, Folder("installed")));
        for (var i = 0; i < NewFiles; i++) world.Write($"Content/notes/{i}.txt", $"new {i}");
        world.Delete("Content/notes/a.txt");
        var second = world.Publish();
        var operations = Assert.NotNull(await Update(world, CopyOfInstalled("whole")));
        // With 200 operations, i = 0 kills at 1, i = 1 at 11 and i = 19 at 191. The result stays
        // between 1 and the count, and a run that finishes before its kill returns a number and
        // fails here.
        await Parallel.ForAsync(0, Kills, new ParallelOptions { MaxDegreeOfParallelism = 4 }, async (i, _) =>
            Assert.Null(await Update(world, CopyOfInstalled($"{i}"), killAt: 1 + (operations * i / Kills))));

        for (var i = 0; i < Kills; i++)
        {
            using var next = new GameRun(world, new DiskFiles(Folder($"{i}")), Web.CreateNetworkHandler);
            // VerifyInstalledVersion calls UpdateJournal.Finish before it reads the version. It
            // returns "" when none is installed, which fails here too.
            Assert.Contains(next.VerifyInstalledVersion(world), new[] { first, second });
            next.AssertUpdates();
            Assert.Equal(second, next.VerifyInstalledVersion(world));
        }
    }

    /// <returns>The number of disk operations; null if the process was killed.</returns>
    static async Task<int?> Update(PublishedWorld world, string folder, int killAt = 0)
    {
        string[] arguments = [Program.Update, world.Address, world.Package, folder, $"{killAt}"];
        var start = new ProcessStartInfo(Environment.ProcessPath!, arguments) { RedirectStandardOutput = true };
        using var process = Process.Start(start)!;
        // Reading to the end before waiting keeps a full pipe from blocking the child. The exit
        // code then tells a killed child from one that failed without output.
        var output = await process.StandardOutput.ReadToEndAsync();
        await process.WaitForExitAsync();
        Assert.Equal(output == "" ? KilledExitCode : 0, process.ExitCode);
        return output == "" ? null : int.Parse(output, CultureInfo.InvariantCulture);
    }

    string Folder(string name) => Path.Combine(root, name);

    string CopyOfInstalled(string name)
    {
        foreach (var file in Directory.EnumerateFiles(Folder("installed"), "*", SearchOption.AllDirectories))
        {
            var copy = file.Replace(Folder("installed"), Folder(name));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
        return Folder(name);
    }
}
