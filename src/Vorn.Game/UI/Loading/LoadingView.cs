using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The loading screen. It is drawn by the immediate GUI from what is built in, so that it works before anything else does:
/// first while files are checked and fetched, later between scenes and while the server is waited for.
/// </summary>
public sealed partial class LoadingView : Component
{
    public enum ViewType
    {
        /// <summary>Files are checked and fetched.</summary>
        Hot,

        /// <summary>Scenes and tables load.</summary>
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

    /// <summary>Passes of the immediate GUI before the text about connecting appears over the loading screen.</summary>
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

    /// <summary>What was asked for last; the bar moves towards it.</summary>
    internal float Progress => targetProgress;

    /// <summary>What the open dialog says; none when there is none.</summary>
    internal string? Dialog => bShowTip ? tipContent : null;

    public void Init()
    {
        background.LoadStartPictures();
        gameTip = GameTips.ResLoadTip;
        ChooseTypeface();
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
        if (LoadingResources.FindNextPicture(out var picture)) background.Show(picture);
        ChooseTypeface();
        showingProgress = 0;
        SetProgress(0);
        UpdateEffecProgress(0);
        gameTip = GameTips.ResLoadTip;
        lastTipTime = 0;
        IsRunning = true;
        connectText = type == ViewType.Hot ? GameTips.WaitingHotConnect : GameTips.WaitingConnect;
        if (type != ViewType.Hot) MainUpdate.Instance.ShowConnecting(connectText, ConnectDelay);
    }

    /// <summary>This frame still shows it: what comes in its place is drawn from the next one on.</summary>
    public void HideLoading()
    {
        IsRunning = false;
        hiddenFrame = App.Clock.Frame;
        bShowTip = false;
        MainUpdate.Instance.HideConnectTip();
    }

    /// <param name="progress">From 0 to 1.</param>
    public void SetProgress(float progress) => targetProgress = progress;

    /// <summary>Says how much of the files has come.</summary>
    public void SetHotProgress(string progress) => progressHotText = progress;

    /// <summary>Opens the dialog that belongs to an outcome; some of them only change the line below the bar.</summary>
    /// <param name="Okfunc">What the dialog's button does; without it the dialog stays.</param>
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

    /// <summary>The host unpacks its expansion file.</summary>
    public void SetObbState(bool state) => loadObb = state;

    protected override void OnDestroyed()
    {
        var bus = NotificationManager.Instance;
        bus.RemoveMessage(ENotificationInfo.LoadingObbState, OnLoadingObbState);
        bus.RemoveMessage(ENotificationInfo.GetServerScreen, OnGetServerScreen);
        bus.RemoveMessage(ENotificationInfo.GetLoadingTextScreen, OnGetLoadingTextScreen);
        IsRunning = false;
        UnloadPictures();
    }

    void UpdateEffecProgress(float progress) // sic
    {
        bar.Set(progress);
        bResUpdate = bar.Progress > 0 && loadTipType != ELoadTipType.NewVersion;
        bFinish = bar.Progress >= 1;
        if (bFinish) MainUpdate.Instance.ShowConnecting(connectText, ConnectDelayWhenFull);
    }

    void OnLoadingObbState(int id, object? state) => SetObbState(state is true);

    void OnGetServerScreen(int id, object? answer) =>
        LoadingResources.ReadScreening(answer, nameof(OnGetServerScreen), ref isShowProgress);

    void OnGetLoadingTextScreen(int id, object? answer)
    {
        LoadingResources.ReadScreening(answer, nameof(OnGetLoadingTextScreen), ref isShowProgressText);
        loadingTxtStyle.Color = isShowProgressText ? Color.White : Color.Clear;
    }

    /// <summary>The way out of a load that doesn't end: back to the login or, before there is one, a new start.</summary>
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
