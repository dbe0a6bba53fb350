using System.IO.Compression;

namespace Vorn.Engine;

/// <summary>A package stored as one zip file. Entries are decompressed in memory, never extracted to disk.</summary>
public sealed class ZipFiles : IFileSource, IDisposable
{
    readonly Dictionary<string, ZipArchiveEntry> entries = new(StringComparer.Ordinal);
    readonly ZipArchive archive;

    /// <exception cref="InvalidDataException">The file is not a valid zip archive.</exception>
    public ZipFiles(string path)
    {
        Path = System.IO.Path.GetFullPath(path).Replace('\\', '/');
        archive = ZipFile.OpenRead(path);
        foreach (var entry in archive.Entries) entries[entry.FullName] = entry;
    }

    public string Path { get; }

    public bool Exists(string name) => entries.ContainsKey(name);

    public Stream? Open(string name)
    {
        if (!entries.TryGetValue(name, out var entry)) return null;
        var content = new MemoryStream();
        // ZipArchive is not thread-safe.
        lock (archive)
        {
            using var packed = entry.Open();
            packed.CopyTo(content);
        }
        content.Position = 0;
        return content;
    }

    public IReadOnlyList<string> List(string folder)
    {
        var start = folder.Length == 0 ? "" : folder + "/";
        var found = entries.Keys.Where(name => name.StartsWith(start, StringComparison.Ordinal) && !name.EndsWith('/'));
        return [.. found.Order(StringComparer.Ordinal)];
    }

    public string? DiskPath(string name) => null;

    public void Dispose() => archive.Dispose();
}
