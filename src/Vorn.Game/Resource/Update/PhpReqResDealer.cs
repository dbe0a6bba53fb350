using System.Globalization;
using Vorn.Engine;
using Tip = Vorn.UI.LoadingView.ELoadTipType;

namespace Vorn.Core;

/// <summary>
/// Runs one update, from the version request to the last download; the steps appear below in order. Files in use are left
/// untouched until all new files have arrived, then <see cref="VersionSwitch"/> swaps them atomically. With a publisher key,
/// the back end only names the version: what to download follows from comparing the local files with the signed list.
/// </summary>
public sealed class PhpReqResDealer
{
    readonly MainUpdate main = MainUpdate.Instance;
    readonly Publisher publisher = Publisher.Instance;
    readonly string? tempVersion;
    readonly BaseDelegate callback;
    readonly BaseDelegate<Tip> tipCallback;
    readonly VersionRequest versionRequest;
    readonly ServerListRequests lists;
    string hotVersion = Config.version, hotSecondLine = Config.versionSecondLine;
    VersionChange change = new();
    bool isHotUpdateEnd;

    /// <summary>Null without a publisher key.</summary>
    FileSurvey? survey;

    /// <summary>The coroutine of step 1 or 2.</summary>
    Routine? routine;

    /// <summary>Null while nothing is downloading.</summary>
    ResFromServerDealer? resFromServerDealer;

    /// <param name="tempVersion">The version of the files left by an unfinished update; empty if there are none.</param>
    /// <param name="callback">Called once all required files are present.</param>
    /// <param name="tipCallback">Shows a status message or dialog to the player.</param>
    public PhpReqResDealer(string? tempVersion, BaseDelegate callback, BaseDelegate<Tip> tipCallback)
    {
        this.tempVersion = tempVersion;
        this.callback = callback;
        this.tipCallback = tipCallback;
        versionRequest = new VersionRequest(main, publisher, hotVersion, hotSecondLine);
        lists = new ServerListRequests(main, ResFileManager.Instance, tipCallback);
    }

    public ELoadCndInfoState CheckCndInfoSuccess => lists.State;

    /// <summary>In megabytes.</summary>
    public float MaxResDownSize { get; private set; }

    // 1. Request the target version.

    public void StartPhpReq()
    {
        Run(versionRequest.Run(OnVersionAccepted, onFailed: () => tipCallback(Tip.PhpFile)));
        if (publisher.IsSigningEnabled) survey ??= new FileSurvey();
    }

    void OnVersionAccepted(VersionOffer offer)
    {
        hotVersion = offer.Version;
        hotSecondLine = offer.CodeLine;
        change = offer.Change;
        PathManager.VornPHPAdress = offer.ContentUrl;
        PathManager.OpInfoUrl = offer.OptionalListUrl;
        Config.targetVersion = hotVersion;
        if (tempVersion != hotVersion) LoadResPolicy.OnDestroyTempPersistInfo();
        LoadOpInfo();
    }

    // 2. Load the list of optional files. With a publisher key, also determine what has changed.

    void LoadOpInfo() => lists.LoadOptional(hotVersion, optional =>
    {
        if (optional == null) return;
        LoadResPolicy.SaveOptionalList(optional);
        if (survey != null) LoadSignedVersion(survey);
        else AnalysePhpData();
    });

    void LoadSignedVersion(FileSurvey localFiles) => lists.LoadRequired(hotVersion, isStaged: true, required =>
    {
        if (required == null) return;
        Run(Reconcile(new SignedVersion(publisher.PendingList!, required, LoadResPolicy.OptionalList!), localFiles));
    });

    IEnumerator<Wait?> Reconcile(SignedVersion version, FileSurvey localFiles)
    {
        while (!localFiles.Completion.IsCompleted) yield return null;
        // Files that a failed survey didn't reach are downloaded again.
        if (localFiles.Completion.Exception is { } error) App.Current.Log.Exception(error.GetBaseException());
        change = version.Reconcile(localFiles);
        AnalysePhpData();
    }

    // 3. Download the changed files.

    void AnalysePhpData()
    {
        if (!change.HasFiles)
        {
            tipCallback(Tip.NewVersion);
            EndUpdateRes();
            return;
        }
        LoadResPolicy.UpdateTempPersistenVersion(hotVersion);
        LoadResPolicy.WriteTempPersistenToLocal();
        MaxResDownSize = change.ToAdd.Sum(static file => file.FileSize) / 1000;
        Download(change.ToAdd, isRepair: false);
    }

