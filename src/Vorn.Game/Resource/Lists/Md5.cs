using System.Security.Cryptography;
using System.Text;

namespace Vorn.Core;

/// <summary>
/// The names under which files are stored: hashes, so that a package tells nothing of what is in it. Version keys of ""
/// and "00" mean that there is none.
/// </summary>
public static class Md5
{
    /// <summary>Off, files have their logical paths.</summary>
    public static bool NeedMD5
    {
        get => Shared.Of<Switch>().On;
        set => Shared.Of<Switch>().On = value;
    }

    /// <param name="name">A path with its own extension, as bundles have it.</param>
    public static string ChangeFileNameToMd5(string name, string VersionKey)
    {
        if (!NeedMD5) return name;
        var parts = name.Split('.');
        return $"{Hash(parts[0], VersionKey)}.{parts.ElementAtOrDefault(1)}";
    }

    /// <param name="name">A path without extension.</param>
    /// <param name="withExtName">Names that aren't hashed have their extension in any case.</param>
    public static string ChangeFileNameToMd5(string name, string VersionKey, ResExtType extType, bool withExtName)
    {
        var extension = PathManager.ExtensionOf(extType);
        if (!NeedMD5) return name + extension;
        var folder = "";
        if (extType == ResExtType.Lua && Config.PlatForm != "ios")
        {
            // Not by the system's own rules: these paths may come with either kind of slash everywhere.
            name = name.Replace('\\', '/');
            var cut = name.LastIndexOf('/') + 1;
            (folder, name) = (name[..cut], Path.ChangeExtension(name[cut..], null));
        }
        return $"{folder}{Hash(name, VersionKey)}{(withExtName ? extension : "")}";
    }

    /// <summary>Signs the text of a web request.</summary>
    public static string GetResInfoMd5(string name) => Hash(name + Deployment.Current.RequestKey);

    internal static bool IsVersionKey(string key) => key is not ("" or "00");

    static string Hash(string path, string versionKey) =>
        Hash($"{path.Replace('\\', '/')}{Deployment.Current.NameKey}{(IsVersionKey(versionKey) ? versionKey : "")}");

    static string Hash(string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));

    sealed class Switch
    {
        public bool On = true;
    }
}
