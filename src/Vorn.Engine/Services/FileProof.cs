using System.Security.Cryptography;

namespace Vorn.Engine;

/// <summary>Tells one file from all others.</summary>
/// <param name="Length">In bytes.</param>
/// <param name="Hash">SHA-256 as small hexadecimal digits.</param>
public sealed record FileProof(long Length, string Hash)
{
    /// <summary>No file fits it.</summary>
    public static readonly FileProof None = new(0, "");

    public static FileProof Of(ReadOnlySpan<byte> file) => new(file.Length, Convert.ToHexStringLower(SHA256.HashData(file)));
}
