using System.Security.Cryptography;

namespace Vorn.Packing;

/// <summary>
/// The key pair that signs a world's versions, created on first use. Anyone with the private key file can publish. The public
/// key is written next to it as a .pub file.
/// </summary>
sealed class PublisherKey : IDisposable
{
    PublisherKey(ECDsa pair) => Pair = pair;

    public ECDsa Pair { get; }

    /// <summary>The public key in the format that clients store: Base64 SubjectPublicKeyInfo.</summary>
    public string Public => Convert.ToBase64String(Pair.ExportSubjectPublicKeyInfo());

    public static PublisherKey Open(string path)
    {
        var pair = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        if (File.Exists(path)) pair.ImportFromPem(File.ReadAllText(path));
        else WritePrivateFile(path, pair.ExportPkcs8PrivateKeyPem());
        var key = new PublisherKey(pair);
        File.WriteAllText(Path.ChangeExtension(path, ".pub"), key.Public);
        return key;
    }

    public void Dispose() => Pair.Dispose();

    static void WritePrivateFile(string path, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var file = new StreamWriter(path, options);
        file.Write(text);
    }
}
