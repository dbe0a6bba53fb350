using System.Globalization;
using System.Text;
using Vorn.Core;

namespace Vorn.Packing;

/// <summary>
/// The versions that the content server offers, a folder each: "hot/res" has what a player needs at first, "optional/res" the
/// rest. They are named by the time of their making, so the newest comes last even if all others are deleted.
/// </summary>
sealed class Versions(string folder, PublisherKey key, TimeProvider time)
{
    /// <summary>Texts are encrypted, downloads come before installed files, and there is no version key.</summary>
    const string CodeLine = "000000000000";

    /// <summary>The signed list has the two others in it.</summary>
    const int Lists = 2;

    const int Kept = 5;

    /// <summary>Adds a version, unless the newest has these very files.</summary>
    public (string Version, bool IsNew) Add(List<StoredFile> files)
    {
        Directory.CreateDirectory(folder);
        var known = Directory.GetDirectories(folder).Select(static path => Path.GetFileName(path)!)
            .Where(static name => !name.EndsWith(".part")).Order(StringComparer.Ordinal).ToList();
        var last = known.LastOrDefault();
        if (last != null && HasSame(last, files)) return (last, false);
        var serial = NextSerial(last);
        var version = serial.ToString("0000'.'0000'.'000000", CultureInfo.InvariantCulture);
        Tree.Replace(Path.Combine(folder, version), part => Fill(part, serial, version, files));
        foreach (var old in known.SkipLast(Kept - 1)) Tree.Delete(Path.Combine(folder, old));
        return (version, true);
    }

    public static byte[] MakeList(string version, FileInfoDic hot, FileInfoDic optional) =>
        Encoding.UTF8.GetBytes(FileListText.Write(version, CodeLine, hot, optional));

    public byte[] ReadList(string version, string name) => File.ReadAllBytes(Path.Combine(folder, version, "hot", "res", name));

    void Fill(string part, long serial, string version, List<StoredFile> files)
    {
        var (hot, optional) = (new FileInfoDic(), new FileInfoDic());
        var proofs = files.ToDictionary(static file => file.Name, static file => file.Proof);
        foreach (var file in files)
        {
            (file.IsOptional ? optional : hot).Add(file.Entry);
            Tree.Write(part, $"{(file.IsOptional ? "optional" : "hot")}/res/{file.Name}", file.Data);
        }
        WriteList($"hot/res/{ResFileManager.infoName}", hot, new FileInfoDic());
        WriteList($"optional/res/{ResFileManager.opinfoName}", new FileInfoDic(), optional);
        Tree.Write(part, $"hot/res/{SignedList.FileName}", SignedList.Write(key.Pair, serial, version, CodeLine, proofs));

        void WriteList(string path, FileInfoDic required, FileInfoDic late)
        {
            var list = MakeList(version, required, late);
            proofs.Add(Path.GetFileName(path), Engine.FileProof.Of(list));
            Tree.Write(part, path, list);
        }
    }

    bool HasSame(string version, List<StoredFile> files)
    {
        // Signed with another key, it's of no use to new installations.
        if (SignedList.Read(ReadList(version, SignedList.FileName), key.Public) is not { } list) return false;
        return list.Count == files.Count + Lists
            && files.TrueForAll(file => list.Find(file.Name) == file.Proof && IsIn(version, file));
    }

    /// <summary>A file may have become optional.</summary>
    bool IsIn(string version, StoredFile file) =>
        File.Exists(Path.Combine(folder, version, file.IsOptional ? "optional" : "hot", "res", file.Name));

    long NextSerial(string? last)
    {
        var now = ReadSerial(time.GetUtcNow().ToString("yyyyMMddHHmmss", CultureInfo.InvariantCulture));
        return last == null ? now : Math.Max(now, ReadSerial(last) + 1);
    }

    static long ReadSerial(string version) => long.Parse(version.Replace(".", ""), CultureInfo.InvariantCulture);
}
