using System.Globalization;
using Vorn.Engine;
using Tip = Vorn.UI.LoadingView.ELoadTipType;

namespace Vorn.Core;

/// <summary>The state of the current file list download.</summary>
public enum ELoadCndInfoState
{
    None,
    OpInfoActive,
    InfoActive,
    Success,
    Fail,
}

/// <summary>
/// Runs one update, from the version request to the last download; the steps appear below in order. Files in use are left
/// untouched until all new files have arrived, then <see cref="VersionSwitch"/> swaps them atomically. With a publisher key,
/// the back end only names the version: what to download follows from comparing the local files with the signed list.
/// </summary>
/// <param name="tempVersion">The version of the files left by an unfinished update; empty if there are none.</param>
/// <param name="callback">Called once all required files are present.</param>
/// <param name="tipCallback">Shows a status message or dialog to the player.</param>
public sealed class PhpReqResDealer(string? tempVersion, BaseDelegate callback, BaseDelegate<Tip> tipCallback)
{
    /// <summary>The number of automatic version requests before the player is prompted to retry.</summary>
    const int MaxAutomaticRequests = 6;

    readonly string orgVersion = Config.version;
    BaseDelegate? callback = callback;
    BaseDelegate<Tip>? tipCallback = tipCallback;
    string hotVersion = Config.version, hotSecondLine = Config.versionSecondLine;
    VersionChange change = VersionChange.Read(null);
    ResFromServerDealer? resFromServerDealer;
    FileInfoDic optionalFiles = new();
    // Null without a publisher key.
    FileSurvey? survey;
    int phpReqCount;
    bool isPhpReqSuccess, isHotUpdateEnd;
    string phpReqAddres = ""; // sic

    public ELoadCndInfoState CheckCndInfoSuccess { get; private set; }

    /// <summary>In megabytes.</summary>
    public float MaxResDownSize { get; private set; }

    static MainUpdate Main => MainUpdate.Instance;

    // 1. Request the target version.

    public void StartPhpReq()
    {
        isPhpReqSuccess = false;
        Main.ShowConnecting(GameTips.ResVersionReqTip, 1);
        Main.Start(RequestVersion());
        if (Publisher.Instance.IsSigningEnabled) survey ??= new FileSurvey();
    }

    IEnumerator<Wait?> RequestVersion()
    {
        phpReqCount++;
        var form = new SignedForm { { "version", orgVersion }, { "method", "source.get_source_list" } };
        phpReqAddres = $"{PathManager.VornPHPPort}/?{form.ToQuery()}";
        CustomDebug.Log($"RequestVersion phpReqAddres:{phpReqAddres}");
        using var request = form.Post(PathManager.VornPHPPort, BackEnd.StartUpTimeout);
        yield return request;
        InfoCollectionManager.Instance.SendPointInfo("2");
        Main.HideReconnectTipView();
        if (request.Error.Length == 0)
        {
            DealOnPhpReturn(request.Text);
            yield break;
        }
        CustomDebug.LogError(
            $"#hotRes  error phpReqAddres: {phpReqAddres},error:{request.Error},wReq.timeout:{BackEnd.StartUpTimeout}");
        DealPhpFailedData();
    }

    void DealOnPhpReturn(string content)
    {
        if (isPhpReqSuccess || callback == null) return;
        isPhpReqSuccess = true;
        CustomDebug.Log($"#hotRes  php 数据返回:{content.Length},content:{content}");
        var response = Records.Read<HttpRspInfo>(content);
        switch (response?.state)
        {
            case "success":
                NotificationManager.Instance.PostCommand(NoticeCommand.HOT_RES_DATA_BACK);
                Main.Start(AcceptVersion(response, VersionChange.Read(response.data)));
                break;
            case "failed":
                InfoCollectionManager.Instance.SendPointInfo("202");
                CustomDebug.LogError($"#hotRes  请求热更版本返回数据失败  phpReqAddres: {phpReqAddres}");
                DealPhpFailedData();
                break;
            default:
                CustomDebug.LogError($"#hotRes  请求热更版本返回数据错误 php.error{content},phpReqAddres:{phpReqAddres}");
                DealPhpFailedData();
                break;
        }
    }

