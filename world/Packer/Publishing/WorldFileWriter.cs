using System.IO.Compression;

namespace Vorn.Packing;

/// <summary>
/// Writes the one file that the game server reads: a zip archive of the packed tables, and of everything that was packed into
/// <see cref="Folder"/>. The server's WorldFile class reads it.
/// </summary>
static class WorldFileWriter
{
    public const string Name = "world.zip";

    /// <summary>Packed files under this prefix are never published to clients.</summary>
    public const string Folder = "server/";

    // A fixed date keeps the file deterministic.
    static readonly DateTimeOffset EntryDate = new(2000, 1, 1, 0, 0, 0, TimeSpan.Zero);

    public static bool IsForServerOnly(string packedName) => packedName.StartsWith(Folder, StringComparison.Ordinal);

    public static void Write(string packedFolder, string path)
    {
        var files = FileTree.Files(packedFolder)
            .Where(static file => IsForServerOnly(file.Name) || file.Name.StartsWith(Table.Folder, StringComparison.Ordinal))
            .OrderBy(static file => file.Name, StringComparer.Ordinal);
        using var content = new MemoryStream();
        using (var archive = new ZipArchive(content, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach (var (name, file) in files)
            {
                var entry = archive.CreateEntry(IsForServerOnly(name) ? name[Folder.Length..] : name);
                entry.LastWriteTime = EntryDate;
                using var data = entry.Open();
                data.Write(File.ReadAllBytes(file));
            }
        }
        FileTree.ReplaceFile(path, content.ToArray());
    }
}
