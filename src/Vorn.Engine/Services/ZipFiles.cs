using System.IO.Compression;

namespace Vorn.Engine;

/// <summary>A package that is one zip file. Its entries are read where they lie and never written to a disk.</summary>
public sealed class ZipFiles : IFileSource, IDisposable
{
    readonly Dictionary<string, ZipArchiveEntry> entries = new(StringComparer.Ordinal);
    readonly ZipArchive archive;

    /// <exception cref="InvalidDataException">It is no zip file, or a broken one.</exception>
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
        // An archive serves one reader at a time.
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