    void DealPhpFailedData()
    {
        if (phpReqCount < MaxAutomaticRequests) StartPhpReq();
        else ShowTip(Tip.PhpFile);
    }

    public void OnPhpReqFailTipCallBack() => StartPhpReq();

    /// <summary>Validates the offered version and starts updating to it. A rejected version changes no state.</summary>
    IEnumerator<Wait?> AcceptVersion(HttpRspInfo response, VersionChange offeredChange)
    {
        var version = offeredChange.Version ?? hotVersion;
        var codeLine = offeredChange.CodeLine ?? hotSecondLine;
        var isSecure = Deployment.IsSecureUrl(response.url) && Deployment.IsSecureUrl(response.opurl);
        var rejection = isSecure ? null : "it has no safe address";
        if (rejection == null && Publisher.Instance.IsSigningEnabled)
        {
            var address = $"{response.url}/{version}/{Config.hot}/res/{SignedList.FileName}";
            using var list = App.Current.Web.Get(address, BackEnd.StartUpTimeout);
            yield return list;
            rejection = list.Error.Length > 0 ? list.Error : Publisher.Instance.ValidateVersion(list.Bytes, version, codeLine);
        }
        if (callback == null) yield break;
        if (rejection != null)
        {
            CustomDebug.LogError($"#hotRes Version {version} is refused: {rejection}");
            DealPhpFailedData();
            yield break;
        }
        (change, hotVersion, hotSecondLine) = (offeredChange, version, codeLine);
        (PathManager.VornPHPAdress, PathManager.OpInfoUrl) = (response.url, response.opurl);
        Config.targetVersion = hotVersion;
        if (tempVersion != hotVersion) LoadResPolicy.OnDestroyTempPersistInfo();
        LoadOpInfo();
    }

    // 2. Load the list of optional files, and determine what has changed.

    void LoadOpInfo()
    {
        ShowTip(Tip.VerifyRes);
        CheckCndInfoSuccess = ELoadCndInfoState.OpInfoActive;
        Main.HideLoadingTip();
        Main.ShowConnecting(GameTips.LoadingOpInfoTip, 1);
        ResFileManager.Instance.LoadCdnOpInfo(hotVersion, OnLoadOpInfoCallBack);
    }

    void OnLoadOpInfoCallBack(FileInfoDic? list)
    {
        if (!CheckListResult(list, Tip.LoadOpInfoFail)) return;
        LoadResPolicy.SaveOptionalList(list);
        optionalFiles = list!;
        if (survey != null) LoadInfo();
        else ApplyChange();
    }

    void OnStagedInfoLoaded(FileInfoDic? list)
    {
        if (!CheckListResult(list, Tip.LoadHotInfoFail)) return;
        Main.Start(CompareWith(new SignedVersion(Publisher.Instance.PendingList!, list!, optionalFiles)));
    }

    IEnumerator<Wait?> CompareWith(SignedVersion version)
    {
        while (!survey!.Completion.IsCompleted) yield return null;
        if (callback == null) yield break;
        // Files that a failed survey didn't reach are downloaded again.
        if (survey.Completion.Exception is { } error) App.Current.Log.Exception(error.GetBaseException());
        change = version.Reconcile(survey);
        ApplyChange();
    }

    void ApplyChange()
    {
        if (change.HasFiles)
        {
            AnalysePhpData();
            return;
        }
        ShowTip(Tip.NewVersion);
        EndUpdateRes();
    }

    public void OpInfoUpdateFailCallback() => LoadOpInfo();

    bool CheckListResult(FileInfoDic? list, Tip failure)
    {
        Main.HideReconnectTipView();
        CheckCndInfoSuccess = list == null ? ELoadCndInfoState.Fail : ELoadCndInfoState.Success;
        if (list == null) ShowTip(failure);
        return list != null && callback != null;
    }

    // 3. Download the required files.

    void AnalysePhpData()
    {
        LoadResPolicy.UpdateTempPersistenVersion(hotVersion);
        LoadResPolicy.WriteTempPersistenToLocal();
        MaxResDownSize = change.ToAdd.Sum(static file => file.FileSize) / 1000;
        Download(change.ToAdd, isFail: false);
    }

