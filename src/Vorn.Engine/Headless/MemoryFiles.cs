namespace Vorn.Engine.Headless;

/// <summary>Files that last as long as the program. Tests fill it, and look at what was written.</summary>
public sealed class MemoryFiles(string path) : IFileStore
{
    readonly Lock door = new();
    readonly SortedDictionary<string, byte[]> files = new(StringComparer.Ordinal);

    public string Path => path;

    public long FreeSpace { get; set; } = long.MaxValue;

    public bool Exists(string name)
    {
        lock (door) return files.ContainsKey(name);
    }

    public Stream? Open(string name)
    {
        lock (door) return files.TryGetValue(name, out var data) ? new MemoryStream(data, writable: false) : null;
    }

    public IReadOnlyList<string> List(string folder)
    {
        lock (door) return [.. files.Keys.Where(file => Lies(file, folder))];
    }

    public string? DiskPath(string name) => null;

    public void CreateFolder(string name) { }

    public NewFile Create(string name)
    {
        var content = new MemoryStream();
        return new NewFile(content, _ => Put(name, content.ToArray()), static () => { });
    }

    public void Append(string name, ReadOnlySpan<byte> data)
    {
        lock (door) files[name] = [.. files.GetValueOrDefault(name, []), .. data];
    }

    public void Move(string from, string to)
    {
        lock (door)
        {
            if (!files.Remove(from, out var data)) throw new FileNotFoundException($"There is no '{from}'.");
            files[to] = data;
        }
    }

    public void Sync(string name) { }

    public void Delete(string name)
    {
        lock (door)
        {
            files.Remove(name);
            foreach (var file in files.Keys.Where(file => Lies(file, name)).ToArray()) files.Remove(file);
        }
    }

    public void Put(string name, byte[] data)
    {
        lock (door) files[name] = data;
    }

    static bool Lies(string file, string folder) => folder.Length == 0 || file.StartsWith(folder + "/", StringComparison.Ordinal);
}
