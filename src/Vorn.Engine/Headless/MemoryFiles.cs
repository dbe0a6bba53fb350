/*
 * Keeps each file as a byte array under its full name, with a lock around every access to the
 * dictionary. Folders exist only as name prefixes, so CreateFolder has nothing to do and List
 * includes files in nested folders. Content written through Create is stored once NewFile runs the
 * callback that calls Put.
 */
namespace Vorn.Engine.Headless;

/// <summary>An in-memory file store that tests can fill and inspect.</summary>
public sealed class MemoryFiles(string path) : IFileStore
{
    readonly Lock gate = new();
    readonly SortedDictionary<string, byte[]> files = new(StringComparer.Ordinal);

    public string Path => path;

    public long FreeSpace { get; set; } = long.MaxValue;

    public bool Exists(string name)
    {
        lock (gate) return files.ContainsKey(name);
    }

    public Stream? Open(string name)
    {
        // Reads the stored array itself. Append and Put replace the array, so an open stream keeps
        // its old content.
        lock (gate) return files.TryGetValue(name, out var data) ? new MemoryStream(data, writable: false) : null;
    }

    public IReadOnlyList<string> List(string folder)
    {
        lock (gate) return [.. files.Keys.Where(file => IsInFolder(file, folder))];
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
        lock (gate) files[name] = [.. files.GetValueOrDefault(name, []), .. data];
    }

    public void Move(string from, string to)
    {
        lock (gate)
        {
            if (!files.Remove(from, out var data)) throw new FileNotFoundException($"There is no '{from}'.");
            // Replaces any file that already has the target name.
            files[to] = data;
        }
    }

    public void Sync(string name) { }

    public void Delete(string name)
    {
        lock (gate)
        {
            files.Remove(name);
            // ToArray is needed because removing entries while enumerating the keys would throw.
            foreach (var file in files.Keys.Where(file => IsInFolder(file, name)).ToArray()) files.Remove(file);
        }
    }

    public void Put(string name, byte[] data)
    {
        lock (gate) files[name] = data;
    }

    /// <summary>
    /// The added slash keeps folder "a" from matching "ab/x"; an empty folder name matches every
    /// file.
    /// </summary>
    static bool IsInFolder(string file, string folder) =>
        folder.Length == 0 || file.StartsWith(folder + "/", StringComparison.Ordinal);
}
