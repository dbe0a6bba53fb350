using System.Security.Cryptography;

namespace Vorn.Server;

/// <summary>The folder where the server stores its persistent data.</summary>
static class DataFolder
{
    const int KeyLength = 21;

    /// <summary>Creates the folder with owner-only access, because it will contain password hashes and a key.</summary>
    public static void Create(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    /// <summary>Reads or creates the key that signs web requests. Clients of this world read the same file.</summary>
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
