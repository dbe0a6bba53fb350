using System.Collections.Immutable;
using System.Globalization;
using System.Text;
using Vorn.Engine;
using From = Vorn.Core.EFileSources;

namespace Vorn.Core;

/// <summary>Where a file of the server's list is already, in this very version.</summary>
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
/// Says where loaders look for files, in which order, and keeps the lists of what lies where. Before there are lists, all
/// files count as installed.
/// </summary>
public static class LoadResPolicy
{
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

    static ResourceLists Lists => Shared.Of<ResourceLists>();

    static OptionalFiles Optional => Shared.Of<OptionalFiles>();

    // Orders.

    public static void SetPolicy(int id) => Lists.Policy = id;

    public static ImmutableArray<EFileSources> GetCurrentPolicyOrders() => loadPolicy[Lists.Policy];

    // What lies where. Files go by their stored names.

    public static bool IsResExist(EFileSources policy, string path) => policy switch
    {
        From.DataPath => Lists[EPairType.InPackage]?.ContainPathInAll(path) ?? true,
        From.PersistentPath => Lists[EPairType.Persistent]?.ContainPathInAll(path) ?? false,
        _ => true,
    };

    public static bool IsResOpOnServer(string name) => Optional.OnServer?.ContainPathInAll(name) ?? false;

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

    // The lists themselves. Without them, changes of them do nothing.

    public static void InitAllPairs() => Lists.Make();

    public static FileInfoDicPair? FindPairByType(EPairType type) => Lists[type];

    public static void ReadPairFileData(EPairType type, string orgString) => Lists[type]?.ReadFile(orgString);

    public static void WritePersistenToLocal() => Lists[EPairType.Persistent]?.WriteFile();

    public static void WriteTempPersistenToLocal() => Lists[EPairType.TempPersistent]?.WriteFile();

    public static void AppendPersistenToLocal(string content) => Lists[EPairType.Persistent]?.AppendFile(content);

    /// <summary>Notes a file that was just fetched from the content server.</summary>
    /// <param name="bOpCount">Counts it into the progress of the optional files.</param>
    public static void AddPersistentPathToLocalInfo(string path, bool bOpCount)
    {
        if (path.Length == 0 || Optional.OnServer?.FindFileInfoData(path) is not { } file) return;
        // An entry of the version before would take the new file with it.
        Lists[EPairType.Persistent]?.Forget(path);
        Lists[EPairType.Persistent]?.AddOp(file);
        if (bOpCount) Optional.Fetched += file.FileSize;
    }

    public static void AddTempPersistentPathToLocalInfo(FileInfoData? fid)
    {
        if (fid != null) Lists[EPairType.TempPersistent]?.AddHot(fid);
    }

    /// <summary>Notes a required file that has come, for an update that may be broken off.</summary>
    internal static void NoteArrival(FileInfoData file)
    {
        AddTempPersistentPathToLocalInfo(file);
        Lists[EPairType.TempPersistent]?.AppendFile(file.Line);
    }

    /// <summary>Drops entries of files that neither this machine nor the server has.</summary>
    internal static void ForgetLostFiles(FileInfoDic onServer) =>
        Lists[EPairType.Persistent]?.ForgetLostFiles(file => !onServer.ContainPath(file.RelatePath));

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

    /// <summary>Takes the required files of a list over. They lie in their place already.</summary>
    public static void ApplyTempToPersistent(string content)
    {
        if (Lists[EPairType.Persistent] is not { } held) return;
        foreach (var file in FileListText.Read(content).Hot.All)
        {
            held.Forget(file.RelatePath);
            held.AddHot(file);
        }
    }

    /// <summary>The required files that have gone missing.</summary>
    public static Queue<FileInfoData> CheckPersistentRes()
    {
        var missing = new Queue<FileInfoData>();
        Lists[EPairType.Persistent]?.CheckHotResIsExist(missing);
        return missing;
    }

    public static void ResetData()
    {
        foreach (var pair in Lists.All) pair.WriteFile();
        Lists.Drop();
    }

    public static void Destory() // sic
    {
        OpResLoadManager.Instance.OnDestroy();
        Lists.Drop();
    }

    /// <summary>Forgets all that was downloaded and has the program started again.</summary>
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

    /// <summary>Writes all lists into one file, for whoever looks for a fault in them.</summary>
    public static void WriteTestPersistenToLocal()
    {
        var text = $"--------[Persistent]--------\n{Lists[EPairType.Persistent]?.GetFileData()}\n"
            + $"--------[InPackage]--------\n{Lists[EPairType.InPackage]?.GetFileData()}\n"
            + $"--------[Server]--------\n{hotinfofromsevContent}";
        App.Current.Files.Write(PathManager.TestHotInfo(), Encoding.UTF8.GetBytes(text));
    }

    // Optional files.

    /// <summary>What the server offers in the version in force.</summary>
    public static void SaveOptionalList(FileInfoDic? opResList) => Optional.All = opResList;

    /// <summary>Compares the server's list with what there is, beside the main thread, which takes the result up later.</summary>
    public static Task AnalyseOptionalList() =>
        Optional.Analyse(Lists[EPairType.Persistent]?.GetOpInfoDic, Lists[EPairType.InPackage]?.GetOpCount ?? 0);

    /// <summary>Begins to fetch what is missing.</summary>
    public static void OnLoadOptionalRes() => Optional.Load();

    /// <summary>How much is there and how much there will be, in megabytes.</summary>
    public static string GetOptionalProgress()
    {
        var (there, all) = (Optional.Held + Optional.Fetched, Optional.Held + Optional.ToFetch);
        return string.Create(CultureInfo.InvariantCulture, $"{there / 1000:f2}M/{all / 1000:f2}M");
    }

    /// <summary>Kilobytes; 0 when the package brings optional files.</summary>
    public static float GetOpResDownCount() => Optional.InPackage > 0 ? 0 : Optional.Fetched + Optional.Held;

    /// <inheritdoc cref="GetOpResDownCount"/>
    public static float GetOpResMaxCount() => Optional.InPackage > 0 ? 0 : Optional.ToFetch + Optional.Held;

    public static void OpResDownFinish() => Optional.Fetched = Optional.ToFetch;

    static EResPathType Find(EPairType type, FileInfoData fid) => Lists[type]?.GotRes(fid) ?? EResPathType.None;
}
