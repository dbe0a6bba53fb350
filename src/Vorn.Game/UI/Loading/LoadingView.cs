using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The loading screen. It uses only the immediate GUI and built-in assets, so it works before anything else has loaded. Shown
/// during the start-up update, between scenes, and while waiting for the server.
/// </summary>
public sealed class LoadingView : Component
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

    /// <summary>Seconds for which the screen waits at most until the scene behind it is complete.</summary>
    const float MaxCoverTime = 5;

    const int fontSize = 20;

    /// <summary>Seconds for which each tip is shown.</summary>
    const float TipTime = 5;

    /// <summary>The fraction by which the bar can advance per GUI pass during a scene load.</summary>
    const float BarStep = 0.1f;

    /// <summary>Tips with more characters than this are word-wrapped.</summary>
    const int LineLength = 30;

    readonly LoadingBar bar = new();
    readonly LoadingBackground background = new();
    readonly VersionLabels versions = new();
    readonly GuiStyle loadingTxtStyle = new() { Anchor = TextAnchor.MiddleCenter };
    readonly BusHandlers busHandlers;
    Rect rectText, rectTextTip;
    ViewType viewType;
    float showingProgress, lastTipTime, showLoadingTime, hideTime;
    int hiddenFrame;
    bool isShowProgress = true, isShowProgressText = true;
    string gameTip = "", connectText = "", progressHotText = "";

    public LoadingView() => busHandlers = new BusHandlers
    {
        Messages =
        [
            (ENotificationInfo.LoadingObbState, OnLoadingObbState),
            (ENotificationInfo.GetServerScreen, OnGetServerScreen),
            (ENotificationInfo.GetLoadingTextScreen, OnGetLoadingTextScreen),
        ],
    };

    public bool IsRunning { get; private set; }

    /// <summary>The cameras have drawn this frame by the time that the immediate GUI is.</summary>
    bool IsSceneReady => App.Clock.Frame != hiddenFrame
        && (!App.RenderPipeline.IsIncomplete || App.Clock.Time > hideTime + MaxCoverTime);

    /// <summary>The most recently set progress, which the bar moves toward.</summary>
    internal float targetProgress { get; private set; }

    internal LoadingDialog Dialog { get; } = new();

    internal UpdateStatus Status { get; } = new();

    public void Init()
    {
        background.LoadSplashImages();
        gameTip = GameTips.ResLoadTip;
        UpdateFont();
        IsRunning = true;
        RefreshScreenSetting();
        busHandlers.Register();
    }

    public void ShowLoading(ViewType type)
    {
        showLoadingTime = App.Clock.Time;
        Enabled = true;
        App.RenderPipeline.IsCovered = true;
        viewType = type;
        if (LoadingResources.FindNextBackground(out var texture)) background.Show(texture);
        UpdateFont();
        showingProgress = 0;
        SetProgress(0);
        UpdateEffectProgress(0);
        gameTip = GameTips.ResLoadTip;
        lastTipTime = 0;
        IsRunning = true;
        connectText = type == ViewType.Hot ? GameTips.WaitingHotConnect : GameTips.WaitingConnect;
        if (type != ViewType.Hot) MainUpdate.Instance.ShowConnecting(connectText, ConnectDelay);
    }

    /// <summary>
    /// The screen stays visible for this frame, because whatever replaces it is first drawn in the next, and then until the
    /// cameras draw that completely.
    /// </summary>
    public void HideLoading()
    {
        if (IsRunning)
        {
            hiddenFrame = App.Clock.Frame;
            hideTime = App.Clock.Time;
        }
        IsRunning = false;
        Dialog.Close();
        MainUpdate.Instance.HideConnectTip();
    }

    /// <param name="progress">From 0 to 1.</param>
    public void SetProgress(float progress) => targetProgress = progress;

    /// <summary>Sets the text that shows the downloaded and total sizes.</summary>
    public void SetHotProgress(string progress) => progressHotText = progress;

    /// <summary>Opens the dialog for a tip type. Some types only change the status text below the bar.</summary>
    /// <param name="onOk">Called when the dialog's button is clicked. If null, the button doesn't close the dialog.</param>
    public void ShowTip(ELoadTipType tipType, BaseDelegate? onOk)
    {
        MainUpdate.Instance.HideConnectTip();
        Status.SetTipType(tipType);
        Dialog.Open(tipType, onOk);
    }

    public void HideTip() => Dialog.Close();

    /// <summary>Sets whether the host application is unpacking the OBB expansion file.</summary>
    public void SetObbState(bool state) => Status.loadObb = state;

    /// <summary>Recomputes the layout from the screen size and banner height.</summary>
    public void RefreshScreenSetting()
    {
        var screen = ReferenceScreen.BelowBanner;
        Dialog.txtStyle.Size = loadingTxtStyle.Size = screen.FontSize(fontSize);
        background.UpdateLayout(screen);
        bar.UpdateLayout(screen);
        versions.UpdateLayout(screen);
        Dialog.UpdateLayout(screen);
        rectText = screen.ToScreenRect(342, 430, 60, 60);
        rectTextTip = screen.ToScreenRect(120, 535, 500, 28);
    }

    protected override void OnGui()
    {
        if (IsRunning)
        {
            Advance();
        }
        else if (IsSceneReady)
        {
            Enabled = false;
            App.RenderPipeline.IsCovered = false;
            PromoteLoadedObjects();
            return;
        }
        var gui = App.Gui;
        background.Draw(gui);
        if (viewType == ViewType.Hot) DrawHot(gui);
        else if (viewType == ViewType.Normal) DrawNormal(gui);
        else gui.Label(rectTextTip, GameTips.WaitingNetwork, loadingTxtStyle);
        Dialog.Draw(gui);
    }

    protected override void OnDestroyed()
    {
        busHandlers.Remove();
        IsRunning = false;
        background.Unload();
        bar.Unload();
        Dialog.Unload();
    }

    /// <summary>
    /// Moves what loading has allocated to the oldest generation. Otherwise the first two collections during play would copy it,
    /// which took 30 ms each time.
    /// </summary>
    static void PromoteLoadedObjects()
    {
        GC.Collect(0);
        GC.Collect(1);
    }

    void Advance()
    {
        if (viewType == ViewType.Hot)
        {
            UpdateEffectProgress(targetProgress);
        }
        else if (showingProgress != targetProgress)
        {
            showingProgress = Math.Min(showingProgress + BarStep, targetProgress);
            UpdateEffectProgress(showingProgress);
        }
        var hasTimedOut = Config.LoadingTimeoutTime > 0 && App.Clock.Time - showLoadingTime >= Config.LoadingTimeoutTime;
        if (hasTimedOut && Dialog.tipContent == null) ShowTip(ELoadTipType.LoadTimeout, GiveUpLoading);
    }

    void DrawHot(Gui gui)
    {
        if (Status.bResUpdate && isShowProgress)
        {
            bar.Draw(gui);
            bar.DrawGlow(gui);
            gui.Label(rectText, progressHotText, loadingTxtStyle);
        }
        gui.Label(rectTextTip, Status.Text, loadingTxtStyle);
        versions.Draw(gui);
    }

    void DrawNormal(Gui gui)
    {
        if (App.Clock.Time - lastTipTime > TipTime)
        {
            lastTipTime = App.Clock.Time;
            gameTip = LoadingResources.RandomTip() is { Length: > 0 } tip ? tip : GameTips.ResLoadTip;
            if (gameTip.Length > LineLength) Dialog.txtStyle.Wrap = loadingTxtStyle.Wrap = true;
        }
        if (!bar.HasTextures || !isShowProgress) return;
        bar.Draw(gui);
        gui.Label(rectTextTip, gameTip, loadingTxtStyle);
        bar.DrawGlow(gui);
    }

    void UpdateFont()
    {
        var font = LoadingResources.FindFont();
        Dialog.txtStyle.Font = loadingTxtStyle.Font = font;
        versions.SetFont(font);
    }

    void UpdateEffectProgress(float progress)
    {
        bar.Set(progress);
        Status.SetProgress(bar.Progress);
        if (bar.Progress >= 1) MainUpdate.Instance.ShowConnecting(connectText, ConnectDelayWhenFull);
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
        if (MainUpdate.Instance.IsLoginViewLoaded) MainUpdate.Instance.ReturnToLogin();
        else MainUpdate.Instance.ReStartGame();
    }
}
