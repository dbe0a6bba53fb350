using System.Globalization;
using Vorn.Engine;

namespace Vorn.Core;

public enum LoadType
{
    None,
    Loading,
    Finish,
    Fail,
}

/// <summary>Whether a listed file is required or optional.</summary>
public enum EResType
{
    None,

    /// <summary>Required before the game starts.</summary>
    Hot,

    /// <summary>Optional; downloaded while the game runs.</summary>
    Op,
}

public enum EFileInfoDataEqualType
{
    None,
    samePath,
    same,
}

/// <summary>One entry of a file list.</summary>
/// <param name="relatePath">The stored file name.</param>
/// <param name="md5">Identifies the file's version; never checked against its content.</param>
/// <param name="fileSize">In kilobytes.</param>
public sealed class FileInfoData(string relatePath, string md5, float fileSize, EResType resType)
{
    public string RelatePath => relatePath;

    public string MD5 => md5;

    public float FileSize => fileSize;

    public EResType ResType => resType;

    /// <summary>When the entry describes a file list to download: the local name to save it under.</summary>
    public string SavePath { get; set; } = "";

    public bool Loaded { get; private set; }

    public int FailtureTime { get; private set; } // sic

    public LoadType LoadingType { get; set; }

    /// <summary>Where the download is staged until the whole update has arrived.</summary>
    public string TempFilePath => PathManager.TempInfoPath + relatePath;

    /// <summary>This entry as a line of a file list.</summary>
    internal string Line => string.Create(CultureInfo.InvariantCulture, $"{relatePath} {md5} {fileSize:G7}\n");

    /// <param name="isFinish">True if the request succeeded. A required file must also exist on disk.</param>
    public LoadType SetFinishState(bool isFinish)
    {
        if (!isFinish) return Fail();
        CheckResIsExist(isFinish);
        return LoadingType;
    }

    public void CheckResIsExist(bool isFinish)
    {
        if (resType == EResType.Hot && !App.Current.Files.Exists(TempFilePath))
        {
            Fail();
            return;
        }
        Loaded = isFinish;
        LoadingType = LoadType.Finish;
    }

    internal EFileInfoDataEqualType CompareTo(FileInfoData other)
    {
        if (relatePath != other.RelatePath) return EFileInfoDataEqualType.None;
        return md5 == other.MD5 ? EFileInfoDataEqualType.same : EFileInfoDataEqualType.samePath;
    }

    LoadType Fail()
    {
        FailtureTime++;
        return LoadingType = LoadType.Fail;
    }
}
