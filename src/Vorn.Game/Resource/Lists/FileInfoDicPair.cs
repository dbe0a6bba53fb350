using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Where a pair's files are stored.</summary>
public enum EPairType : byte
{
    Persistent,
    InPackage,

    /// <summary>Files downloaded so far by an unfinished update.</summary>
    TempPersistent,
    FromServer,
}

public enum EResPathType
{
    None,
    sameHot,
    sameOp,
    sameHotPath,
    sameOpPath,
}

/// <summary>The required (hot) and optional (op) files of one storage location. Names are unique across both.</summary>
public sealed class FileInfoDicPair(EPairType pairType)
{
    const int Hot = 0, Op = 1;

    readonly FileInfoDic[] fileInfoDicArray = [new(), new()];

    public FileInfoDic GetHotInfoDic => fileInfoDicArray[Hot];

    public FileInfoDic GetOpInfoDic => fileInfoDicArray[Op];

    public int GetOpCount => GetOpInfoDic.Count;

    public int GetOpListCount => GetOpInfoDic.Count;

    /// <summary>The version read from the file list, and written back with it.</summary>
    internal string Version { get; private set; } = "";

    internal IEnumerable<string> Names => GetHotInfoDic.All.Concat(GetOpInfoDic.All).Select(static file => file.RelatePath);

    static Files Files => App.Current.Files;

    /// <summary>The folder this pair may modify; null for read-only locations.</summary>
    string? Folder => pairType switch
    {
        EPairType.Persistent => PathManager.BaseInfoPath,
        EPairType.TempPersistent => PathManager.TempInfoPath,
        _ => null,
    };

    string? ListPath => Folder == null ? null : Folder + PathManager.LocalListName;

    public void Reset()
    {
        if (pairType != EPairType.InPackage) Clear();
    }

    /// <summary>Deletes the folder and its contents.</summary>
    public void OnOverInstall()
    {
        if (Folder == null) return;
        ResFileManager.DeleteFiles(Folder);
        Clear();
    }

    /// <summary>Parses a file list and adds its entries.</summary>
    public void ReadFile(string orgString)
    {
        var list = FileListText.Read(orgString);
        Version = list.Version ?? Version;
        foreach (var file in list.Hot.All) AddHot(file);
        // An update downloads only required files, but appends them to the end of its list, after the "[op]" line.
        foreach (var file in list.Optional.All) Add(pairType == EPairType.TempPersistent ? Hot : Op, file);
    }

    public void AddHot(FileInfoData fileInfoData) => Add(Hot, fileInfoData);

    public void AddOp(FileInfoData fileInfoData) => Add(Op, fileInfoData);

    /// <summary>Replaces any entry with the same name. If that entry was another version, its file is deleted too.</summary>
    public void Add(int index, FileInfoData fileInfoData)
    {
        var known = GotRes(fileInfoData);
        if (known is EResPathType.sameHotPath or EResPathType.sameOpPath) DeleteFile(fileInfoData);
        if (known != EResPathType.None) RemoveEntry(fileInfoData.RelatePath);
        fileInfoDicArray[index].Add(fileInfoData);
    }

    public void RemoveHot(FileInfoData fileInfoData) => Remove(Hot, fileInfoData);

    public void RemoveOp(FileInfoData fileInfoData) => Remove(Op, fileInfoData);

    /// <summary>Removes the entry with this name, regardless of version.</summary>
    public void Remove(int index, FileInfoData fileInfoData)
    {
        var part = fileInfoDicArray[index];
        if (part.FindFileInfoData(fileInfoData.RelatePath) is { } known) part.Remove(known);
    }

    public EResPathType GotRes(FileInfoData fileInfoData) => GetHotInfoDic.Got(fileInfoData) switch
    {
        EFileInfoDataEqualType.same => EResPathType.sameHot,
        EFileInfoDataEqualType.samePath => EResPathType.sameHotPath,
        _ => GetOpInfoDic.Got(fileInfoData) switch
        {
            EFileInfoDataEqualType.same => EResPathType.sameOp,
            EFileInfoDataEqualType.samePath => EResPathType.sameOpPath,
            _ => EResPathType.None,
        },
    };

