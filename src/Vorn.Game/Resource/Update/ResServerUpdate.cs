using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;
using Tip = Vorn.UI.LoadingView.ELoadTipType;

namespace Vorn.Core;

/// <summary>
/// Drives the update that runs before login: reads the local file lists, delegates the rest to
/// <see cref="PhpReqResDealer"/>, and shows progress to the player.
/// </summary>
public sealed class ResServerUpdate
{
    /// <summary>Seconds a file list may take to load before the player is prompted.</summary>
    const float max_cdnInfoLoadTime = 15;

    /// <summary>Seconds without a network before an error dialog is shown.</summary>
    const short connectTime = 180;

    readonly BaseDelegate<Tip, BaseDelegate?> showTip;
    readonly ObbDelivery obb;
    readonly HashSet<string> reported = [];
    PhpReqResDealer? phpReqResDealer;
    BaseDelegate callback = static () => { };

    /// <summary>True from <see cref="StartCheck"/> until the update has finished or is destroyed.</summary>
    bool isRunning;
    bool diskSpaceEnough = true, bShowTip, connecting;
    float cdnInfoLoadTime;
    long firstNotNetworkTime;

    /// <summary>The no-network dialog has been shown since the network was lost.</summary>
    bool isOutageReported;

    /// <summary>The last tip other than the no-network dialog, which replaces it on the screen.</summary>
    (Tip Type, BaseDelegate? OnConfirm) lastTip = NoDialog;

    public ResServerUpdate() : this(MainUpdate.Instance.ShowLoadingTip)
    {
    }

    /// <param name="showTip">Shows a tip; the second argument is called when the player confirms it.</param>
    internal ResServerUpdate(BaseDelegate<Tip, BaseDelegate?> showTip)
    {
        this.showTip = showTip;
        obb = new ObbDelivery(OnInfoLoaded);
    }

    static MainUpdate Main => MainUpdate.Instance;

    static long Now => TimeManager.Instance.NowTime / 1000;

    /// <summary>A tip without a message, which closes the dialog.</summary>
    static (Tip Type, BaseDelegate? OnConfirm) NoDialog => (Tip.VerifyRes, null);

    public static bool IsBlockSizeNotEnough() => !DiskSpaceChecker.IsBlockSizeEnough();

