using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>Adds to a package what the game needs to start, if it isn't there: empty tables and preloaded bundle.</summary>
sealed class LeastPackage(IFileSource package) : IFileSource
{
    const string Preloaded = "assets/res/pkg/preres.bndl";

    public string Path => package.Path;

    public bool Exists(string name) => package.Exists(name) || Add(name) != null;

    public Stream? Open(string name) => package.Open(name) ?? Add(name);

    public IReadOnlyList<string> List(string folder) => package.List(folder);

    public string? DiskPath(string name) => package.DiskPath(name);

    static MemoryStream? Add(string name)
    {
        if (name == Preloaded) return new MemoryStream(new BundleWriter("pkg/preres").ToArray());
        return name.StartsWith("assets/res/exlfile/", StringComparison.Ordinal) ? new MemoryStream() : null;
    }
}
