namespace Vorn.Engine;

/// <summary>A folder on disk. Symbolic links inside it are never followed, for reading or for writing.</summary>
public sealed class DiskFiles : IFileStore
{
    const string PartSuffix = ".part";

    readonly (string Name, string Path)? movedFolder;

    /// <param name="path">Created if missing.</param>
    public DiskFiles(string path)
    {
        var folder = Directory.CreateDirectory(path).FullName;
        Path = System.IO.Path.TrimEndingDirectorySeparator(folder).Replace('\\', '/');
    }

    public string Path { get; }

    /// <summary>
    /// True if only the app writes to this folder. A change then deletes what is in its way: a link, a folder where a file
    /// belongs, or a file where a folder belongs.
    /// </summary>
    public bool IsExclusive { get; init; }

    /// <summary>A top-level folder that is stored elsewhere, and its full path there.</summary>
    public (string Name, string Path)? MovedFolder
    {
        get => movedFolder;
        init => movedFolder = value is { } folder ? (folder.Name, folder.Path.Replace('\\', '/')) : null;
    }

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

    public string? DiskPath(string name) => TryResolve(name, out var path) && File.Exists(path) ? path : null;

    public IReadOnlyList<string> List(string folder)
    {
        var names = ListFolder(folder);
        if (folder.Length == 0 && movedFolder is { } moved) names = names.Concat(ListFolder(moved.Name));
        return [.. names.Order(StringComparer.Ordinal)];
    }

    public void CreateFolder(string name) => MakeFolder(name);

    public NewFile Create(string name)
    {
        var path = ResolveFile(name);
        // Overwrites any partial file left by a killed process.
        var part = ResolveFile(name + PartSuffix);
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
        using var file = new FileStream(ResolveFile(name), FileMode.Append, FileAccess.Write, FileShare.Read);
        file.Write(data);
    }

    public void Move(string from, string to)
    {
        var source = Resolve(from);
        if (IsMoved(from) == IsMoved(to))
        {
            File.Move(source, ResolveFile(to), overwrite: true);
            return;
        }
        // Between disks, File.Move would neither replace the file atomically nor flush it.
        using (var content = File.OpenRead(source))
        using (var copy = Create(to))
        {
            content.CopyTo(copy.Content);
            copy.Commit(durable: true);
        }
        File.Delete(source);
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

    static string? ParentOf(string name) => name.LastIndexOf('/') is var end and >= 0 ? name[..end] : null;

    static void DeleteLink(string path)
    {
        // Windows distinguishes between links to files and links to folders.
        if (File.GetAttributes(path).HasFlag(FileAttributes.Directory)) Directory.Delete(path);
        else File.Delete(path);
    }

    bool IsMoved(string name) => movedFolder?.Name == name.Split('/')[0];

    IEnumerable<string> ListFolder(string folder)
    {
        if (!TryResolve(folder, out var start) || !Directory.Exists(start)) return [];
        var options = new EnumerationOptions { RecurseSubdirectories = true, AttributesToSkip = FileAttributes.ReparsePoint };
        var prefix = folder.Length == 0 ? "" : $"{folder}/";
        return Directory.EnumerateFiles(start, "*", options)
            .Where(static path => !path.EndsWith(PartSuffix, StringComparison.Ordinal))
            .Select(path => prefix + path[(start.Length + 1)..].Replace('\\', '/'));
    }

    /// <summary>Returns the path of a file to write, whose folder then exists.</summary>
    string ResolveFile(string name)
    {
        if (ParentOf(name) is { } folder) MakeFolder(folder);
        var path = Resolve(name);
        if (IsExclusive && Directory.Exists(path)) Directory.Delete(path, recursive: true);
        return path;
    }

    void MakeFolder(string name)
    {
        var path = Resolve(name);
        if (Directory.Exists(path)) return;
        for (var part = name; IsExclusive && part != null; part = ParentOf(part))
        {
            if (File.Exists(Resolve(part))) File.Delete(Resolve(part));
        }
        Directory.CreateDirectory(path);
    }

    string Resolve(string name)
    {
        string path;
        while (!TryResolve(name, out path))
        {
            if (!IsExclusive) throw new IOException($"The path '{name}' contains a link.");
            DeleteLink(path);
        }
        return path;
    }

    /// <param name="path">If the result is false, the path of the link that <paramref name="name"/> leads through.</param>
    bool TryResolve(string name, out string path)
    {
        path = Path;
        foreach (var part in name.Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            if (path == Path && part == movedFolder?.Name)
            {
                path = movedFolder.Value.Path;
                continue;
            }
            path = $"{path}/{part}";
            if (new FileInfo(path).LinkTarget != null) return false;
        }
        return true;
    }
}
