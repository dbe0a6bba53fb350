using System.Collections.Immutable;
using System.Globalization;
using System.Text;
using Vorn.Engine;
using From = Vorn.Core.EFileSources;

namespace Vorn.Core;

/// <summary>Where the exact version of a file on the server's list is already stored.</summary>
public enum ENeedDownResPathType
{
    None,
    InPackageHot,
    InPackageOp,
    InPersistentHot,
    InPersistentOp,
    InTempPersistentHot,
}

/// <summary>
/// Defines the order in which loaders search the file sources, and owns each source's file list. Until the lists are created,
/// every file is assumed to be installed.
/// </summary>
public static class LoadResPolicy
{
    /// <summary>Search orders, by their index in <see cref="loadPolicy"/>.</summary>
    internal const int DownloadedInstalledWeb = 0, InstalledWeb = 3, InstalledOnly = 4, DownloadedInstalled = 5;

    static readonly ImmutableArray<ImmutableArray<EFileSources>> loadPolicy =
    [
        [From.PersistentPath, From.DataPath, From.Web],
        [From.DataPath, From.PersistentPath, From.Web],
        [From.PersistentPath, From.Web],
        [From.DataPath, From.Web],
        [From.DataPath],
        [From.PersistentPath, From.DataPath],
        [From.PersistentPath],
        [From.Web],
    ];

    public static int GetCurrentPolicyID => Lists.Policy;

    /// <summary>The server's list of required files, for <see cref="WriteTestPersistenToLocal"/>.</summary>
    public static string hotinfofromsevContent
    {
        get => Lists.ServerText;
        set => Lists.ServerText = value;
    }

    /// <summary>Null until <see cref="SaveOptionalList"/> is called.</summary>
    internal static FileInfoDic? OptionalList => Optional.All;

    static ResourceLists Lists => Shared.Of<ResourceLists>();

    static OptionalFiles Optional => Shared.Of<OptionalFiles>();

    // Search order.

    public static void SetPolicy(int id) => Lists.Policy = id;

    public static ImmutableArray<EFileSources> GetCurrentPolicyOrders() => loadPolicy[Lists.Policy];

    // File lookup, by stored name.

    public static bool IsResExist(EFileSources policy, string path) => policy switch
    {
        From.DataPath => Lists[EPairType.InPackage]?.ContainPathInAll(path) ?? true,
        From.PersistentPath => Lists[EPairType.Persistent]?.ContainPathInAll(path) ?? false,
        _ => true,
    };

    /// <summary>True if a list names the file as installed or downloaded.</summary>
    internal static bool IsListed(string name) => Lists.All.Any(pair => pair.ContainPathInAll(name));

    public static bool IsResOpOnServer(string name) => Optional.OnServer?.ContainPathInAll(name) ?? false;

    /// <summary>True if writing a file with this normalized name would replace, shadow or block a file of the version.</summary>
    internal static bool CollidesWithContent(string name) => Lists.All.SelectMany(static pair => pair.Names)
        .Concat(Optional.All?.All.Select(static file => file.RelatePath) ?? [])
        .Any(listed => DownloadName.Collide(listed, name));

    public static ENeedDownResPathType GetNeedDownPathType(FileInfoData fid) => Find(EPairType.InPackage, fid) switch
    {
        EResPathType.sameHot => ENeedDownResPathType.InPackageHot,
        EResPathType.sameOp => ENeedDownResPathType.InPackageOp,
        _ => Find(EPairType.Persistent, fid) switch
        {
            EResPathType.sameHot => ENeedDownResPathType.InPersistentHot,
            EResPathType.sameOp => ENeedDownResPathType.InPersistentOp,
            _ when Find(EPairType.TempPersistent, fid) == EResPathType.sameHot => ENeedDownResPathType.InTempPersistentHot,
            _ => ENeedDownResPathType.None,
        },
    };

    // File lists. Until they are created, modifying them does nothing.

    public static void InitAllPairs() => Lists.Create();

    public static FileInfoDicPair? FindPairByType(EPairType type) => Lists[type];

    public static void ReadPairFileData(EPairType type, string orgString) => Lists[type]?.ReadFile(orgString);

    public static void WritePersistenToLocal() => Lists[EPairType.Persistent]?.WriteFile();

    public static void WriteTempPersistenToLocal() => Lists[EPairType.TempPersistent]?.WriteFile();

    public static void AppendPersistenToLocal(string content) => Lists[EPairType.Persistent]?.AppendFile(content);

    /// <summary>Records a file that was just downloaded from the content server.</summary>
    /// <param name="bOpCount">Adds the file's size to the optional download progress.</param>
    public static void AddPersistentPathToLocalInfo(string path, bool bOpCount)
    {
        if (path.Length == 0 || Optional.OnServer?.FindFileInfoData(path) is not { } file) return;
        // Drop the old version's entry first: otherwise AddOp would delete the new file.
        Lists[EPairType.Persistent]?.RemoveEntry(path);
        Lists[EPairType.Persistent]?.AddOp(file);
        if (bOpCount) Optional.Fetched += file.FileSize;
    }

    public static void AddTempPersistentPathToLocalInfo(FileInfoData? fid)
    {
        if (fid != null) Lists[EPairType.TempPersistent]?.AddHot(fid);
    }

    /// <summary>Records a downloaded required file on disk, so that an interrupted update can resume.</summary>
    internal static void RecordDownloaded(FileInfoData file)
    {
        AddTempPersistentPathToLocalInfo(file);
        Lists[EPairType.TempPersistent]?.AppendFile(file.Line);
    }

