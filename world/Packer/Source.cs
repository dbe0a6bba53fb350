using System.Security.Cryptography;

namespace Vorn.Packing;

/// <summary>A file of the content folder, named "name.kind", such as "lake.material.json".</summary>
sealed class Source
{
    readonly string file;
    byte[]? bytes, hash;

    /// <param name="path">Below the content folder, parted by "/".</param>
    /// <param name="file">Where its bytes are.</param>
    public Source(string path, string file)
    {
        this.file = file;
        Path = path;
        var fileName = path[(path.LastIndexOf('/') + 1)..];
        var dot = fileName.IndexOf('.');
        (Name, Kind) = dot < 0 ? (fileName, "") : (fileName[..dot], fileName[(dot + 1)..]);
        Id = path[..(path.Length - fileName.Length + Name.Length)];
    }

    public string Path { get; }

    /// <summary>Its path without kind: what other sources call it.</summary>
    public string Id { get; }

    public string Name { get; private init; }

    public string Kind { get; init; }

    public byte[] Bytes => bytes ??= File.ReadAllBytes(file);

    public byte[] Hash => hash ??= SHA256.HashData(Bytes);

    /// <summary>Something in this file that counts as a source of its own.</summary>
    public Source Part(string name, string kind, byte[] part) => new(Path, file) { Name = name, Kind = kind, bytes = part };
}