    /// <summary>Deletes a downloaded file. Installed and staged files are never deleted.</summary>
    public void DeleteFile(FileInfoData fid)
    {
        var path = PathManager.BaseInfoPath + fid.RelatePath;
        if (pairType == EPairType.Persistent && Files.Exists(path)) TryDiskOperation(() => Files.Delete(path));
    }

    public FileInfoData? FindFileInfoData(string name) =>
        GetHotInfoDic.FindFileInfoData(name) ?? GetOpInfoDic.FindFileInfoData(name);

    public bool ContainPathInHot(string path) => ContainPath(Hot, path);

    public bool ContainPathInOp(string path) => ContainPath(Op, path);

    public bool ContainPathInAll(string path) => ContainPathInHot(path) || ContainPathInOp(path);

    public bool ContainPath(int index, string path) => fileInfoDicArray[index].ContainPath(path);

    public void UpdateVersion(string version) => Version = version;

    /// <summary>Serializes the pair as a file list.</summary>
    public string GetFileData()
    {
        if (Version.Length == 0) Version = Config.version;
        return FileListText.Write($"{Version}|{Config.packageVersion}", Config.versionSecondLine, GetHotInfoDic, GetOpInfoDic);
    }

    public void WriteFile()
    {
        if (ListPath != null) TryDiskOperation(() => Files.Write(ListPath, ToFile(), durable: true));
    }

    /// <param name="content">Lines for optional files, since those form the last section of the list.</param>
    public void AppendFile(string content)
    {
        if (ListPath == null || content.Length == 0) return;
        TryDiskOperation(() =>
        {
            if (!Files.Exists(ListPath)) Files.Write(ListPath, Encoding.UTF8.Preamble);
            Files.Append(ListPath, Encoding.UTF8.GetBytes(content));
            // Flush update progress so that finished files aren't downloaded again. Don't block a running game on the disk.
            if (pairType == EPairType.TempPersistent) Files.Sync(ListPath);
        });
    }

    /// <summary>Enqueues the required files that are missing on disk.</summary>
    public void CheckHotResIsExist(Queue<FileInfoData> list)
    {
        if (pairType != EPairType.Persistent) return;
        foreach (var file in GetHotInfoDic.All.Reverse())
        {
            if (!Files.Exists(PathManager.BaseInfoPath + file.RelatePath)) list.Enqueue(file);
        }
    }

    internal byte[] ToFile() => [.. Encoding.UTF8.Preamble, .. Encoding.UTF8.GetBytes(GetFileData())];

    /// <summary>Removes the entries of required files that are missing on disk and match the predicate.</summary>
    internal void RemoveMissingEntries(Predicate<FileInfoData> match)
    {
        foreach (var file in GetHotInfoDic.All.Where(file => !Files.Exists(Folder + file.RelatePath) && match(file)).ToArray())
        {
            RemoveHot(file);
        }
    }

    /// <summary>Removes the entry with this name without deleting its file.</summary>
    internal void RemoveEntry(string name)
    {
        foreach (var part in fileInfoDicArray)
        {
            if (part.FindFileInfoData(name) is { } known) part.Remove(known);
        }
    }

    /// <summary>Removes all entries without deleting their files.</summary>
    internal void Clear()
    {
        fileInfoDicArray[Hot] = new FileInfoDic();
        fileInfoDicArray[Op] = new FileInfoDic();
    }

    /// <summary>Disk errors are only logged; the in-memory lists stay correct for this run.</summary>
    static void TryDiskOperation(Action change)
    {
        try
        {
            change();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            App.Current.Log.Error($"#hotRes {e.Message}");
        }
    }
}
