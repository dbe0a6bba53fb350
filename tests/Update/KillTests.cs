using System.Diagnostics;
using Vorn.Engine;

namespace Vorn.Update.Tests;

public sealed class KillTests : IDisposable
{
    const int Kills = 20;

    /// <summary>Enough files for downloading to take a large part of the update's time.</summary>
    const int NewFiles = 60;

    readonly string root = Directory.CreateTempSubdirectory("vorn-kill-").FullName;

    public void Dispose() => Directory.Delete(root, recursive: true);

    /// <summary>Kills a real process that writes to a real disk, at times spread over the whole update.</summary>
    [Fact]
    public async Task Killed_update_leaves_either_the_old_or_the_new_version()
    {
        await using var world = await PublishedWorld.Start();
        for (var i = 0; i < NewFiles; i++) world.Write($"Content/notes/{i}.txt", "old");
        var first = world.Publish();
        Assert.Null(await Update(world, Folder("installed"), null));
        for (var i = 0; i < NewFiles; i++) world.Write($"Content/notes/{i}.txt", $"new {i}");
        world.Delete("Content/notes/a.txt");
        var second = world.Publish();
        var watch = Stopwatch.StartNew();
        Assert.Null(await Update(world, CopyOfInstalled("whole"), null));
        var whole = watch.Elapsed;

        var killed = 0;
        await Parallel.ForAsync(0, Kills, new ParallelOptions { MaxDegreeOfParallelism = 4 }, async (i, _) =>
        {
            if (await Update(world, CopyOfInstalled($"{i}"), whole * i / Kills) != null) Interlocked.Increment(ref killed);
        });
        Assert.True(killed > Kills / 4, $"Only {killed} were killed before their update had ended.");

        for (var i = 0; i < Kills; i++)
        {
            using var next = new GameRun(world, new DiskFiles(Folder($"{i}")), Web.CreateNetworkHandler);
            Assert.Contains(next.VerifyInstalledVersion(world), new[] { first, second });
            next.AssertUpdates();
            Assert.Equal(second, next.VerifyInstalledVersion(world));
        }
    }

    /// <param name="end">When to kill the process, measured from the start of its update.</param>
    /// <returns>Null if the update finished before the kill.</returns>
    static async Task<TimeSpan?> Update(PublishedWorld world, string folder, TimeSpan? end)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [Program.Update, world.Address, world.Package, folder])
        {
            RedirectStandardOutput = true,
        };
        using var process = Process.Start(start)!;
        Assert.Equal("ready", await process.StandardOutput.ReadLineAsync());
        if (end is { } delay)
        {
            await Task.WhenAny(process.WaitForExitAsync(), Task.Delay(delay));
            if (!process.HasExited)
            {
                process.Kill();
                await process.WaitForExitAsync();
                return delay;
            }
        }
        await process.WaitForExitAsync();
        Assert.Equal(0, process.ExitCode);
        return null;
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
