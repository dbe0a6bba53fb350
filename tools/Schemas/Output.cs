using System.Text;

namespace Vorn.Schemas;

/// <summary>Writes files only when their content changes, so that a build sees what is new by its time.</summary>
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
        // Two configurations may build at the same time: each file appears whole.
        string draft = $"{path}.{Environment.ProcessId}";
        File.WriteAllBytes(draft, content);
        File.Move(draft, path, overwrite: true);
    }
}
