namespace Vorn.Engine;

/// <summary>
/// Read-only files addressed by relative names such as "res/lua/a.txt". Thread-safe. Names are not validated here:
/// <see cref="Files"/> checks them first.
/// </summary>
public interface IFileSource
{
    /// <summary>Root path, with "/" as the separator on every OS.</summary>
    string Path { get; }

    bool Exists(string name);

    /// <returns>Null if the file does not exist.</returns>
    Stream? Open(string name);

    /// <returns>
    /// Null if the file does not exist, or is larger than any that the game writes: a damaged disk can report any length.
    /// </returns>
    byte[]? Read(string name)
    {
        const long MaxLength = 512L << 20;
        using var content = Open(name);
        if (content == null || content.Length > MaxLength) return null;
        var data = new byte[content.Length];
        content.ReadExactly(data);
        return data;
    }

    /// <summary>Returns the names of all files in a folder, recursively.</summary>
    IReadOnlyList<string> List(string folder);

    /// <summary>Returns an OS path for external programs, or null if the file is not a plain file on disk.</summary>
    string? DiskPath(string name);
}

/// <summary>A writable file source. I/O failures throw.</summary>
public interface IFileStore : IFileSource
{
    /// <summary>Bytes that can still be written.</summary>
    long FreeSpace { get; }

    /// <summary>Only needed for external programs: the write methods here create folders themselves.</summary>
    void CreateFolder(string name);

    /// <summary>Starts an atomic write. The file appears under its name only when it is committed.</summary>
    NewFile Create(string name);

    /// <summary>Writes a file atomically: on failure the old file is left intact.</summary>
    /// <inheritdoc cref="NewFile.Commit"/>
    void Write(string name, ReadOnlySpan<byte> data, bool durable = false)
    {
        using var file = Create(name);
        file.Content.Write(data);
        file.Commit(durable);
    }

    void Append(string name, ReadOnlySpan<byte> data);

    void Move(string from, string to);

    /// <summary>
    /// Blocks (for milliseconds) until appends to the file, and moves and deletions in its folder, would survive a power cut.
    /// Before that, any subset of them may be lost.
    /// </summary>
    void Sync(string name);

    /// <summary>Deletes a file, or a folder recursively. Does nothing if it does not exist.</summary>
    void Delete(string name);
}

/// <summary>An atomic write in progress. Disposing it uncommitted discards the data and keeps the old file.</summary>
/// <param name="commit">Closes the stream and renames the file. Its argument is the durable flag.</param>
public sealed class NewFile(Stream content, Action<bool> commit, Action discard) : IDisposable
{
    bool committed;

    public Stream Content => content;

    /// <param name="durable">Blocks (for milliseconds) until the file would survive a power cut.</param>
    public void Commit(bool durable = false)
    {
        commit(durable);
        committed = true;
    }

    public void Dispose()
    {
        content.Dispose();
        if (!committed) discard();
    }
}
