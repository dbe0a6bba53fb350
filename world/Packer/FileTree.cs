namespace Vorn.Packing;

/// <summary>Helpers for listing and replacing whole directory trees.</summary>
static class FileTree
{
    /// <summary>Lists files recursively, with "/"-separated relative names. Empty if the folder doesn't exist.</summary>
    public static IEnumerable<(string Name, string Path)> Files(string folder) => !Directory.Exists(folder) ? [] : Directory
        .EnumerateFiles(folder, "*", SearchOption.AllDirectories)
        .Select(path => (Path.GetRelativePath(folder, path).Replace('\\', '/'), path));

    public static void Write(string folder, string name, byte[] data)
    {
        var path = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, data);
    }

    /// <summary>Fills a temporary folder and then renames it, so that a partial folder is never visible.</summary>
    public static void Replace(string folder, Action<string> fill)
    {
        var part = folder + ".part";
        Delete(part);
        fill(part);
        Delete(folder);
        Directory.Move(part, folder);
    }

    public static void Delete(string folder)
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
    }
}
