namespace Vorn.Packing;

/// <summary>Folders that are written as a whole.</summary>
static class Tree
{
    /// <summary>All files below a folder, named from there with "/" between the parts; none when it's missing.</summary>
    public static IEnumerable<(string Name, string Path)> Files(string folder) => !Directory.Exists(folder) ? [] : Directory
        .EnumerateFiles(folder, "*", SearchOption.AllDirectories)
        .Select(path => (Path.GetRelativePath(folder, path).Replace('\\', '/'), path));

    public static void Write(string folder, string name, byte[] data)
    {
        var path = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, data);
    }

    /// <summary>A folder gets its name when all is in it.</summary>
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
