namespace Vorn.Engine;

/// <summary>A folder on a disk. Below it, links lead nowhere: what hangs on one can be neither read nor written.</summary>
public sealed class DiskFiles : IFileStore
{
    const string PartEnd = ".part";

    /// <param name="path">Made when it is missing.</param>
    public DiskFiles(string path)
    {
        var folder = Directory.CreateDirectory(path).FullName;
        Path = System.IO.Path.TrimEndingDirectorySeparator(folder).Replace('\\', '/');
    }

    public string Path { get; }

    // Windows knows the space of drives only, the others know it of every folder.
    public long FreeSpace =>
        new DriveInfo(OperatingSystem.IsWindows() ? System.IO.Path.GetPathRoot(Path)! : Path).AvailableFreeSpace;

    public bool Exists(string name) => DiskPath(name) != null;

    public Stream? Open(string name)
    {
        if (DiskPath(name) is not { } path) return null;
        // A newer file may take its place while this one is read.
        return new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);
    }

    public string? DiskPath(string name) => Find(name) is { } path && File.Exists(path) ? path : null;

    public IReadOnlyList<string> List(string folder)
    {
        if (Find(folder) is not { } start || !Directory.Exists(start)) return [];
        var every = new EnumerationOptions { RecurseSubdirectories = true, AttributesToSkip = FileAttributes.ReparsePoint };
        var names = Directory.EnumerateFiles(start, "*", every).Select(path => path[(Path.Length + 1)..].Replace('\\', '/'));
        return [.. names.Where(static name => !name.EndsWith(PartEnd, StringComparison.Ordinal)).Order(StringComparer.Ordinal)];
    }

    public void CreateFolder(string name) => Directory.CreateDirectory(Reach(name));

    public NewFile Create(string name)
    {
        var path = Reach(name);
        // What a killed program left of it is written over.
        var part = Reach(name + PartEnd);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(path)!);
        var content = new FileStream(part, FileMode.Create, FileAccess.Write, FileShare.None);
        return new NewFile(content, Keep, () => File.Delete(part));

        void Keep(bool lasting)
        {
            // The content before the name: a name without content would pass for the file.
            if (lasting) content.Flush(flushToDisk: true);
            content.Dispose();
            File.Move(part, path, overwrite: true);
            if (lasting) FolderSync.Flush(System.IO.Path.GetDirectoryName(path)!);
        }
    }

    public void Append(string name, ReadOnlySpan<byte> data)
    {
        var path = Reach(name);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(path)!);
        using var file = new FileStream(path, FileMode.Append, FileAccess.Write, FileShare.Read);
        file.Write(data);
    }

    public void Move(string from, string to)
    {
        var target = Reach(to);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(target)!);
        File.Move(Reach(from), target, overwrite: true);
    }

    public void Sync(string name)
    {
        var path = Reach(name);
        if (File.Exists(path))
        {
            using var file = File.OpenHandle(path, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
            RandomAccess.FlushToDisk(file);
        }
        while (!Directory.Exists(path)) path = System.IO.Path.GetDirectoryName(path)!;
        FolderSync.Flush(path);
    }

    public void Delete(string name)
    {
        var path = Reach(name);
        if (Directory.Exists(path)) Directory.Delete(path, recursive: true);
        else if (File.Exists(path)) File.Delete(path);
    }

    string Reach(string name) => Find(name) ?? throw new IOException($"'{name}' lies behind a link.");

    string? Find(string name)
    {
        var path = Path;
        foreach (var part in name.Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            path = $"{path}/{part}";
            if (new FileInfo(path).LinkTarget != null) return null;
        }
        return path;
    }
}
