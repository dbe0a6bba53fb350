using System.Diagnostics;
using Vorn.Engine;

namespace Vorn.Update.Tests;

/// <summary>Counts the write operations on a real disk, and kills the process before a chosen one.</summary>
/// <param name="killAt">The 1-based number of that operation; 0 for none.</param>
sealed class FatalDisk(IFileStore disk, int killAt) : IFileStore
{
    int operations;

    public int Operations => operations;
    public string Path => disk.Path;
    public long FreeSpace => disk.FreeSpace;

    public bool Exists(string name) => disk.Exists(name);
    public Stream? Open(string name) => disk.Open(name);
    public IReadOnlyList<string> List(string folder) => disk.List(folder);
    public string? DiskPath(string name) => disk.DiskPath(name);

    public void CreateFolder(string name) => Counted().CreateFolder(name);
    public void Append(string name, ReadOnlySpan<byte> data) => Counted().Append(name, data);
    public void Move(string from, string to) => Counted().Move(from, to);
    public void Sync(string name) => Counted().Sync(name);
    public void Delete(string name) => Counted().Delete(name);

    /// <summary>The commit counts as an operation of its own, so that a kill can leave a partial file behind.</summary>
    public NewFile Create(string name)
    {
        var file = Counted().Create(name);
        return new NewFile(file.Content, Commit, file.Dispose);

        void Commit(bool durable)
        {
            Counted();
            file.Commit(durable);
        }
    }

    IFileStore Counted()
    {
        if (Interlocked.Increment(ref operations) == killAt) Process.GetCurrentProcess().Kill();
        return disk;
    }
}
