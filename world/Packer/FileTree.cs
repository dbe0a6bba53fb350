namespace Vorn.Packing;

/// <summary>Helpers for listing directory trees, and for replacing them and single files.</summary>
static class FileTree
{
    /// <summary>Added to the name of a file or folder until it is complete.</summary>
    public const string PartSuffix = ".part";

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

    /// <summary>Writes a temporary file and then renames it, so that a partial file is never visible.</summary>
    /// <param name="isPrivate">Only the user may read the file.</param>
    public static void ReplaceFile(string path, byte[] data, bool isPrivate = false)
    {
        var part = path + PartSuffix;
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (isPrivate && !OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        try
        {
            using (var file = new FileStream(part, options)) file.Write(data);
            File.Move(part, path, overwrite: true);
        }
        catch
        {
            File.Delete(part);
            throw;
        }
    }

    /// <summary>Fills a temporary folder and then renames it, so that a partial folder is never visible.</summary>
    public static void Replace(string folder, Action<string> fill)
    {
        var part = folder + PartSuffix;
        Delete(part);
        try
        {
            fill(part);
        }
        catch
        {
            Delete(part);
            throw;
        }
        Delete(folder);
        Directory.Move(part, folder);
    }

    public static void Delete(string folder)
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
    }
}
