using System.Text;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>
/// Wraps a package and supplies any missing file that the game needs to start: empty tables, the preloaded bundle, the style
/// list, and a script that returns a text for every id. Plain files are also served encrypted under their hashed names, which is
/// how the game requests them after the hot update.
/// </summary>
sealed class MinimalPackage(IFileSource package) : IFileSource
{
    const string Folder = "assets/res/", BuiltIn = "assets/Resources";
    const string Preloaded = "pkg/preres.bndl", Style = "ui/styleconfig/style.bndl";

    /// <summary>The hashed name of "lua/lua_enter" in an installation that uses the default key.</summary>
    const string FirstScript = $"{BuiltIn}/lua/e1641bfc72364dc6a14c21cd76329811.txt";

    const string Script = """
        function CommonGetExlData(index, key) return index == 1 and "text " .. key or {} end
        function main(option)
          if option < 2 then NotificationManager.Instance:PostCommand("LOGIN_VIEW_LOAD_COMPLETE") end
        end
        """;

    public string Path => package.Path;

    public bool Exists(string name) => package.Exists(name) || OpenFallback(name) != null;

    public Stream? Open(string name) => package.Open(name) ?? OpenFallback(name);

    public IReadOnlyList<string> List(string folder) =>
        folder == BuiltIn && !package.Exists(FirstScript) ? [.. package.List(folder), FirstScript] : package.List(folder);

    public string? DiskPath(string name) => package.DiskPath(name);

    MemoryStream? OpenFallback(string name)
    {
        if (name == FirstScript) return new MemoryStream(AES.Encrypt(Encoding.UTF8.GetBytes(Script), ""));
        if (!name.StartsWith(Folder, StringComparison.Ordinal)) return null;
        var stored = name[Folder.Length..];
        if (IsStoredNameOf(Preloaded, stored)) return new MemoryStream(new BundleWriter("pkg/preres").ToArray());
        if (IsStoredNameOf(Style, stored)) return EmptyStyleBundle();
        return System.IO.Path.GetExtension(stored) switch
        {
            ".bytes" => OpenEncrypted("exlfile", ResExtType.Excel, stored) ?? new MemoryStream(),
            ".pb" => OpenEncrypted("pb", ResExtType.Proto, stored),
            _ => null,
        };
    }

    static MemoryStream EmptyStyleBundle()
    {
        var bundle = new BundleWriter("ui/styleconfig/style");
        bundle.Add("style", "data", default);
        return new MemoryStream(bundle.ToArray());
    }

    static bool IsStoredNameOf(string bundle, string stored) => stored == bundle || stored == Md5.ChangeFileNameToMd5(bundle, "");

    /// <summary>Finds the plain file with this hashed name and returns it encrypted.</summary>
    MemoryStream? OpenEncrypted(string folder, ResExtType kind, string stored)
    {
        var plain = package.List(Folder + folder).FirstOrDefault(file => stored == Md5.ChangeFileNameToMd5(
            System.IO.Path.ChangeExtension(file[Folder.Length..], null), "", kind, withExtName: true));
        return plain == null ? null : new MemoryStream(AES.Encrypt(package.Read(plain)!, ""));
    }
}