    void Download(IEnumerable<FileInfoData> files, bool isRepair)
    {
        resFromServerDealer = new ResFromServerDealer();
        resFromServerDealer.StartLoadRes(new(files), OnDownloaded, _ => tipCallback(Tip.LoadHotRepairFail), isRepair);

        void OnDownloaded()
        {
            if (isRepair) CustomDebug.Log("#hotRes   失败资源下载完毕");
            tipCallback(Tip.DealRes);
            resFromServerDealer = null;
            EndUpdateRes();
        }
    }

    // 4. Switch to the new version.

    void EndUpdateRes()
    {
        InfoCollectionManager.Instance.SendPointInfo("3");
        CustomDebug.Log(
            $"#hotRes   处理热更流程完毕后的数据  {Config.version},hotVersion:{hotVersion},targetVersion:{Config.targetVersion}");
        Config.version = Config.targetVersion = hotVersion;
        Config.versionSecondLine = hotSecondLine;
        CodeLine.Apply(hotSecondLine);
        if (!VersionSwitch.Try(hotVersion, change))
        {
            tipCallback(Tip.LoadHotRepairFail);
            return;
        }
        isHotUpdateEnd = true;
        LoadInfo();
    }

    // 5. Verify that all required files are present. Download any that are missing, and continue with step 4.

    void LoadInfo() => lists.LoadRequired(hotVersion, isStaged: false, required =>
    {
        NativeInterfaceHelp.UnzipResStart();
        if (required != null) OnLoadInfoCallBack(required);
        NativeInterfaceHelp.UnzipResFinish();
    });

    void OnLoadInfoCallBack(FileInfoDic required)
    {
        LoadResPolicy.RemoveMissingEntries(required);
        var check = ResUpdateCheck.Instance;
        var isComplete = check.Check(required);
        LoadResPolicy.OnDestroyTempPersistInfo();
        if (!isComplete)
        {
            StartDownloadFailRes(check.failFileList);
            return;
        }
        tipCallback(Tip.ReadyEnter);
        callback();
    }

    void StartDownloadFailRes(Queue<FileInfoData> missing)
    {
        CustomDebug.Log($"#hotRes 开始下载失败资源 {missing.Count}");
        LoadResPolicy.UpdateTempPersistenVersion(hotVersion);
        tipCallback(Tip.RepairRes);
        Download(missing, isRepair: true);
    }

    // Retries, called when the player confirms a dialog.

    public void OnPhpReqFailTipCallBack() => StartPhpReq();

    public void OpInfoUpdateFailCallback() => LoadOpInfo();

    public void InfoUpdateFailCallback()
    {
        if (survey != null && !isHotUpdateEnd) LoadSignedVersion(survey);
        else LoadInfo();
    }

    /// <summary>Retries the failed downloads, or the version switch if that failed with a disk error.</summary>
    public void HotResUpdateFailCallBack()
    {
        if (resFromServerDealer != null) resFromServerDealer.OnFailLoad();
        else EndUpdateRes();
    }

    // Progress and lifetime.

    /// <summary>Advances the downloads. Called every frame while the network is available.</summary>
    /// <returns>Progress from 0 to 1; 0 while nothing is downloading.</returns>
    public float GetResPercent() => resFromServerDealer?.Update() ?? 0;

    public string GetResDownSize()
    {
        if (resFromServerDealer == null || MaxResDownSize == 0) return "";
        return string.Create(CultureInfo.InvariantCulture, $"{resFromServerDealer.DownSize / 1000:f2}M/{MaxResDownSize:f2}M");
    }

    public void NetworkNotReachable(bool isNetwork) => resFromServerDealer?.OnNetWorkRecover(isNetwork);

    /// <summary>Saves the current file lists, because the app may be about to exit.</summary>
    public void WriteHotResServerReport()
    {
        if (isHotUpdateEnd) LoadResPolicy.WritePersistenToLocal();
        else if (resFromServerDealer != null) LoadResPolicy.WriteTempPersistenToLocal();
    }

    /// <summary>Last resort when the files can't be made to match: discards all downloads and restarts the game.</summary>
    public void RepairRes()
    {
        CustomDebug.LogError("#hotRes  热更结束后检测资源不匹配,重新覆盖安装");
        main.RepairRes();
    }

    /// <summary>Adopts files that the host application unpacked into the staging folder. No current host does that.</summary>
    /// <param name="codeLine">The unpacked files' code line. If it marks an expansion file, other downloads are deleted.</param>
    public void CopyFilesFromTempRes(string codeLine) => ObbDelivery.AdoptUnpackedFiles(codeLine);

    /// <summary>Cancels the running step; neither callback is called afterwards.</summary>
    public void OnDestroy()
    {
        routine?.Stop();
        lists.Cancel();
        resFromServerDealer?.Cancel();
        resFromServerDealer = null;
    }

    void Run(IEnumerator<Wait?> step)
    {
        routine?.Stop();
        routine = main.Start(step);
    }
}
