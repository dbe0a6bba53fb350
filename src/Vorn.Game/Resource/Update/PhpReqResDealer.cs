using System.Globalization;
using Vorn.Engine;
using Tip = Vorn.UI.LoadingView.ELoadTipType;

namespace Vorn.Core;

/// <summary>How the list that is being fetched stands.</summary>
public enum ELoadCndInfoState
{
    None,
    OpInfoActive,
    InfoActive,
    Success,
    Fail,
}

/// <summary>
/// One update, from the question for the wanted version to the last file. Read it from top to bottom. The files that are in
/// use stay as they are until all new ones have come; <see cref="VersionSwitch"/> exchanges them together.
/// </summary>
/// <param name="tempVersion">Whose files an unfinished update has left; empty when there are none.</param>
/// <param name="callback">Called when all required files are there.</param>
/// <param name="tipCallback">Shows the player how it stands and what he can do.</param>
public sealed class PhpReqResDealer(string? tempVersion, BaseDelegate callback, BaseDelegate<Tip> tipCallback)
{
    /// <summary>How often the version is asked for before the player decides.</summary>
    const int FreeRequests = 6;

    readonly string orgVersion = Config.version;
    BaseDelegate? callback = callback;
    BaseDelegate<Tip>? tipCallback = tipCallback;
    string hotVersion = Config.version, hotSecondLine = Config.versionSecondLine;
    VersionChange change = VersionChange.Read(null);
    ResFromServerDealer? resFromServerDealer;
    int phpReqCount;
    bool isPhpReqSuccess, isHotUpdateEnd;
    string phpReqAddres = ""; // sic

    public ELoadCndInfoState CheckCndInfoSuccess { get; private set; }

    /// <summary>Megabytes.</summary>
    public float MaxResDownSize { get; private set; }

    static MainUpdate Main => MainUpdate.Instance;

    // 1. Which version is wanted?

    public void StartPhpReq()
    {
        isPhpReqSuccess = false;
        Main.ShowConnecting(GameTips.ResVersionReqTip, 1);
        Main.Start(RequestVersion());
    }

    IEnumerator<Wait?> RequestVersion()
    {
        phpReqCount++;
        var question = new SignedForm { { "version", orgVersion }, { "method", "source.get_source_list" } };
        phpReqAddres = $"{PathManager.VornPHPPort}/?{question.ToQuery()}";
        CustomDebug.Log($"RequestVersion phpReqAddres:{phpReqAddres}");
        using var request = question.Post(PathManager.VornPHPPort, BackEnd.Patience);
        yield return request;
        InfoCollectionManager.Instance.SendPointInfo("2");
        Main.HideReconnectTipView();
        if (request.Error.Length == 0)
        {
            DealOnPhpReturn(request.Text);
            yield break;
        }
        CustomDebug.LogError(
            $"#hotRes  error phpReqAddres: {phpReqAddres},error:{request.Error},wReq.timeout:{BackEnd.Patience}");
        DealPhpFailedData();
    }

