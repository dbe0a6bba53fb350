using System.Security.Cryptography;

namespace Vorn.Engine;

/// <summary>Identifies a file's content by length and hash.</summary>
/// <param name="Length">In bytes.</param>
/// <param name="Hash">SHA-256 in lowercase hex.</param>
public sealed record FileChecksum(long Length, string Hash)
{
    /// <summary>Matches no file.</summary>
    public static readonly FileChecksum None = new(0, "");

    public static FileChecksum Of(ReadOnlySpan<byte> file) => new(file.Length, Convert.ToHexStringLower(SHA256.HashData(file)));

    /// <param name="file">A seekable stream, positioned at its start.</param>
    public static FileChecksum Of(Stream file) => new(file.Length, Convert.ToHexStringLower(SHA256.HashData(file)));
}
