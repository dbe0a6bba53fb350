using System.Text;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.Packing.Tests;

/// <summary>Temporary source and output folders for a packer run.</summary>
sealed class PackWorkspace : IDisposable
{
    readonly string root = Directory.CreateTempSubdirectory("vorn-packer-").FullName;

    public PackWorkspace() => Directory.CreateDirectory(Sources);

    public string Sources => Path.Combine(root, "sources");

    public string Output => Path.Combine(root, "output");

    public static string Svg(int width, int height, string color = "#4a8271") => $"""
        <svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">
          <rect width="{width}" height="{height}" fill="{color}"/>
        </svg>
        """;

    public void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public void Write(string path, byte[] content)
    {
        var file = Path.Combine(Sources, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, content);
    }

    public void Delete(string path) => File.Delete(Path.Combine(Sources, path));

    public PackResult Pack() => PackRun.Run(Sources, Output);

    /// <summary>Returns the content of every output file, by relative path.</summary>
    public Dictionary<string, byte[]> Files() => !Directory.Exists(Output) ? [] : Directory
        .EnumerateFiles(Output, "*", SearchOption.AllDirectories)
        .ToDictionary(file => Path.GetRelativePath(Output, file).Replace('\\', '/'), File.ReadAllBytes);

    public void Dispose() => Directory.Delete(root, recursive: true);
}

/// <summary>A headless engine that loads packed bundles.</summary>
sealed class BundleLoader : IDisposable
{
    readonly App app;

    /// <param name="folder">The packer's output folder.</param>
    public BundleLoader(string folder)
    {
        app = new App(new AppSetup { Persistent = new DiskFiles(folder), Echo = line => Lines.Add(line.Text) });
        GameAssets.AddTo(app.Bundles.Types);
    }

    public List<string> Lines { get; } = [];

    public Bundle Open(string file) => app.Bundles.Open($"{app.Files.PersistentPath}/{file}")!;

    public void Dispose() => app.Dispose();
}
