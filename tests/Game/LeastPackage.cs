using System.Text;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>
/// Adds to a package what the game needs to start, if it isn't there: empty tables, preloaded bundle and list of styles, and a
/// script that has a text for every number. Plain files are also there as the game looks for them when its update has ended, by hashed names and
/// encrypted.
/// </summary>
sealed class LeastPackage(IFileSource package) : IFileSource
{
    const string Folder = "assets/res/", BuiltIn = "assets/Resources";
    const string Preloaded = "pkg/preres.bndl", Style = "ui/styleconfig/style.bndl";

    /// <summary>The stored name of "lua/lua_enter" in an installation without a key of its own.</summary>
    const string FirstScript = $"{BuiltIn}/lua/e1641bfc72364dc6a14c21cd76329811.txt";

    const string Script = """
        function CommonGetExlData(index, key) return index == 1 and "text " .. key or {} end
        function main(option)
          if option < 2 then NotificationManager.Instance:PostCommand("LOGIN_VIEW_LOAD_COMPLETE") end
        end
        """;

    public string Path => package.Path;

    public bool Exists(string name) => package.Exists(name) || Add(name) != null;

    public Stream? Open(string name) => package.Open(name) ?? Add(name);

    public IReadOnlyList<string> List(string folder) =>
        folder == BuiltIn && !package.Exists(FirstScript) ? [.. package.List(folder), FirstScript] : package.List(folder);

    public string? DiskPath(string name) => package.DiskPath(name);

    MemoryStream? Add(string name)
    {
        if (name == FirstScript) return new MemoryStream(AES.Encrypt(Encoding.UTF8.GetBytes(Script), ""));
        if (!name.StartsWith(Folder, StringComparison.Ordinal)) return null;
        var stored = name[Folder.Length..];
        if (IsStored(Preloaded, stored)) return new MemoryStream(new BundleWriter("pkg/preres").ToArray());
        if (IsStored(Style, stored)) return NoStyles();
        return System.IO.Path.GetExtension(stored) switch
        {
            ".bytes" => Lock("exlfile", ResExtType.Excel, stored) ?? new MemoryStream(),
            ".pb" => Lock("pb", ResExtType.Proto, stored),
            _ => null,
        };
    }

    static MemoryStream NoStyles()
    {
        var bundle = new BundleWriter("ui/styleconfig/style");
        bundle.Add("style", "data", default);
        return new MemoryStream(bundle.ToArray());
    }

    static bool IsStored(string bundle, string stored) => stored == bundle || stored == Md5.ChangeFileNameToMd5(bundle, "");

    /// <summary>The plain file that is stored under this name, encrypted.</summary>
    MemoryStream? Lock(string folder, ResExtType kind, string stored)
    {
        var plain = package.List(Folder + folder).FirstOrDefault(file => stored == Md5.ChangeFileNameToMd5(
            System.IO.Path.ChangeExtension(file[Folder.Length..], null), "", kind, withExtName: true));
        return plain == null ? null : new MemoryStream(AES.Encrypt(package.Read(plain)!, ""));
    }
}
