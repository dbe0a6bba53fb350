namespace Vorn.Engine;

/// <summary>
/// Sandboxed file access. "{DataPath}!/name" is in the installed package, "{PersistentPath}/name" in persistent storage and
/// "{CachePath}/name" in the cache, each with an optional "file://" or "jar:file://" prefix. Any other path is treated as
/// missing and cannot be written. Thread-safe.
/// </summary>
public sealed class Files
{
    const string BuiltInFolder = "assets/Resources";

    readonly IFileSource package;
    readonly IFileStore persistent, cache;
    readonly Lazy<Dictionary<string, string>> builtIn;

    internal Files(IFileSource package, IFileStore persistent, IFileStore cache)
    {
        this.package = package;
        this.persistent = persistent;
        this.cache = cache;
        builtIn = new Lazy<Dictionary<string, string>>(ListBuiltIn);
    }

    public string DataPath => package.Path;

    public string PersistentPath => persistent.Path;

    public string CachePath => cache.Path;

    /// <summary>Free bytes in persistent storage.</summary>
    public long FreeSpace => persistent.FreeSpace;

    /// <summary>The installed package: a folder, or a zip file.</summary>
    public static IFileSource OpenPackage(string path) => Directory.Exists(path) ? new DiskFiles(path) : new ZipFiles(path);

    public bool Exists(string path) => Find(path, out var name) is { } source && source.Exists(name);

    /// <inheritdoc cref="IFileSource.Open"/>
    public Stream? Open(string path) => Find(path, out var name)?.Open(name);

    /// <inheritdoc cref="IFileSource.Open"/>
    public byte[]? Read(string path) => Find(path, out var name)?.Read(name);

    /// <inheritdoc cref="IFileSource.Open"/>
    public string? ReadText(string path) => Read(path) is { } data ? Utf8Text.Decode(data) : null;

    /// <summary>Reads a built-in resource of the package, such as "Loading/hot_tip". The extension is optional.</summary>
    public byte[]? ReadBuiltIn(string path)
    {
        var known = builtIn.Value;
        var name = known.GetValueOrDefault(path) ?? known.GetValueOrDefault(Path.ChangeExtension(path, null));
        return name == null ? null : package.Read(name);
    }

    /// <inheritdoc cref="IFileSource.DiskPath"/>
    public string? DiskPath(string path) => Find(path, out var name)?.DiskPath(name);

    /// <summary>Returns the full paths of all files in a folder, recursively.</summary>
    public IReadOnlyList<string> List(string folder)
    {
        if (Find(folder, out var name) is not { } source) return [];
        var start = source.Path + (source == package ? "!/" : "/");
        return [.. source.List(name).Select(found => start + found)];
    }

    /// <inheritdoc cref="IFileStore.CreateFolder"/>
    public void CreateFolder(string path) => RequireStore(path, out var name).CreateFolder(name);

    /// <inheritdoc cref="IFileStore.Create"/>
    public NewFile Create(string path) => RequireStoreForFile(path, out var name).Create(name);

    /// <inheritdoc cref="IFileStore.Write"/>
    public void Write(string path, ReadOnlySpan<byte> data, bool durable = false) =>
        RequireStoreForFile(path, out var name).Write(name, data, durable);

    public void Append(string path, ReadOnlySpan<byte> data) => RequireStoreForFile(path, out var name).Append(name, data);

    /// <summary>Moves a file within one store, replacing any file at the destination.</summary>
    public void Move(string from, string to)
    {
        var store = RequireStore(from, out var name);
        if (RequireStore(to, out var newName) != store) throw new IOException($"'{from}' and '{to}' are in different stores.");
        store.Move(name, newName);
    }

    /// <inheritdoc cref="IFileStore.Sync"/>
    public void Sync(string path) => RequireStore(path, out var name).Sync(name);

    /// <inheritdoc cref="IFileStore.Delete"/>
    public void Delete(string path) => RequireStore(path, out var name).Delete(name);

    /// <summary>Rejects a trailing separator, so that "folder/" plus an empty name cannot create a file "folder".</summary>
    IFileStore RequireStoreForFile(string path, out string name) => path is [.., not ('/' or '\\')]
        ? RequireStore(path, out name)
        : throw new IOException($"'{path}' is not a file name.");

    IFileStore RequireStore(string path, out string name) =>
        FindStore(path, out name) ?? throw new IOException($"'{path}' is not a writable path.");

    IFileStore? FindStore(string path, out string name) =>
        Find(path, out name) is IFileStore store && store != package && name.Length > 0 ? store : null;

    IFileSource? Find(string path, out string name)
    {
        path = WithoutScheme(path).Replace('\\', '/').TrimStart('/');
        return MatchRoot(package, "!/", path, out name)
            ?? MatchRoot(persistent, "/", path, out name)
            ?? MatchRoot(cache, "/", path, out name);
    }

    static string WithoutScheme(string path)
    {
        if (path.StartsWith("jar:", StringComparison.Ordinal)) path = path[4..];
        return path.StartsWith("file://", StringComparison.Ordinal) ? path[7..] : path;
    }

    static IFileSource? MatchRoot(IFileSource source, string separator, string path, out string name)
    {
        name = "";
        var root = source.Path.TrimStart('/') + separator;
        if (!$"{path}/".StartsWith(root, StringComparison.Ordinal)) return null;
        var clean = path.Length > root.Length ? FileName.Clean(path[root.Length..]) : "";
        name = clean ?? "";
        return clean == null ? null : source;
    }

    Dictionary<string, string> ListBuiltIn()
    {
        var found = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var name in package.List(BuiltInFolder))
        {
            found.TryAdd(Path.ChangeExtension(name[(BuiltInFolder.Length + 1)..], null), name);
        }
        return found;
    }
}
