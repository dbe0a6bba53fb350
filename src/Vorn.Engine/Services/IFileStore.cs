namespace Vorn.Engine;

/// <summary>
/// Files that can be read by names such as "res/lua/a.txt". Any thread may use it. <see cref="Files"/> is the door: only
/// names that it has checked arrive here.
/// </summary>
public interface IFileSource
{
    /// <summary>How addresses name it; parted by "/" on every system.</summary>
    string Path { get; }

    bool Exists(string name);

    /// <returns>None when there is no such file.</returns>
    Stream? Open(string name);

    /// <inheritdoc cref="Open"/>
    byte[]? Read(string name)
    {
        using var content = Open(name);
        if (content == null) return null;
        var data = new byte[content.Length];
        content.ReadExactly(data);
        return data;
    }

    /// <summary>The names of all files in a folder and in those below it.</summary>
    IReadOnlyList<string> List(string folder);

    /// <summary>Where a program outside finds the file; none when it isn't a file of its own on a disk.</summary>
    string? DiskPath(string name);
}

/// <summary>Files that can be written, too. What the disk refuses throws.</summary>
public interface IFileStore : IFileSource
{
    /// <summary>Bytes that can still be written.</summary>
    long FreeSpace { get; }

    /// <summary>For programs outside that write into it; what is written here makes its own folders.</summary>
    void CreateFolder(string name);

    /// <summary>Begins a file that gets its name when it is whole.</summary>
    NewFile Create(string name);

    /// <summary>Writes the whole file or, when that fails, leaves the old one.</summary>
    /// <inheritdoc cref="NewFile.Keep"/>
    void Write(string name, ReadOnlySpan<byte> data, bool lasting = false)
    {
        using var file = Create(name);
        file.Content.Write(data);
        file.Keep(lasting);
    }

    void Append(string name, ReadOnlySpan<byte> data);

    void Move(string from, string to);

    /// <summary>
    /// Returns when what was appended to a file, and all that was moved or deleted in its folder, would outlast a power
    /// cut, which takes milliseconds. Until then some of it may be lost, and some not.
    /// </summary>
    void Sync(string name);

    /// <summary>Deletes a file, or a folder with all that is in it, if there is one.</summary>
    void Delete(string name);
}

/// <summary>A file in the making. Disposed before it is kept, it leaves nothing, and the old file of its name stays.</summary>
/// <param name="keep">Ends the content and gives the file its name; told whether it has to last.</param>
public sealed class NewFile(Stream content, Action<bool> keep, Action drop) : IDisposable
{
    bool kept;

    public Stream Content => content;

    /// <param name="lasting">Returns when it would outlast a power cut, which takes milliseconds.</param>
    public void Keep(bool lasting = false)
    {
        keep(lasting);
        kept = true;
    }

    public void Dispose()
    {
        content.Dispose();
        if (!kept) drop();
    }
}
