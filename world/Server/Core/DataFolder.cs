using System.Security.Cryptography;

namespace Vorn.Server;

/// <summary>The folder that a server keeps its data in.</summary>
static class DataFolder
{
    const int KeyLength = 21;

    /// <summary>Passwords' hashes and a key will lie in it, so a new one is for its owner alone.</summary>
    public static void Create(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    /// <summary>The key that signs web requests. Clients of this world read it from the same file.</summary>
    public static string WebKey(string folder)
    {
        var path = Path.Combine(folder, "web-key");
        var key = File.Exists(path) ? File.ReadAllText(path).Trim() : "";
        if (key.Length == KeyLength) return key;
        key = RandomNumberGenerator.GetHexString(KeyLength, lowercase: true);
        File.WriteAllText(path, key);
        return key;
    }
}
