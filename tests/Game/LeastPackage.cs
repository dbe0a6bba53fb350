using System.Text;
using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>
/// Adds to a package what the game needs to start, if it isn't there: empty tables and preloaded bundle, and a script that has a
/// text for every number.
/// </summary>
sealed class LeastPackage(IFileSource package) : IFileSource
{
    const string Preloaded = "assets/res/pkg/preres.bndl";
    const string FirstScript = "assets/Resources/lua/lua_enter.txt";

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
        package.Exists(FirstScript) || !FirstScript.StartsWith(folder) ? package.List(folder) : [.. package.List(folder), FirstScript];

    public string? DiskPath(string name) => package.DiskPath(name);

    static MemoryStream? Add(string name)
    {
        if (name == FirstScript) return new MemoryStream(Encoding.UTF8.GetBytes(Script));
        if (name == Preloaded) return new MemoryStream(new BundleWriter("pkg/preres").ToArray());
        return name.StartsWith("assets/res/exlfile/", StringComparison.Ordinal) ? new MemoryStream() : null;
    }
}
