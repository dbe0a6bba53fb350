namespace Vorn.Engine;

/// <summary>
/// The program's files, by address: "{DataPath}!/name" lies in the installed package, "{PersistentPath}/name" among what
/// it keeps, "{CachePath}/name" among what may be lost. "file://" or "jar:file://" may stand before each. An address that
/// leads anywhere else finds nothing and can't be written. Any thread may use it.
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

    /// <summary>Bytes that can still be kept.</summary>
    public long FreeSpace => persistent.FreeSpace;

    /// <summary>The installed package: a folder, or a zip file.</summary>
    public static IFileSource OpenPackage(string path) => Directory.Exists(path) ? new DiskFiles(path) : new ZipFiles(path);

    public bool Exists(string address) => Find(address, out var name) is { } source && source.Exists(name);

    /// <inheritdoc cref="IFileSource.Open"/>
    public Stream? Open(string address) => Find(address, out var name)?.Open(name);

    /// <inheritdoc cref="IFileSource.Open"/>
    public byte[]? Read(string address) => Find(address, out var name)?.Read(name);

    /// <inheritdoc cref="IFileSource.Open"/>
    public string? ReadText(string address) => Read(address) is { } data ? Utf8Text.Decode(data) : null;

    /// <summary>Reads a file that every package has, by its path with or without extension, such as "Loading/hot_tip".</summary>
    public byte[]? ReadBuiltIn(string path)
    {
        var known = builtIn.Value;
        var name = known.GetValueOrDefault(path) ?? known.GetValueOrDefault(Path.ChangeExtension(path, null));
        return name == null ? null : package.Read(name);
    }

    /// <inheritdoc cref="IFileSource.DiskPath"/>
    public string? DiskPath(string address) => Find(address, out var name)?.DiskPath(name);

    /// <summary>The addresses of all files in a folder and in those below it.</summary>
    public IReadOnlyList<string> List(string folder)
    {
        if (Find(folder, out var name) is not { } source) return [];
        var start = source.Path + (source == package ? "!/" : "/");
        return [.. source.List(name).Select(found => start + found)];
    }

    /// <inheritdoc cref="IFileStore.CreateFolder"/>
    public void CreateFolder(string address) => Reach(address, out var name).CreateFolder(name);

    /// <inheritdoc cref="IFileStore.Create"/>
    public NewFile Create(string address) => ReachFile(address, out var name).Create(name);

    /// <inheritdoc cref="IFileStore.Write"/>
    public void Write(string address, ReadOnlySpan<byte> data, bool lasting = false) =>
        ReachFile(address, out var name).Write(name, data, lasting);

    public void Append(string address, ReadOnlySpan<byte> data) => ReachFile(address, out var name).Append(name, data);

    /// <summary>Moves a file within its folder tree; one that has the new name is replaced.</summary>
    public void Move(string from, string to)
    {
        var store = Reach(from, out var name);
        if (Reach(to, out var newName) != store) throw new IOException($"'{from}' and '{to}' lie in different places.");
        store.Move(name, newName);
    }

    /// <inheritdoc cref="IFileStore.Sync"/>
    public void Sync(string address) => Reach(address, out var name).Sync(name);

    /// <summary>True for a place that can be written: names from servers may be none.</summary>
    public bool IsWritable(string address) => FindStore(address, out _) != null;

    /// <inheritdoc cref="IFileStore.Delete"/>
    public void Delete(string address) => Reach(address, out var name).Delete(name);

    /// <summary>A folder that isn't there yet must not become a file when a name behind it is missing.</summary>
    IFileStore ReachFile(string address, out string name) => address is [.., not ('/' or '\\')]
        ? Reach(address, out name)
        : throw new IOException($"'{address}' is no name of a file.");

    IFileStore Reach(string address, out string name) =>
        FindStore(address, out name) ?? throw new IOException($"'{address}' is no place that can be written.");

    IFileStore? FindStore(string address, out string name) =>
        Find(address, out name) is IFileStore store && store != package && name.Length > 0 ? store : null;

    IFileSource? Find(string address, out string name)
    {
        var path = WithoutScheme(address).Replace('\\', '/').TrimStart('/');
        return Below(package, "!/", path, out name)
            ?? Below(persistent, "/", path, out name)
            ?? Below(cache, "/", path, out name);
    }

    static string WithoutScheme(string address)
    {
        if (address.StartsWith("jar:", StringComparison.Ordinal)) address = address[4..];
        return address.StartsWith("file://", StringComparison.Ordinal) ? address[7..] : address;
    }

    static IFileSource? Below(IFileSource source, string parting, string path, out string name)
    {
        name = "";
        var root = source.Path.TrimStart('/') + parting;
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
