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

/// <summary>Why a file is in a list.</summary>
public enum EResType
{
    None,

    /// <summary>To be there before the game starts.</summary>
    Hot,

    /// <summary>To be fetched while the game runs.</summary>
    Op,
}

public enum EFileInfoDataEqualType
{
    None,
    samePath,
    same,
}

/// <summary>One file of a list.</summary>
/// <param name="relatePath">Its stored name.</param>
/// <param name="md5">Tells one version of it from another; nobody computes it from the file.</param>
/// <param name="fileSize">In kilobytes.</param>
public sealed class FileInfoData(string relatePath, string md5, float fileSize, EResType resType)
{
    public string RelatePath => relatePath;

    public string MD5 => md5;

    public float FileSize => fileSize;

    public EResType ResType => resType;

    /// <summary>For a list that is fetched: the name under which it's kept.</summary>
    public string SavePath { get; set; } = "";

    public bool Loaded { get; private set; }

    public int FailtureTime { get; private set; } // sic

    public LoadType LoadingType { get; set; }

    /// <summary>Where it waits for the others of its version.</summary>
    public string TempFilePath => PathManager.TempInfoPath + relatePath;

    /// <summary>Its line in a list.</summary>
    internal string Line => string.Create(CultureInfo.InvariantCulture, $"{relatePath} {md5} {fileSize:G7}\n");

    /// <param name="isFinish">Its request ended well; that it's really there is looked up.</param>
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
