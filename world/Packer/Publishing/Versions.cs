using System.Globalization;
using System.Text;
using Vorn.Core;

namespace Vorn.Packing;

/// <summary>
/// The versions on the content server, one folder each: "hot/res" has the required files and "optional/res" the rest. Versions
/// are named by their creation time, so a new one sorts last even if all earlier ones were deleted.
/// </summary>
sealed class Versions(string folder, PublisherKey key, TimeProvider time)
{
    /// <summary>The file list's flags: texts are encrypted, downloads override installed files, no version key.</summary>
    const string CodeLine = "000000000000";

    /// <summary>Besides the content files, the signed list covers the required and optional file lists.</summary>
    const int FileListCount = 2;

    const int MaxVersions = 5;

    /// <summary>Adds a version, unless the newest version already has exactly these files.</summary>
    public (string Version, bool IsNew) Add(List<StoredFile> files)
    {
        Directory.CreateDirectory(folder);
        // Killed runs have left these.
        foreach (var part in Directory.GetDirectories(folder, "*" + FileTree.PartSuffix)) FileTree.Delete(part);
        var known = Directory.GetDirectories(folder).Select(static path => Path.GetFileName(path)!)
            .Order(StringComparer.Ordinal).ToList();
        var last = known.LastOrDefault();
        if (last != null && HasSameFiles(last, files)) return (last, false);
        var serial = NextSerial(last);
        var version = serial.ToString("0000'.'0000'.'000000", CultureInfo.InvariantCulture);
        FileTree.Replace(Path.Combine(folder, version), part => Fill(part, serial, version, files));
        foreach (var old in known.SkipLast(MaxVersions - 1)) FileTree.Delete(Path.Combine(folder, old));
        return (version, true);
    }

    public static byte[] MakeList(string version, FileInfoDic hot, FileInfoDic optional) =>
        Encoding.UTF8.GetBytes(FileListText.Write(version, CodeLine, hot, optional));

    public byte[] ReadList(string version, string name) => File.ReadAllBytes(Path.Combine(folder, version, "hot", "res", name));

    void Fill(string part, long serial, string version, List<StoredFile> files)
    {
        var (hot, optional) = (new FileInfoDic(), new FileInfoDic());
        var checksums = files.ToDictionary(static file => file.Name, static file => file.Checksum);
        foreach (var file in files)
        {
            (file.IsOptional ? optional : hot).Add(file.Entry);
            FileTree.Write(part, $"{(file.IsOptional ? "optional" : "hot")}/res/{file.Name}", file.Data);
        }
        WriteList($"hot/res/{ResFileManager.infoName}", hot, new FileInfoDic());
        WriteList($"optional/res/{ResFileManager.opinfoName}", new FileInfoDic(), optional);
        FileTree.Write(part, $"hot/res/{SignedList.FileName}", SignedList.Write(key.Pair, serial, version, CodeLine, checksums));

        void WriteList(string path, FileInfoDic required, FileInfoDic optionalFiles)
        {
            var list = MakeList(version, required, optionalFiles);
            checksums.Add(Path.GetFileName(path), Engine.FileChecksum.Of(list));
            FileTree.Write(part, path, list);
        }
    }

    bool HasSameFiles(string version, List<StoredFile> files)
    {
        // A version signed with another key is useless to new installations.
        if (SignedList.Read(ReadList(version, SignedList.FileName), key.Public) is not { } list) return false;
        return list.Count == files.Count + FileListCount
            && files.TrueForAll(file => list.Find(file.Name) == file.Checksum && ExistsInVersion(version, file));
    }

    /// <summary>Checks the file's folder too, because a file may have moved between required and optional.</summary>
    bool ExistsInVersion(string version, StoredFile file) =>
        File.Exists(Path.Combine(folder, version, file.IsOptional ? "optional" : "hot", "res", file.Name));

    long NextSerial(string? last)
    {
        var now = ReadSerial(time.GetUtcNow().ToString("yyyyMMddHHmmss", CultureInfo.InvariantCulture));
        return last == null ? now : Math.Max(now, ReadSerial(last) + 1);
    }

    static long ReadSerial(string version) => long.Parse(version.Replace(".", ""), CultureInfo.InvariantCulture);
}
