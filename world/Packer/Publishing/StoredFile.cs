using System.Security.Cryptography;
using System.Text;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A file as stored in packages and on the content server: hashed name, and encrypted if it is text.</summary>
sealed record StoredFile(string Name, byte[] Data, bool IsOptional, bool IsScript)
{
    /// <summary>Empty, so that names and keys are stable across versions and only changed files are downloaded.</summary>
    const string VersionKey = "";

    public FileChecksum Checksum { get; } = FileChecksum.Of(Data);

    /// <summary>This file's entry in a file list.</summary>
    public FileInfoData Entry =>
        new(Name, Convert.ToHexStringLower(MD5.HashData(Data)), Data.Length / 1024f, EResType.None);

    public static StoredFile Make(string path, byte[] data, bool isOptional)
    {
        var id = Path.ChangeExtension(path, null);
        if (path == PathManager.GetPatchPath()) return Store(path, ResExtType.Excel, data);
        return (path.Split('/')[0], Path.GetExtension(path)) switch
        {
            ("lua", ".txt") => Encrypt(ResExtType.Lua),
            ("exlfile", ".bytes") => Encrypt(ResExtType.Excel),
            ("pb", ".pb") => Encrypt(ResExtType.Proto),
            ("video", ".mp4") => Store(id, ResExtType.Video, data),
            (_, ".bndl") => new StoredFile(Md5.ChangeFileNameToMd5(path, VersionKey), data, isOptional, false),
            // The game requests other files by their original name.
            _ => new StoredFile(path, data, isOptional, false),
        };

        StoredFile Store(string name, ResExtType kind, byte[] content) =>
            new(Md5.ChangeFileNameToMd5(name, VersionKey, kind, withExtName: true), content, isOptional, kind == ResExtType.Lua);

        StoredFile Encrypt(ResExtType kind) => Store(id, kind, AES.Encrypt(data, VersionKey));
    }

    /// <summary>Returns a hash over the names and contents of all the files.</summary>
    public static string Stamp(IEnumerable<KeyValuePair<string, byte[]>> files)
    {
        var lines = files.OrderBy(static file => file.Key, StringComparer.Ordinal)
            .Select(static file => $"{file.Key} {FileChecksum.Of(file.Value).Hash}\n");
        return FileChecksum.Of(Encoding.UTF8.GetBytes(string.Concat(lines))).Hash;
    }
}