    void Download(IEnumerable<FileInfoData> files, bool isFail)
    {
        resFromServerDealer = new ResFromServerDealer();
        resFromServerDealer.StartLoadRes(new Queue<FileInfoData>(files), OnDownloaded, OnDownloadFailed, isFail);

        void OnDownloaded()
        {
            if (isFail) CustomDebug.Log("#hotRes   失败资源下载完毕");
            ShowTip(Tip.DealRes);
            resFromServerDealer = null;
            EndUpdateRes();
        }
    }

    void OnDownloadFailed(FileInfoData file) => ShowTip(Tip.LoadHotRepairFail);

    /// <summary>Retries the failed downloads, or the version switch if that failed with a disk error.</summary>
    public void HotResUpdateFailCallBack()
    {
        if (resFromServerDealer != null) resFromServerDealer.OnFailLoad();
        else EndUpdateRes();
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
            ShowTip(Tip.LoadHotRepairFail);
            return;
        }
        isHotUpdateEnd = true;
        LoadInfo();
    }

    // 5. Verify that all required files are present.

    /// <summary>With a publisher key, step 2 needs this list too; it is then cached by the time of step 5.</summary>
    void LoadInfo()
    {
        ShowTip(Tip.VerifyRes);
        CheckCndInfoSuccess = ELoadCndInfoState.InfoActive;
        Main.HideLoadingTip();
        Main.ShowConnecting(GameTips.LoadingInfoTip, 1);
        var isStaged = survey != null && !isHotUpdateEnd;
        if (isStaged) ResFileManager.Instance.LoadCdnInfo(hotVersion, isStaged, OnStagedInfoLoaded);
        else ResFileManager.Instance.LoadCdnInfo(OnLoadInfoCallBack);
    }

    void OnLoadInfoCallBack(FileInfoDic? list)
    {
        NativeInterfaceHelp.UnzipResStart();
        if (CheckListResult(list, Tip.LoadHotInfoFail))
        {
            LoadResPolicy.RemoveMissingEntries(list!);
            var complete = ResUpdateCheck.Instance.Check(list);
            LoadResPolicy.OnDestroyTempPersistInfo();
            if (complete) End();
            else StartDownloadFailRes();
        }
        NativeInterfaceHelp.UnzipResFinish();
    }

    public void InfoUpdateFailCallback() => LoadInfo();

    void StartDownloadFailRes()
    {
        var missing = ResUpdateCheck.Instance.failFileList;
        CustomDebug.Log($"#hotRes 开始下载失败资源 {missing.Count}");
        LoadResPolicy.UpdateTempPersistenVersion(hotVersion);
        ShowTip(Tip.RepairRes);
        Download(missing, isFail: true);
    }

    void End()
    {
        ShowTip(Tip.ReadyEnter);
        callback?.Invoke();
    }

    // Called by ResServerUpdate.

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
        Main.RepairRes();
    }

    /// <summary>Adopts files that the host application unpacked into the staging folder. No current host does that.</summary>
    /// <param name="codeLine">The unpacked files' code line. If it marks an expansion file, other downloads are deleted.</param>
    public void CopyFilesFromTempRes(string codeLine)
    {
        var unpacked = new List<string>();
        ResFileManager.GetFiles(PathManager.TempInfoPath, unpacked);
        if (unpacked.Count == 0) return;
        // Delete the originals last, so that after a crash the copy is simply repeated.
        ResFileManager.CopyFiles(unpacked);
        if (CodeLine.VersionKey(codeLine) != null && CodeLine.Order(codeLine) == ObbDelivery.Mark)
        {
            var files = App.Current.Files;
            var used = files.List(PathManager.BaseInfoPath);
            foreach (var old in used.Except(unpacked.Select(ResFileManager.ToDownloadPath))) files.Delete(old);
            SoundMsgManager.Instance.Init();
        }
        LoadResPolicy.OnDestroyTempPersistInfo();
    }

    /// <summary>Responses that arrive after this call are ignored.</summary>
    public void OnDestroy()
    {
        (callback, tipCallback) = (null, null);
        resFromServerDealer = null;
    }

    void ShowTip(Tip tip) => tipCallback?.Invoke(tip);
}
