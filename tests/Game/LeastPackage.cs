using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>
/// Adds to a package what the game needs to start, if it isn't there: empty tables and preloaded bundle. Plain files are also
/// there as the game looks for them when its update has ended, by hashed names and encrypted.
/// </summary>
sealed class LeastPackage(IFileSource package) : IFileSource
{
    const string Folder = "assets/res/", Preloaded = "pkg/preres.bndl";

    public string Path => package.Path;

    public bool Exists(string name) => package.Exists(name) || Add(name) != null;

    public Stream? Open(string name) => package.Open(name) ?? Add(name);

    public IReadOnlyList<string> List(string folder) => package.List(folder);

    public string? DiskPath(string name) => package.DiskPath(name);

    MemoryStream? Add(string name)
    {
        if (!name.StartsWith(Folder, StringComparison.Ordinal)) return null;
        var stored = name[Folder.Length..];
        if (stored == Preloaded || stored == Md5.ChangeFileNameToMd5(Preloaded, ""))
        {
            return new MemoryStream(new BundleWriter("pkg/preres").ToArray());
        }
        if (!stored.EndsWith(".bytes", StringComparison.Ordinal)) return null;
        var plain = package.List(Folder + "exlfile").FirstOrDefault(file => stored == Md5.ChangeFileNameToMd5(
            System.IO.Path.ChangeExtension(file[Folder.Length..], null), "", ResExtType.Excel, withExtName: true));
        return plain == null ? new MemoryStream() : new MemoryStream(AES.Encrypt(package.Read(plain)!, ""));
    }
}
