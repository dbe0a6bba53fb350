using System.Security.Cryptography;
using System.Text;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A file as packages and the content server hold it: by a name that tells nothing, texts encrypted.</summary>
sealed record StoredFile(string Name, byte[] Data, bool IsOptional, bool IsScript)
{
    /// <summary>Names and keys are the same in all versions, so only what changed is fetched.</summary>
    const string VersionKey = "";

    public FileProof Proof { get; } = FileProof.Of(Data);

    /// <summary>Its entry in a file list.</summary>
    public FileInfoData Entry =>
        new(Name, Convert.ToHexStringLower(MD5.HashData(Data)), Data.Length / 1024f, EResType.None);

    public static StoredFile Make(string path, byte[] data, bool isOptional)
    {
        var id = Path.ChangeExtension(path, null);
        if (path == PathManager.GetPatchPath()) return Keep(path, ResExtType.Excel, data);
        return (path.Split('/')[0], Path.GetExtension(path)) switch
        {
            ("lua", ".txt") => Lock(ResExtType.Lua),
            ("exlfile", ".bytes") => Lock(ResExtType.Excel),
            ("pb", ".pb") => Lock(ResExtType.Proto),
            ("video", ".mp4") => Keep(id, ResExtType.Video, data),
            (_, ".bndl") => new StoredFile(Md5.ChangeFileNameToMd5(path, VersionKey), data, isOptional, false),
            // Asked for by its own name.
            _ => new StoredFile(path, data, isOptional, false),
        };

        StoredFile Keep(string name, ResExtType kind, byte[] content) =>
            new(Md5.ChangeFileNameToMd5(name, VersionKey, kind, withExtName: true), content, isOptional, kind == ResExtType.Lua);

        StoredFile Lock(ResExtType kind) => Keep(id, kind, AES.Encrypt(data, VersionKey));
    }

    /// <summary>Changes with any of the files.</summary>
    public static string Stamp(IEnumerable<KeyValuePair<string, byte[]>> files)
    {
        var lines = files.OrderBy(static file => file.Key, StringComparer.Ordinal)
            .Select(static file => $"{file.Key} {FileProof.Of(file.Value).Hash}\n");
        return FileProof.Of(Encoding.UTF8.GetBytes(string.Concat(lines))).Hash;
    }
}
