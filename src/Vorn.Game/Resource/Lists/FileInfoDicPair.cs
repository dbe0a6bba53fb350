using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Where the files of a pair lie.</summary>
public enum EPairType : byte
{
    Persistent,
    InPackage,

    /// <summary>What an unfinished update has fetched so far.</summary>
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

/// <summary>The files of one place, required and optional ones; each name stands in it once.</summary>
public sealed class FileInfoDicPair(EPairType pairType)
{
    const int Hot = 0, Op = 1;

    readonly FileInfoDic[] fileInfoDicArray = [new(), new()];

    public FileInfoDic GetHotInfoDic => fileInfoDicArray[Hot];

    public FileInfoDic GetOpInfoDic => fileInfoDicArray[Op];

    public int GetOpCount => GetOpInfoDic.Count;

    public int GetOpListCount => GetOpInfoDic.Count;

    /// <summary>Of the list that was read, and of the one that will be written.</summary>
    internal string Version { get; private set; } = "";

    static Files Files => App.Current.Files;

    /// <summary>The folder that the pair writes to and deletes in; none for files that are only read.</summary>
    string? Folder => pairType switch
    {
        EPairType.Persistent => PathManager.BaseInfoPath,
        EPairType.TempPersistent => PathManager.TempInfoPath,
        _ => null,
    };

    string? ListPath => Folder == null ? null : $"{Folder}hotInfo.txt";

    public void Reset()
    {
        if (pairType != EPairType.InPackage) Clear();
    }

    /// <summary>Deletes the folder with all that is in it.</summary>
    public void OnOverInstall()
    {
        if (Folder == null) return;
        ResFileManager.DeleteFiles(Folder);
        Clear();
    }

    /// <summary>Adds the files of a list.</summary>
    public void ReadFile(string orgString)
    {
        var list = FileListText.Read(orgString);
        Version = list.Version ?? Version;
        foreach (var file in list.Hot.All) AddHot(file);
        // An update fetches nothing but required files and notes each at the end of its list.
        foreach (var file in list.Optional.All) Add(pairType == EPairType.TempPersistent ? Hot : Op, file);
    }

    public void AddHot(FileInfoData fileInfoData) => Add(Hot, fileInfoData);

    public void AddOp(FileInfoData fileInfoData) => Add(Op, fileInfoData);

    /// <summary>An entry of the same name goes; if it stood for another version, its file goes, too.</summary>
    public void Add(int index, FileInfoData fileInfoData)
    {
        var known = GotRes(fileInfoData);
        if (known is EResPathType.sameHotPath or EResPathType.sameOpPath) DeleteFile(fileInfoData);
        if (known != EResPathType.None) Forget(fileInfoData.RelatePath);
        fileInfoDicArray[index].Add(fileInfoData);
    }

    public void RemoveHot(FileInfoData fileInfoData) => Remove(Hot, fileInfoData);

    public void RemoveOp(FileInfoData fileInfoData) => Remove(Op, fileInfoData);

    /// <summary>Removes the entry of this name, in whatever version.</summary>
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

    /// <summary>Deletes what the player downloaded; what was installed or is still arriving stays.</summary>
    public void DeleteFile(FileInfoData fid)
    {
        var path = PathManager.BaseInfoPath + fid.RelatePath;
        if (pairType == EPairType.Persistent && Files.Exists(path)) Try(() => Files.Delete(path));
    }

    public FileInfoData? FindFileInfoData(string name) =>
        GetHotInfoDic.FindFileInfoData(name) ?? GetOpInfoDic.FindFileInfoData(name);

    public bool ContainPathInHot(string path) => ContainPath(Hot, path);

    public bool ContainPathInOp(string path) => ContainPath(Op, path);

    public bool ContainPathInAll(string path) => ContainPathInHot(path) || ContainPathInOp(path);

    public bool ContainPath(int index, string path) => fileInfoDicArray[index].ContainPath(path);

    public void UpdateVersion(string version) => Version = version;

    /// <summary>The pair as a list.</summary>
    public string GetFileData()
    {
        if (Version.Length == 0) Version = Config.version;
        return FileListText.Write($"{Version}|{Config.packageVersion}", Config.versionSecondLine, GetHotInfoDic, GetOpInfoDic);
    }

    public void WriteFile()
    {
        if (ListPath != null) Try(() => Files.Write(ListPath, ToFile(), lasting: true));
    }

    /// <param name="content">Lines of optional files, since these end the list.</param>
    public void AppendFile(string content)
    {
        if (ListPath == null || content.Length == 0) return;
        Try(() =>
        {
            if (!Files.Exists(ListPath)) Files.Write(ListPath, Encoding.UTF8.Preamble);
            Files.Append(ListPath, Encoding.UTF8.GetBytes(content));
            // An arrival that was noted isn't fetched again. The notes of a running game can wait for the disk.
            if (pairType == EPairType.TempPersistent) Files.Sync(ListPath);
        });
    }

    /// <summary>Queues the required files that have gone missing.</summary>
    public void CheckHotResIsExist(Queue<FileInfoData> list)
    {
        if (pairType != EPairType.Persistent) return;
        foreach (var file in GetHotInfoDic.All.Reverse())
        {
            if (!Files.Exists(PathManager.BaseInfoPath + file.RelatePath)) list.Enqueue(file);
        }
    }

    internal byte[] ToFile() => [.. Encoding.UTF8.Preamble, .. Encoding.UTF8.GetBytes(GetFileData())];

    /// <summary>Drops required files that aren't in the folder, if a test allows it.</summary>
    internal void ForgetLostFiles(Predicate<FileInfoData> test)
    {
        foreach (var file in GetHotInfoDic.All.Where(file => !Files.Exists(Folder + file.RelatePath) && test(file)).ToArray())
        {
            RemoveHot(file);
        }
    }

    /// <summary>Drops the entry of a name and leaves its file alone.</summary>
    internal void Forget(string name)
    {
        foreach (var part in fileInfoDicArray)
        {
            if (part.FindFileInfoData(name) is { } known) part.Remove(known);
        }
    }

    void Clear() => (fileInfoDicArray[Hot], fileInfoDicArray[Op]) = (new FileInfoDic(), new FileInfoDic());

    /// <summary>What a disk refuses is worth a line in the log; the lists in memory stay right for this run.</summary>
    static void Try(Action change)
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