    /// <summary>Lists the download that replaces a corrupt installed file, so that later runs read the download too.</summary>
    internal static void RecordReplacement(string name)
    {
        if (Lists[EPairType.Persistent] is not { } downloads || downloads.ContainPathInAll(name)) return;
        if (Lists[EPairType.InPackage]?.GetHotInfoDic.FindFileInfoData(name) is not { } installed) return;
        downloads.AddHot(installed);
        downloads.WriteFile();
    }

    /// <summary>Removes the entries of files that exist neither locally nor on the server.</summary>
    internal static void RemoveMissingEntries(FileInfoDic onServer) =>
        Lists[EPairType.Persistent]?.RemoveMissingEntries(file => !onServer.ContainPath(file.RelatePath));

    /// <summary>Also deletes the file.</summary>
    public static void RemovePersistentHotResInfo(FileInfoData fid)
    {
        Lists[EPairType.Persistent]?.RemoveHot(fid);
        Lists[EPairType.Persistent]?.DeleteFile(fid);
    }

    public static void RemovePersistentOpResInfo(FileInfoData fid) => Lists[EPairType.Persistent]?.RemoveOp(fid);

    public static void UpdatePersistenVersion(string version) => Lists[EPairType.Persistent]?.UpdateVersion(version);

    public static void UpdateTempPersistenVersion(string version) => Lists[EPairType.TempPersistent]?.UpdateVersion(version);

    public static void SaveTempToPersistent()
    {
        if (Lists[EPairType.TempPersistent] is { } fetched) ApplyTempToPersistent(fetched.GetFileData());
    }

    /// <summary>Adds a list's required files to the persistent list. Does not move the files.</summary>
    public static void ApplyTempToPersistent(string content)
    {
        if (Lists[EPairType.Persistent] is not { } persistent) return;
        foreach (var file in FileListText.Read(content).Hot.All)
        {
            persistent.RemoveEntry(file.RelatePath);
            persistent.AddHot(file);
        }
    }

    /// <summary>Returns the required files that are missing on disk.</summary>
    public static Queue<FileInfoData> CheckPersistentRes()
    {
        var missing = new Queue<FileInfoData>();
        Lists[EPairType.Persistent]?.CheckHotResIsExist(missing);
        return missing;
    }

    public static void ResetData()
    {
        foreach (var pair in Lists.All) pair.WriteFile();
        Lists.Clear();
    }

    public static void Destory() // sic
    {
        OpResLoadManager.Instance.OnDestroy();
        Lists.Clear();
    }

    /// <summary>Deletes all downloads and restarts the game.</summary>
    public static void OnOverInstall()
    {
        OpResLoadManager.Instance.OnDestroy();
        OnPairsReset();
        Config.version = Config.targetVersion = Config.versionSecondLine = "";
        MainUpdate.Instance.ReStartGame();
        NotificationManager.Instance.PostCommand(NoticeCommand.ON_OVER_INSTALL);
    }

    public static void OnPairsReset()
    {
        foreach (var pair in Lists.All) pair.OnOverInstall();
    }

    public static void OnDestroPersistInfo() => Lists[EPairType.Persistent]?.OnOverInstall(); // sic

    public static void OnDestroyTempPersistInfo() => Lists[EPairType.TempPersistent]?.OnOverInstall();

    /// <summary>Dumps all lists into one file for debugging.</summary>
    public static void WriteTestPersistenToLocal()
    {
        var text = $"--------[Persistent]--------\n{Lists[EPairType.Persistent]?.GetFileData()}\n"
            + $"--------[InPackage]--------\n{Lists[EPairType.InPackage]?.GetFileData()}\n"
            + $"--------[Server]--------\n{hotinfofromsevContent}";
        App.Current.Files.Write(PathManager.TestHotInfo(), Encoding.UTF8.GetBytes(text));
    }

    // Optional files.

    /// <summary>Stores the server's list of optional files for the current version.</summary>
    public static void SaveOptionalList(FileInfoDic? opResList) => Optional.All = opResList;

    /// <summary>Compares the server's list with local files on a worker thread, for <see cref="OnLoadOptionalRes"/>.</summary>
    public static Task AnalyseOptionalList() =>
        Optional.Analyse(Lists[EPairType.Persistent]?.GetOpInfoDic, Lists[EPairType.InPackage]?.GetOpCount ?? 0);

    /// <summary>Starts downloading the missing optional files.</summary>
    public static void OnLoadOptionalRes() => Optional.Load();

    /// <summary>Formats the downloaded and total sizes in megabytes.</summary>
    public static string GetOptionalProgress()
    {
        var (present, all) = (Optional.ExistingSize + Optional.Fetched, Optional.ExistingSize + Optional.ToFetch);
        return string.Create(CultureInfo.InvariantCulture, $"{present / 1000:f2}M/{all / 1000:f2}M");
    }

    /// <summary>In kilobytes; 0 if the package includes optional files.</summary>
    public static float GetOpResDownCount() => Optional.InPackage > 0 ? 0 : Optional.Fetched + Optional.ExistingSize;

    /// <inheritdoc cref="GetOpResDownCount"/>
    public static float GetOpResMaxCount() => Optional.InPackage > 0 ? 0 : Optional.ToFetch + Optional.ExistingSize;

    public static void OpResDownFinish() => Optional.Fetched = Optional.ToFetch;

    static EResPathType Find(EPairType type, FileInfoData fid) => Lists[type]?.GotRes(fid) ?? EResPathType.None;
}
