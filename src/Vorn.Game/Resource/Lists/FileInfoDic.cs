using System.Text;

namespace Vorn.Core;

/// <summary>File entries in insertion order, indexed by name because loaders look up every file they open.</summary>
public sealed class FileInfoDic
{
    readonly List<FileInfoData> dataList = [];
    // For duplicate names, holds the first entry.
    readonly Dictionary<string, FileInfoData> byName = [];

    public int Count => dataList.Count;

    internal IReadOnlyList<FileInfoData> All => dataList;

    public FileInfoData? Item(int index) => dataList.Count == 0 ? null : dataList[index];

    /// <summary>Allows duplicates; <see cref="FileInfoDicPair"/> prevents them.</summary>
    public void Add(FileInfoData fileInfoData)
    {
        dataList.Add(fileInfoData);
        byName.TryAdd(fileInfoData.RelatePath, fileInfoData);
    }

    public void Remove(FileInfoData fileInfoData)
    {
        var name = fileInfoData.RelatePath;
        if (!dataList.Remove(fileInfoData) || byName[name] != fileInfoData) return;
        byName.Remove(name);
        if (dataList.Find(file => file.RelatePath == name) is { } next) byName.Add(name, next);
    }

    public void RemoveAt(int index) => Remove(dataList[index]);

    public EFileInfoDataEqualType Got(FileInfoData fileInfoData) =>
        FindFileInfoData(fileInfoData.RelatePath)?.CompareTo(fileInfoData) ?? EFileInfoDataEqualType.None;

    public bool ContainPath(string path) => byName.ContainsKey(path);

    public FileInfoData? FindFileInfoData(string path) => byName.GetValueOrDefault(path);

    public void GetWriteInfo(StringBuilder recorder)
    {
        foreach (var file in dataList) recorder.Append(file.Line);
    }
}

public static class FileInfoCompare
{
    /// <summary>Computes the files to download and to delete. A changed file appears in both lists.</summary>
    /// <param name="beCompareData">The local files.</param>
    /// <param name="targetData">The target files.</param>
    /// <param name="downSize">Increased by the size of the files that are already up to date.</param>
    public static void CompareFileInfo(
        FileInfoDic? beCompareData,
        FileInfoDic? targetData,
        out FileInfoDic? toAddInfoList,
        out FileInfoDic? toDeleteInfoList,
        ref float downSize)
    {
        toAddInfoList = null;
        toDeleteInfoList = null;
        if (beCompareData is not { Count: > 0 })
        {
            toAddInfoList = targetData;
            return;
        }
        if (targetData is not { Count: > 0 })
        {
            toDeleteInfoList = beCompareData;
            return;
        }
        toAddInfoList = new FileInfoDic();
        toDeleteInfoList = new FileInfoDic();
        foreach (var localFile in beCompareData.All)
        {
            if (targetData.Got(localFile) != EFileInfoDataEqualType.same) toDeleteInfoList.Add(localFile);
        }
        foreach (var targetFile in targetData.All)
        {
            if (beCompareData.Got(targetFile) == EFileInfoDataEqualType.same) downSize += targetFile.FileSize;
            else toAddInfoList.Add(targetFile);
        }
    }
}
