using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The loading screen. It uses only the immediate GUI and built-in assets, so it works before anything else has loaded. Shown
/// during the start-up update, between scenes, and while waiting for the server.
/// </summary>
public sealed partial class LoadingView : Component
{
    public enum ViewType
    {
        /// <summary>Checking for updates and downloading files.</summary>
        Hot,

        /// <summary>Loading scenes and tables.</summary>
        Normal,
        WaitingNetwork,
    }

    public enum ELoadTipType : byte
    {
        Memery, // sic
        LoadHotFail,
        LoadOpInfoFail,
        LoadHotInfoFail,
        LoadHotRepairFail,
        PhpFile,
        ForcePhpFile,
        ForceReaTip,
        NewVersion,
        DealRes,
        VerifyRes,
        ReadyEnter,
        RepairRes,
        NoNetwork,
        LoadTimeout,
    }

    /// <summary>Immediate GUI passes before the "connecting" indicator appears over the loading screen.</summary>
    const short ConnectDelay = 20, ConnectDelayWhenFull = 5;

    ViewType viewType;
    ELoadTipType loadTipType;
    BaseDelegate? onFinish;
    float targetProgress, showingProgress;
    float lastTipTime, showLoadingTime;
    int hiddenFrame;
    bool bShowTip, bFinish, bResUpdate, loadObb;
    bool isShowProgress = true, isShowProgressText = true;
    string tipContent = "", gameTip = "", connectText = "", progressHotText = "";

    public bool IsRunning { get; private set; }

    /// <summary>The most recently set progress, which the bar moves toward.</summary>
    internal float Progress => targetProgress;

    /// <summary>The open dialog's text; null if no dialog is open.</summary>
    internal string? Dialog => bShowTip ? tipContent : null;

    public void Init()
    {
        background.LoadSplashImages();
        gameTip = GameTips.ResLoadTip;
        UpdateFont();
        IsRunning = true;
        RefreshScreenSetting();
        var bus = NotificationManager.Instance;
        bus.AddMessage(ENotificationInfo.LoadingObbState, OnLoadingObbState);
        bus.AddMessage(ENotificationInfo.GetServerScreen, OnGetServerScreen);
        bus.AddMessage(ENotificationInfo.GetLoadingTextScreen, OnGetLoadingTextScreen);
    }

    public void ShowLoading(ViewType type)
    {
        showLoadingTime = App.Clock.Time;
        Enabled = true;
        viewType = type;
        if (LoadingResources.FindNextBackground(out var texture)) background.Show(texture);
        UpdateFont();
        showingProgress = 0;
        SetProgress(0);
        UpdateEffecProgress(0);
        gameTip = GameTips.ResLoadTip;
        lastTipTime = 0;
        IsRunning = true;
        connectText = type == ViewType.Hot ? GameTips.WaitingHotConnect : GameTips.WaitingConnect;
        if (type != ViewType.Hot) MainUpdate.Instance.ShowConnecting(connectText, ConnectDelay);
    }

    /// <summary>The screen stays visible for this frame, because whatever replaces it is first drawn in the next.</summary>
    public void HideLoading()
    {
        IsRunning = false;
        hiddenFrame = App.Clock.Frame;
        bShowTip = false;
        MainUpdate.Instance.HideConnectTip();
    }

    /// <param name="progress">From 0 to 1.</param>
    public void SetProgress(float progress) => targetProgress = progress;

    /// <summary>Sets the text that shows the downloaded and total sizes.</summary>
    public void SetHotProgress(string progress) => progressHotText = progress;

    /// <summary>Opens the dialog for a tip type. Some types only change the status text below the bar.</summary>
    /// <param name="Okfunc">Called when the dialog's button is clicked. If null, the button doesn't close the dialog.</param>
    public void ShowTip(ELoadTipType tipType, BaseDelegate? Okfunc)
    {
        onFinish = Okfunc;
        loadTipType = tipType;
        MainUpdate.Instance.HideConnectTip();
        var content = tipType switch
        {
            ELoadTipType.Memery => GameTips.Memery,
            ELoadTipType.LoadHotFail or ELoadTipType.LoadHotRepairFail => GameTips.ResHotFail,
            ELoadTipType.LoadOpInfoFail => GameTips.ResOpInfoFail,
            ELoadTipType.LoadHotInfoFail => GameTips.LoadInfoFailTip,
            ELoadTipType.PhpFile or ELoadTipType.ForcePhpFile => GameTips.PhpFile,
            ELoadTipType.ForceReaTip => GameTips.ForceResTip,
            ELoadTipType.LoadTimeout => GameTips.LoadTimeoutTip,
            ELoadTipType.NewVersion or ELoadTipType.VerifyRes or ELoadTipType.ReadyEnter or ELoadTipType.RepairRes => null,
            _ => GameTips.NoNetwork,
        };
        if (tipType == ELoadTipType.NewVersion) bResUpdate = false;
        bShowTip = content != null;
        tipContent = content ?? tipContent;
    }

    public void HideTip()
    {
        bShowTip = false;
        onFinish = null;
    }

    /// <summary>Sets whether the host application is unpacking the OBB expansion file.</summary>
    public void SetObbState(bool state) => loadObb = state;

    protected override void OnDestroyed()
    {
        var bus = NotificationManager.Instance;
        bus.RemoveMessage(ENotificationInfo.LoadingObbState, OnLoadingObbState);
        bus.RemoveMessage(ENotificationInfo.GetServerScreen, OnGetServerScreen);
        bus.RemoveMessage(ENotificationInfo.GetLoadingTextScreen, OnGetLoadingTextScreen);
        IsRunning = false;
        UnloadTextures();
    }

    void UpdateEffecProgress(float progress) // sic
    {
        bar.Set(progress);
        bResUpdate = bar.Progress > 0 && loadTipType != ELoadTipType.NewVersion;
        bFinish = bar.Progress >= 1;
        if (bFinish) MainUpdate.Instance.ShowConnecting(connectText, ConnectDelayWhenFull);
    }

    void OnLoadingObbState(int id, object? state) => SetObbState(state is true);

    void OnGetServerScreen(int id, object? response) =>
        LoadingResources.ReadVisibilityFlag(response, nameof(OnGetServerScreen), ref isShowProgress);

    void OnGetLoadingTextScreen(int id, object? response)
    {
        LoadingResources.ReadVisibilityFlag(response, nameof(OnGetLoadingTextScreen), ref isShowProgressText);
        loadingTxtStyle.Color = isShowProgressText ? Color.White : Color.Clear;
    }

    /// <summary>Recovers from a load timeout: returns to the login screen, or restarts the game if that hasn't loaded.</summary>
    static void GiveUpLoading()
    {
        if (!MainUpdate.Instance.IsLoginViewLoaded)
        {
            MainUpdate.Instance.ReStartGame();
            return;
        }
        NotificationManager.Instance.PostCommand(NoticeCommand.ReEnterLoginScene);
        MainUpdate.Instance.ResetAccount(true);
    }
}
