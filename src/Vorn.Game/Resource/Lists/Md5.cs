using System.Security.Cryptography;
using System.Text;

namespace Vorn.Core;

/// <summary>
/// Computes stored file names. Names are hashed so that a package doesn't reveal its contents. A version key of "" or "00"
/// means no key.
/// </summary>
public static class Md5
{
    /// <summary>When false, files are stored under their logical paths.</summary>
    public static bool NeedMD5
    {
        get => Shared.Of<HashingState>().Enabled;
        set => Shared.Of<HashingState>().Enabled = value;
    }

    /// <param name="name">A path that includes its extension, such as a bundle path.</param>
    public static string ChangeFileNameToMd5(string name, string VersionKey)
    {
        if (!NeedMD5) return name;
        var parts = name.Split('.');
        return $"{Hash(parts[0], VersionKey)}.{parts.ElementAtOrDefault(1)}";
    }

    /// <param name="name">A path without extension.</param>
    /// <param name="withExtName">Ignored when hashing is disabled: unhashed names always get the extension.</param>
    public static string ChangeFileNameToMd5(string name, string VersionKey, ResExtType extType, bool withExtName)
    {
        var extension = PathManager.ExtensionOf(extType);
        if (!NeedMD5) return name + extension;
        var folder = "";
        if (extType == ResExtType.Lua && Config.PlatForm != "ios")
        {
            // Normalize by hand: these paths may use either kind of slash on any platform.
            name = name.Replace('\\', '/');
            var nameStart = name.LastIndexOf('/') + 1;
            folder = name[..nameStart];
            name = Path.ChangeExtension(name[nameStart..], null);
        }
        return $"{folder}{Hash(name, VersionKey)}{(withExtName ? extension : "")}";
    }

    /// <summary>Computes the signature of a web request's text.</summary>
    public static string GetResInfoMd5(string name) => Hash(name + Deployment.Current.RequestKey);

    internal static bool IsVersionKey(string key) => key is not ("" or "00");

    static string Hash(string path, string versionKey) =>
        Hash($"{path.Replace('\\', '/')}{Deployment.Current.NameKey}{(IsVersionKey(versionKey) ? versionKey : "")}");

    static string Hash(string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));

    sealed class HashingState
    {
        public bool Enabled = true;
    }
}