    /// <param name="callback">Called once all required files are present.</param>
    public void StartCheck(BaseDelegate callback)
    {
        this.callback = callback;
        isRunning = true;
        CustomDebug.Log($"#hotRes  启动热更流程 isNeedObb:{obb.IsNeeded}");

        AES.NeedAES = false;
        AES.EncodeCode = EncodeCodeType.None;
        Md5.NeedMD5 = false;

        if (!PrepareLocalFiles()) return;
        LoadResPolicy.InitAllPairs();
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.StartCheckRes);
        obb.Subscribe();
        NativeInterfaceHelp.CheckUpdateStart();
        StartCheckInfo();
    }

    /// <summary>
    /// Completes a version switch that was interrupted and creates the folders. No file may be read before this succeeds.
    /// </summary>
    bool PrepareLocalFiles()
    {
        try
        {
            UpdateJournal.Finish();
            Shared.Forget<Publisher>();
            Publisher.Instance.KeepNewestList();
            ResFileManager.CreateDirectoryIfNotExist(PathManager.BaseInfoPath);
            ResFileManager.CreateDirectoryIfNotExist(PathManager.TempInfoPath);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CustomDebug.LogError($"#hotRes The local files can't be prepared: {e.Message}");
            ShowUpdateTip(Tip.LoadHotFail, () => StartCheck(callback));
            return false;
        }
    }

    // Reading the local file lists.

    void StartCheckInfo()
    {
        LevelManager.Instance.IsCheckingRes = true;
        LoadResPolicy.SetPolicy(LoadResPolicy.DownloadedInstalled);
        ResFileManager.Instance.StartLoadLocalInfo(OnLoadDataInfoCallBack);
    }

    void OnLoadDataInfoCallBack(string version, string secondLine)
    {
        if (!isRunning) return;
        Config.version = Config.packageVersion = version;
        Config.versionSecondLine = secondLine;
        if (CodeLine.VersionKey(secondLine) is { } key)
        {
            AES.PackageVersionKey = key;
            if (obb.RequestIfNeeded(secondLine)) return;
        }
        OnInfoLoaded();
    }

    void OnInfoLoaded()
    {
        if (!isRunning) return;
        if (Config.version.Length == 0)
        {
            ContinueWithoutLists();
            return;
        }
        var persistent = new InfoContainer(EInfoContainerType.Base);
        var unfinished = new InfoContainer(EInfoContainerType.Temp);
        if (persistent.Version is { Length: > 0 } version) Config.version = version;
        if (persistent.SecondLine is { Length: > 0 } line) Config.versionSecondLine = line;
        if (IsOfOtherPackage(persistent) || IsOfOtherPackage(unfinished))
        {
            Main.OnOverInstall();
            return;
        }
        diskSpaceEnough = !string.IsNullOrEmpty(persistent.Version) || DiskSpaceChecker.IsBlockSizeEnough();
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, persistent.Content ?? "");
        LoadResPolicy.ReadPairFileData(EPairType.TempPersistent, unfinished.Content ?? "");
        LoadResPolicy.FindPairByType(EPairType.TempPersistent)?.RemoveMissingEntries(static _ => true);
        if (diskSpaceEnough)
        {
            var tempPersistentVersion = unfinished.Version ?? "";
            phpReqResDealer = new PhpReqResDealer(tempPersistentVersion, EndUpdateRes, OnResServerDataTipCallBack);
            phpReqResDealer.StartPhpReq();
            return;
        }
        InfoCollectionManager.Instance.SendPointInfo("203");
        CustomDebug.LogError("#hotRes  磁盘空间不足");
    }

    void ContinueWithoutLists()
    {
        // Don't treat an unreadable list as missing: that would discard all of the player's downloads.
        if (App.Current.Files.Read(PathManager.GetDataDownPath(ResFileManager.infoName)) is { Length: > 0 })
        {
            ShowUpdateTip(Tip.LoadHotInfoFail, StartCheckInfo);
            return;
        }
        CustomDebug.Log("#hotRes  不需要热更 ");

        AES.NeedAES = true;
        AES.EncodeCode = EncodeCodeType.LuaExcel;
        Md5.NeedMD5 = true;

        LoadResPolicy.ResetData();
        EndUpdateRes();
    }

    static bool IsOfOtherPackage(InfoContainer list) =>
        !string.IsNullOrEmpty(list.PackageVerion) && list.PackageVerion != Config.packageVersion;

    /// <summary>
    /// Handles the result of the mandatory app update check, for an update that begins with that check.
    /// <see cref="StartUp"/> runs the check itself, before the update is created.
    /// </summary>
    public void OnForceResDataCallBack(Tip tipType, string url) =>
        ForceUpdate.HandleResult(tipType, url, StartCheckInfo, onFailure: RequestForceUpdate);

    void RequestForceUpdate() => Main.Start(ResUpdateCheck.Instance.RequestForceUpdateResInfo(OnForceResDataCallBack));

    // Progress and dialogs.

    void OnResServerDataTipCallBack(Tip tip)
    {
        if (phpReqResDealer is not { } dealer) return;
        if (tip is Tip.DealRes or Tip.VerifyRes or Tip.ReadyEnter) Main.SetLoadingProgress(1);
        BaseDelegate? onConfirm = tip switch
        {
            Tip.LoadHotFail or Tip.LoadHotRepairFail => dealer.HotResUpdateFailCallBack,
            Tip.LoadOpInfoFail => () => LoadListAgain(dealer.OpInfoUpdateFailCallback),
            Tip.LoadHotInfoFail => () => LoadListAgain(dealer.InfoUpdateFailCallback),
            Tip.PhpFile => dealer.OnPhpReqFailTipCallBack,
            _ => null,
        };
        if (tip != Tip.DealRes) ShowUpdateTip(tip, onConfirm);
    }

    void ShowUpdateTip(Tip type, BaseDelegate? onConfirm)
    {
        lastTip = (type, onConfirm == null ? null : Confirm);
        showTip(lastTip.Type, lastTip.OnConfirm);

        void Confirm()
        {
            lastTip = NoDialog;
            onConfirm();
        }
    }

    void LoadListAgain(BaseDelegate load)
    {
        cdnInfoLoadTime = App.Current.Clock.Time;
        bShowTip = false;
        load();
    }

    /// <summary>Called every frame. Once the update has finished, the progress bar is left to the next start-up stage.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (!diskSpaceEnough || !isRunning) return;
        if (!NetworkStateManager.Instance.IsNetworkAvailable())
        {
            WaitForNetwork();
            return;
        }
        if (isOutageReported) OnNetworkBack();
        if (phpReqResDealer is { } dealer) ShowProgress(dealer);
    }

    void ShowProgress(PhpReqResDealer dealer)
    {
        var percent = dealer.GetResPercent();
        Main.SetLoadingProgress(percent);
        var step = percent switch { >= 0.75f => "213", >= 0.5f => "212", >= 0.25f => "211", _ => null };
        if (step != null && reported.Add(step)) InfoCollectionManager.Instance.SendPointInfo(step);
        Main.SetHotLoadingProgress(dealer.GetResDownSize());
        CheckListTimeout(dealer.CheckCndInfoSuccess);
    }

    void CheckListTimeout(ELoadCndInfoState state)
    {
        var now = App.Current.Clock.Time;
        if (state is not (ELoadCndInfoState.OpInfoActive or ELoadCndInfoState.InfoActive)) cdnInfoLoadTime = 0;
        else if (cdnInfoLoadTime == 0) cdnInfoLoadTime = now;
        else if (now - cdnInfoLoadTime > max_cdnInfoLoadTime && !bShowTip)
        {
            bShowTip = true;
            cdnInfoLoadTime = now;
            OnResServerDataTipCallBack(state == ELoadCndInfoState.InfoActive ? Tip.LoadHotInfoFail : Tip.LoadOpInfoFail);
            // The list may still arrive, so an outage must not bring this dialog back.
            lastTip = NoDialog;
        }
    }

    void WaitForNetwork()
    {
        if (firstNotNetworkTime == 0) firstNotNetworkTime = Now;
        if (Now - firstNotNetworkTime >= connectTime || bShowTip)
        {
            connecting = false;
            isOutageReported = true;
            Main.HideReconnectTipView();
            showTip(Tip.NoNetwork, OnNetworkNotReachableBack);
        }
        else if (!connecting)
        {
            connecting = true;
            var isDownloadDue = Config.version != Config.targetVersion;
            Main.ShowConnecting(isDownloadDue ? GameTips.WaitingHotConnect : GameTips.WaitingCheckConnect, 1);
        }
    }

    /// <summary>
    /// Closes the no-network dialog, and shows again what it replaced: the update may be waiting for that to be confirmed.
    /// </summary>
    void OnNetworkBack()
    {
        isOutageReported = false;
        firstNotNetworkTime = 0;
        cdnInfoLoadTime = 0;
        bShowTip = false;
        showTip(lastTip.Type, lastTip.OnConfirm);
    }

    /// <summary>Called when the player confirms the no-network dialog.</summary>
    void OnNetworkNotReachableBack()
    {
        firstNotNetworkTime = 0;
        bShowTip = false;
        if (phpReqResDealer == null || !NetworkStateManager.Instance.IsNetworkAvailable()) return;
        Main.HideLoadingTip();
        phpReqResDealer.NetworkNotReachable(true);
    }

    // Completion.

    void EndUpdateRes()
    {
        CustomDebug.Log($"#hotRes  热更流程结束 PackageVersionKey:{AES.PackageVersionKey}"
            + $",NewVersionKey:{AES.NewVersionKey},EncodeCode:{AES.EncodeCode}");
        NativeInterfaceHelp.CheckUpdateFinish();
        LevelManager.Instance.IsCheckingRes = false;
        ResourcesHelper.PreLoad(OnPreLoaded);
    }

    void OnPreLoaded()
    {
        if (!isRunning) return;
        isRunning = false;
        NotificationManager.Instance.PostCommand(NoticeCommand.HOT_RES_END);
        CustomDebug.Log($"[启动-2] 热更检查完毕. AES.NeedAES:{AES.NeedAES} Md5.NeedMD5:{Md5.NeedMD5}");
        callback();
    }

    /// <summary>Saves the current file lists, because the app may be about to exit.</summary>
    public void WriteHotResServerReport()
    {
        if (phpReqResDealer != null) phpReqResDealer.WriteHotResServerReport();
        else obb.WriteReport();
    }

    public void OnDestroy()
    {
        isRunning = false;
        obb.Unsubscribe();
        phpReqResDealer?.OnDestroy();
    }
}
