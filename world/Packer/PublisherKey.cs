using System.Security.Cryptography;

namespace Vorn.Packing;

/// <summary>
/// Signs the versions of one world. Made on first use; whoever has the file can publish. Beside it lies what installed games
/// know of it.
/// </summary>
sealed class PublisherKey : IDisposable
{
    PublisherKey(ECDsa pair) => Pair = pair;

    public ECDsa Pair { get; }

    /// <summary>As installations know it.</summary>
    public string Public => Convert.ToBase64String(Pair.ExportSubjectPublicKeyInfo());

    public static PublisherKey Open(string path)
    {
        var pair = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        if (File.Exists(path)) pair.ImportFromPem(File.ReadAllText(path));
        else Keep(path, pair.ExportPkcs8PrivateKeyPem());
        var key = new PublisherKey(pair);
        File.WriteAllText(Path.ChangeExtension(path, ".pub"), key.Public);
        return key;
    }

    public void Dispose() => Pair.Dispose();

    static void Keep(string path, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var file = new StreamWriter(path, options);
        file.Write(text);
    }
}
