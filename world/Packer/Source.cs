using System.Security.Cryptography;

namespace Vorn.Packing;

/// <summary>A file in the content folder, named "name.kind", such as "lake.material.json".</summary>
sealed class Source
{
    readonly string file;
    byte[]? bytes, hash;

    /// <param name="path">Relative to the content folder, with "/" separators.</param>
    /// <param name="file">The file on disk to read the bytes from.</param>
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

    /// <summary>The path without the kind suffix. Other sources reference this one by it.</summary>
    public string Id { get; }

    public string Name { get; private init; }

    public string Kind { get; init; }

    public byte[] Bytes => bytes ??= File.ReadAllBytes(file);

    public byte[] Hash => hash ??= SHA256.HashData(Bytes);

    /// <summary>Creates a source for a part of this file, such as one image of an SVG sheet.</summary>
    public Source Part(string name, string kind, byte[] part) => new(Path, file) { Name = name, Kind = kind, bytes = part };
}
