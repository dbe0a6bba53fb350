namespace Vorn.Engine;

/// <summary>A folder on disk. Symbolic links inside it are never followed, for reading or for writing.</summary>
public sealed class DiskFiles : IFileStore
{
    const string PartSuffix = ".part";

    /// <param name="path">Created if missing.</param>
    public DiskFiles(string path)
    {
        var folder = Directory.CreateDirectory(path).FullName;
        Path = System.IO.Path.TrimEndingDirectorySeparator(folder).Replace('\\', '/');
    }

    public string Path { get; }

    // On Windows DriveInfo needs a drive root; elsewhere it accepts any folder.
    public long FreeSpace =>
        new DriveInfo(OperatingSystem.IsWindows() ? System.IO.Path.GetPathRoot(Path)! : Path).AvailableFreeSpace;

    public bool Exists(string name) => DiskPath(name) != null;

    public Stream? Open(string name)
    {
        if (DiskPath(name) is not { } path) return null;
        // FileShare.Delete lets a newer file replace this one while it is being read.
        return new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);
    }

    public string? DiskPath(string name) => TryResolve(name) is { } path && File.Exists(path) ? path : null;

    public IReadOnlyList<string> List(string folder)
    {
        if (TryResolve(folder) is not { } start || !Directory.Exists(start)) return [];
        var options = new EnumerationOptions { RecurseSubdirectories = true, AttributesToSkip = FileAttributes.ReparsePoint };
        var names = Directory.EnumerateFiles(start, "*", options)
            .Select(path => path[(Path.Length + 1)..].Replace('\\', '/'));
        var complete = names.Where(static name => !name.EndsWith(PartSuffix, StringComparison.Ordinal));
        return [.. complete.Order(StringComparer.Ordinal)];
    }

    public void CreateFolder(string name) => Directory.CreateDirectory(Resolve(name));

    public NewFile Create(string name)
    {
        var path = Resolve(name);
        // Overwrites any partial file left by a killed process.
        var part = Resolve(name + PartSuffix);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(path)!);
        var content = new FileStream(part, FileMode.Create, FileAccess.Write, FileShare.None);
        return new NewFile(content, Commit, () => File.Delete(part));

        void Commit(bool durable)
        {
            // Flush before renaming, or a power cut could leave an incomplete file under the final name.
            if (durable) content.Flush(flushToDisk: true);
            content.Dispose();
            File.Move(part, path, overwrite: true);
            if (durable) FolderSync.Flush(System.IO.Path.GetDirectoryName(path)!);
        }
    }

    public void Append(string name, ReadOnlySpan<byte> data)
    {
        var path = Resolve(name);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(path)!);
        using var file = new FileStream(path, FileMode.Append, FileAccess.Write, FileShare.Read);
        file.Write(data);
    }

    public void Move(string from, string to)
    {
        var target = Resolve(to);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(target)!);
        File.Move(Resolve(from), target, overwrite: true);
    }

    public void Sync(string name)
    {
        var path = Resolve(name);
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
        var path = Resolve(name);
        if (Directory.Exists(path)) Directory.Delete(path, recursive: true);
        else if (File.Exists(path)) File.Delete(path);
    }

    string Resolve(string name) => TryResolve(name) ?? throw new IOException($"The path '{name}' contains a link.");

    string? TryResolve(string name)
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
