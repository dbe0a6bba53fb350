using System.Text;

namespace Vorn.Core;

/// <summary>Files in the order in which they were added. Names are found at once: loaders ask for each file they open.</summary>
public sealed class FileInfoDic
{
    readonly List<FileInfoData> dataList = [];
    // Of several with one name the first.
    readonly Dictionary<string, FileInfoData> byName = [];

    public int Count => dataList.Count;

    internal IReadOnlyList<FileInfoData> All => dataList;

    public FileInfoData? Item(int index) => dataList.Count == 0 ? null : dataList[index];

    /// <summary>Takes duplicates; <see cref="FileInfoDicPair"/> lets none come up.</summary>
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
    /// <summary>Tells what to fetch and what to drop. A file in another version is both.</summary>
    /// <param name="beCompareDatas">What there is.</param>
    /// <param name="targetDatas">What is wanted.</param>
    /// <param name="downSize">Grows by the size of what is there already.</param>
    public static void CompareFileInfo(
        FileInfoDic? beCompareDatas,
        FileInfoDic? targetDatas,
        out FileInfoDic? toAddInfoList,
        out FileInfoDic? toDeleteInfoList,
        ref float downSize)
    {
        (toAddInfoList, toDeleteInfoList) = (null, null);
        if (beCompareDatas is not { Count: > 0 })
        {
            toAddInfoList = targetDatas;
            return;
        }
        if (targetDatas is not { Count: > 0 })
        {
            toDeleteInfoList = beCompareDatas;
            return;
        }
        (toAddInfoList, toDeleteInfoList) = (new FileInfoDic(), new FileInfoDic());
        foreach (var held in beCompareDatas.All)
        {
            if (targetDatas.Got(held) != EFileInfoDataEqualType.same) toDeleteInfoList.Add(held);
        }
        foreach (var wanted in targetDatas.All)
        {
            if (beCompareDatas.Got(wanted) == EFileInfoDataEqualType.same) downSize += wanted.FileSize;
            else toAddInfoList.Add(wanted);
        }
    }
}