    void DealOnPhpReturn(string content)
    {
        if (isPhpReqSuccess || callback == null) return;
        isPhpReqSuccess = true;
        CustomDebug.Log($"#hotRes  php 数据返回:{content.Length},content:{content}");
        var answer = Records.Read<HttpRspInfo>(content);
        switch (answer?.state)
        {
            case "success":
                NotificationManager.Instance.PostCommand(NoticeCommand.HOT_RES_DATA_BACK);
                Main.Start(Accept(answer, VersionChange.Read(answer.data)));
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
        if (phpReqCount < FreeRequests) StartPhpReq();
        else Tell(Tip.PhpFile);
    }

    public void OnPhpReqFailTipCallBack() => StartPhpReq();

    /// <summary>A version that is refused leaves no trace.</summary>
    IEnumerator<Wait?> Accept(HttpRspInfo answer, VersionChange wanted)
    {
        var version = wanted.Version ?? hotVersion;
        var codeLine = wanted.CodeLine ?? hotSecondLine;
        var refusal = Deployment.IsSafe(answer.url) && Deployment.IsSafe(answer.opurl) ? null : "it has no safe address";
        if (refusal == null && Publisher.Instance.Signs)
        {
            var address = $"{answer.url}/{version}/{Config.hot}/res/{SignedList.FileName}";
            using var list = App.Current.Web.Get(address, BackEnd.Patience);
            yield return list;
            refusal = list.Error.Length > 0 ? list.Error : Publisher.Instance.Refuse(list.Bytes, version, codeLine);
        }
        if (callback == null) yield break;
        if (refusal != null)
        {
            CustomDebug.LogError($"#hotRes Version {version} is refused: {refusal}");
            DealPhpFailedData();
            yield break;
        }
        (change, hotVersion, hotSecondLine) = (wanted, version, codeLine);
        (PathManager.VornPHPAdress, PathManager.OpInfoUrl) = (answer.url, answer.opurl);
        Config.targetVersion = hotVersion;
        if (tempVersion != hotVersion) LoadResPolicy.OnDestroyTempPersistInfo();
        LoadOpInfo();
    }

    // 2. Which of its files can wait until the game runs?

    void LoadOpInfo()
    {
        Tell(Tip.VerifyRes);
        CheckCndInfoSuccess = ELoadCndInfoState.OpInfoActive;
        Main.HideLoadingTip();
        Main.ShowConnecting(GameTips.LoadingOpInfoTip, 1);
        ResFileManager.Instance.LoadCdnOpInfo(hotVersion, OnLoadOpInfoCallBack);
    }

    void OnLoadOpInfoCallBack(FileInfoDic? list)
    {
        if (!TakeList(list, Tip.LoadOpInfoFail)) return;
        LoadResPolicy.SaveOptionalList(list);
        if (change.HasFiles)
        {
            AnalysePhpData();
            return;
        }
        Tell(Tip.NewVersion);
        EndUpdateRes();
    }

    public void OpInfoUpdateFailCallback() => LoadOpInfo();

    bool TakeList(FileInfoDic? list, Tip failure)
    {
        Main.HideReconnectTipView();
        CheckCndInfoSuccess = list == null ? ELoadCndInfoState.Fail : ELoadCndInfoState.Success;
        if (list == null) Tell(failure);
        return list != null && callback != null;
    }

    // 3. The others are fetched.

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
            Tell(Tip.DealRes);
            resFromServerDealer = null;
            EndUpdateRes();
        }
    }

    void OnDownloadFailed(FileInfoData file) => Tell(Tip.LoadHotRepairFail);

    /// <summary>Also tries the exchange again, should the disk have refused that.</summary>
    public void HotResUpdateFailCallBack()
    {
        if (resFromServerDealer != null) resFromServerDealer.OnFailLoad();
        else EndUpdateRes();
    }

    // 4. The version comes into force.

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
            Tell(Tip.LoadHotRepairFail);
            return;
        }
        isHotUpdateEnd = true;
        LoadInfo();
    }

    // 5. Is everything there?

    void LoadInfo()
    {
        Tell(Tip.VerifyRes);
        CheckCndInfoSuccess = ELoadCndInfoState.InfoActive;
        Main.HideLoadingTip();
        Main.ShowConnecting(GameTips.LoadingInfoTip, 1);
        ResFileManager.Instance.LoadCdnInfo(OnLoadInfoCallBack);
    }

    void OnLoadInfoCallBack(FileInfoDic? list)
    {
        NativeInterfaceHelp.UnzipResStart();
        if (TakeList(list, Tip.LoadHotInfoFail))
        {
            LoadResPolicy.ForgetLostFiles(list!);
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
        Tell(Tip.RepairRes);
        Download(missing, isFail: true);
    }

    void End()
    {
        Tell(Tip.ReadyEnter);
        callback?.Invoke();
    }

    // What the driver asks and tells.

    /// <summary>The step of each frame while there is a network.</summary>
    /// <returns>How much has come, from 0 to 1; 0 while nothing is fetched.</returns>
    public float GetResPercent() => resFromServerDealer?.Update() ?? 0;

    public string GetResDownSize()
    {
        if (resFromServerDealer == null || MaxResDownSize == 0) return "";
        return string.Create(CultureInfo.InvariantCulture, $"{resFromServerDealer.DownSize / 1000:f2}M/{MaxResDownSize:f2}M");
    }

    public void NetworkNotReachable(bool isNetwork) => resFromServerDealer?.OnNetWorkRecover(isNetwork);

    /// <summary>Keeps the lists as they are now: the program may end.</summary>
    public void WriteHotResServerReport()
    {
        if (isHotUpdateEnd) LoadResPolicy.WritePersistenToLocal();
        else if (resFromServerDealer != null) LoadResPolicy.WriteTempPersistenToLocal();
    }

    /// <summary>Gives up all downloads and has the program started again, should the files never come to fit.</summary>
    public void RepairRes()
    {
        CustomDebug.LogError("#hotRes  热更结束后检测资源不匹配,重新覆盖安装");
        Main.RepairRes();
    }

    /// <summary>Takes over what a host has unpacked where unfinished updates lie. Those of today don't.</summary>
    /// <param name="codeLine">Of what was unpacked. It may say that this is all that the player needs.</param>
    public void CopyFilesFromTempRes(string codeLine)
    {
        var unpacked = new List<string>();
        ResFileManager.GetFiles(PathManager.TempInfoPath, unpacked);
        if (unpacked.Count == 0) return;
        // The originals go last, so that a crash leaves nothing worse than the same work.
        ResFileManager.CopyFiles(unpacked);
        if (CodeLine.VersionKey(codeLine) != null && CodeLine.Order(codeLine) == ObbDelivery.Mark)
        {
            var files = App.Current.Files;
            var used = files.List(PathManager.BaseInfoPath);
            foreach (var old in used.Except(unpacked.Select(ResFileManager.PlaceInUse))) files.Delete(old);
            files.CreateFolder(PathManager.SoundDirPath);
        }
        LoadResPolicy.OnDestroyTempPersistInfo();
    }

    /// <summary>Answers that are still due change nothing any more.</summary>
    public void OnDestroy()
    {
        (callback, tipCallback) = (null, null);
        resFromServerDealer = null;
    }

    void Tell(Tip tip) => tipCallback?.Invoke(tip);
}
