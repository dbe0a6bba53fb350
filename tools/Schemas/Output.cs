using System.Text;

namespace Vorn.Schemas;

/// <summary>Writes a file only if its content changed, so that timestamps stay valid for incremental builds.</summary>
static class Output
{
    public static void ReplaceFolder(string folder, IReadOnlyDictionary<string, string> files)
    {
        Directory.CreateDirectory(folder);
        foreach (string path in Directory.GetFiles(folder, "*.cs"))
            if (!files.ContainsKey(Path.GetFileName(path))) File.Delete(path);
        foreach (var (name, text) in files) Replace(Path.Combine(folder, name), Encoding.UTF8.GetBytes(text));
    }

    public static void Replace(string path, byte[] content)
    {
        if (File.Exists(path) && content.AsSpan().SequenceEqual(File.ReadAllBytes(path))) return;
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        // Write and rename atomically: two configurations may be building at the same time.
        string tempPath = $"{path}.{Environment.ProcessId}";
        File.WriteAllBytes(tempPath, content);
        File.Move(tempPath, path, overwrite: true);
    }
}
