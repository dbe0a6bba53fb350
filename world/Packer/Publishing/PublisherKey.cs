using System.Security.Cryptography;
using System.Text;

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
        else FileTree.ReplaceFile(path, Encoding.ASCII.GetBytes(pair.ExportPkcs8PrivateKeyPem()), isPrivate: true);
        var key = new PublisherKey(pair);
        FileTree.ReplaceFile(Path.ChangeExtension(path, ".pub"), Encoding.ASCII.GetBytes(key.Public));
        return key;
    }

    public void Dispose() => Pair.Dispose();
}
