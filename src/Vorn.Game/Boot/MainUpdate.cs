using System.Collections.Immutable;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The game's root component: initialises, updates and destroys all managers, each in a fixed order. Its object survives
/// scene changes. It also controls the loading and reconnect screens, which must work before the UI system does.
/// </summary>
[FrameOrder(Update = int.MinValue, Late = int.MaxValue)]
public sealed class MainUpdate : Component
{
    public const string DontDestroyGOName = "GameRoot";

    /// <summary>Real seconds after launch at which a stalled start-up video is abandoned.</summary>
    const float timeOut = 15;

    /// <summary>Seconds in the background after which the server is assumed to have dropped the connection.</summary>
    const float ReconnectAfterPause = 30;

    readonly GameState state = new();
    readonly MemoryPacer memory = new();
    readonly StartUp startUp;
    readonly Resets resets;
    readonly ImmutableArray<Action> steps;
    LoadingView? loadingView;
    ReconnectTipView? reconnectTipView;
    GMComp? gmComp;
    float lastPauseTime;

    public MainUpdate()
    {
        startUp = new StartUp(this, state);
        resets = new Resets(this, state);
        steps = [.. ManagerSteps.Update, () => state.ResServerUpdate?.Update(), RestartIfMemoryIsExhausted];
    }

    /// <summary>Created on first use, and again after <see cref="Destroy"/>.</summary>
    public static MainUpdate Instance => Shared.Of<Root>().Main;

    /// <summary>The scripts have shown their login view.</summary>
    public bool IsLoginViewLoaded { get; set; }

    /// <summary>In bytes. The sample world's client needs some 100 MB without a window.</summary>
    internal long MaxHeapSize { get; set; } = 3L << 30;

    /// <summary>False only while the start-up video plays.</summary>
    public bool IsVideoFinish { get; private set; } = true;

    public bool bPause { get; private set; }

    /// <summary>Called once. Shows the loading view and starts the Lua runtime, whose callback continues start-up.</summary>
    public void Init()
    {
        CustomDebug.Log2File($"[分辨率] 原始分辨率:{App.Screen.Width}*{App.Screen.Height} ,游戏初始化", LogLevel.Info);
        memory.Start(App.Clock.RealTime);
        MultiLanguageManager.Instance.LocalizeBuiltInFiles();
        loadingView = AddComponent<LoadingView>();
        loadingView.Init();
        reconnectTipView = AddComponent<ReconnectTipView>();
        reconnectTipView.Init();
        ShowLoading(LoadingView.ViewType.Hot);
        AddComponent<ReceiveNativeMessage>();

        InfoCollectionManager.Instance.SendPointInfo("1");
        foreach (var screen in new[] { "1", "2", "3" }) InfoCollectionManager.Instance.GetServerScreen(screen);
        Object.KeepAcrossScenes();
        ErrorReporting.Start();
        var hostVersion = NativeInterfaceHelp.GetLBVersionCode();
        Config.lbVersionCode = string.IsNullOrEmpty(hostVersion) ? "0" : hostVersion;
        LuaManager.Instance.Init(startUp.InitGame);
        IsVideoFinish = true;
        App.Preferences.SetInt("is_play_init_cg", 1);
        App.MemoryLow += OnLowMemory;
    }

    public bool IsGameInited() => state.IsGameInited;

    /// <summary>Returns the root object's component of this type, adding it if necessary.</summary>
    public T AddComponent<T>() where T : Component, new() => Object.GetOrAdd<T>();

    /// <summary>Applies <see cref="Config.GmEnable"/> to the debug overlay. Once disabled, it is never re-enabled.</summary>
    public void CheckGMComponent()
    {
        if (Config.GmEnable != 0) gmComp ??= AddComponent<GMComp>();
        else if (gmComp != null) gmComp.Enabled = false;
    }

    /// <summary>A coroutine that invokes the callback at the end of every frame.</summary>
    public static IEnumerator<Wait?> CoroutineUpdate(BaseDelegate? bd)
    {
        while (true)
        {
            bd?.Invoke();
            yield return Wait.EndOfFrame;
        }
    }

    // Screens that work without the UI system.

    public void ShowLoading(LoadingView.ViewType viewType)
    {
        loadingView?.ShowLoading(viewType);
        CamManager.Instance.HideMainCam();
    }

    public void HideLoading()
    {
        CamManager.Instance.ShowMainCam();
        loadingView?.HideLoading();
    }

    public bool IsShowLoading() => loadingView is { IsRunning: true };

    public void ShowLoadingTip(LoadingView.ELoadTipType type, BaseDelegate? callback) => loadingView?.ShowTip(type, callback);

    public void HideLoadingTip() => loadingView?.HideTip();

    /// <param name="progress">From 0 to 1.</param>
    public void SetLoadingProgress(float progress) => loadingView?.SetProgress(progress);

    public void SetHotLoadingProgress(string progress) => loadingView?.SetHotProgress(progress);

    public void ShowReconnectTipView(string tip) => reconnectTipView?.ShowReconnect(tip);

    public void HideReconnectTipView() => reconnectTipView?.Hide();

    /// <param name="showDelay">The number of immediate GUI passes before the text appears.</param>
    public void ShowConnecting(string tip, short showDelay) => reconnectTipView?.ShowConnecting(tip, showDelay);

    public void HideConnectTip() => reconnectTipView?.HideConnectTip();

    /// <param name="deltaHeight">Pixels at the upper edge that a camera notch covers.</param>
    public void RefreshScreenSetting(int deltaHeight)
    {
        App.Log.Info($"[分辨率] 刷新分辨率:{App.Screen.Width}*{App.Screen.Height} 屏幕间距：{deltaHeight}");
        loadingView?.RefreshScreenSetting();
        reconnectTipView?.RefreshScreenSetting();
        UIRoot.UpdateScaleFactor(deltaHeight);
    }

    // Start-up events, forwarded to StartUp.

    public void SetDelayStartResServerUpdate() => startUp.SetDelayStartResServerUpdate();

    public void StartResServerUpdate() => startUp.StartResServerUpdate();

    public void OnPreloadTableLoaded() => startUp.OnPreloadTableLoaded();

    public void OnAllTableLoaded() => startUp.OnAllTableLoaded();

    /// <summary>Plays the intro video before <see cref="Init"/>, in builds that have one.</summary>
    public void PlayCGVideo()
    {
        CustomDebug.Log2File("游戏第一次启动，播放cg", LogLevel.Info);
        IsVideoFinish = false;
        SetDelayStartResServerUpdate();
        VideoManager.Instance?.SetFinishCallBack(OnVideoEnd);
        VideoManager.Instance?.PlayVideo("game");
    }

    /// <summary>A hook for hosts whose SDK the game must start and stop. Our host manages its own.</summary>
    public void InitSdk() { }

    /// <inheritdoc cref="InitSdk"/>
    public void endSdk() { }

    // Resets.

    /// <param name="openScene">True returns to role selection; false is for use as part of a larger reset.</param>
    public void ResetRole(bool openScene) => resets.ResetRole(openScene);

    /// <param name="openScene">True returns to the login view.</param>
    public void ResetAccount(bool openScene) => resets.ResetAccount(openScene);

    /// <summary>Ends the session after a failure, and notifies the scripts first.</summary>
    internal void ReturnToLogin()
    {
        NotificationManager.Instance.PostCommand(NoticeCommand.ReEnterLoginScene);
        ResetAccount(true);
    }

    public void ResetGame() => resets.ResetGame();

    public void RepairRes() => Delay(1, resets.ClearRes);

    public void OnOverInstall()
    {
        resets.OnOverInstall();
        StartResServerUpdate();
    }

    /// <summary>Asks the host to restart the application.</summary>
    public void ReStartGame() => NativeInterfaceHelp.CallNative("RestartApplication", "");

    /// <summary>
    /// Shuts the game down. The root object is destroyed immediately, because a start-up stage due later in this frame would
    /// otherwise recreate the managers.
    /// </summary>
    public void Destroy()
    {
        resets.DestroyGame();
        Object.DestroyNow();
        gmComp = null;
        loadingView = null;
        reconnectTipView = null;
        App.MemoryLow -= OnLowMemory;
        LoadResPolicy.Destory();
        LuaManager.Instance.Destroy();
        GC.Collect();
        Shared.Forget<Root>();
    }

    // Memory.

    /// <summary>Clears the resource caches, then collects garbage. Slow.</summary>
    public void ClearResAndGC()
    {
        ActorResManager.Instance.ClearWhenSwitchingScene(true);
        UIManager.Instance.ClearWhenSwitchingScene(true);
        EffectManager.Instance.ClearWhenSwitchingScene(LevelManager.Instance.CurrentDupID);
        LoadController.Instance.ClearUnuseRes();
        CallGC();
    }

    public void CallGC()
    {
        LogMemory("前");
        memory.Collected(App.Clock.RealTime);
        LuaManager.Instance.GC();
        GC.Collect();
        LogMemory("后");
    }

    public void OnApplicationLostFocus()
    {
        state.ResServerUpdate?.WriteHotResServerReport();
        if (Consult.GotError) Consult.SendToServer();
    }

    public void OnApplicationQuit()
    {
        CustomDebug.Log("OnApplicationQuit");
        NetworkManager.Instance.Disconnect();
        OnApplicationLostFocus();
        Consult.FinishSending();
        Destroy();
    }

    protected override void OnUpdate()
    {
        Step(steps);
        if (!IsVideoFinish) CheckVideoTimeout();
        if (Config.bOpAnalyse && !Config.bOpDown)
        {
            Config.bOpDown = true;
            LoadResPolicy.OnLoadOptionalRes();
        }
        if (memory.IsDue(App.Clock.RealTime, NativeInterfaceHelp.GetMemory)) ClearResAndGC();
    }

    protected override void OnLateUpdate() => Step(ManagerSteps.LateUpdate);

    protected override void OnPause(bool paused)
    {
        LevelManager.Instance.InOrOutBackground(!paused);
        bPause = paused;
        var now = App.Clock.RealTime;
        if (paused) lastPauseTime = now;
        else if (now - lastPauseTime >= ReconnectAfterPause) NetworkStateManager.Instance.TryReconnect();
    }

    protected override void OnFocus(bool focused)
    {
        if (!focused) OnApplicationLostFocus();
    }

    protected override void OnQuit() => OnApplicationQuit();

    static void LogMemory(string when)
    {
        if (NativeInterfaceHelp.GetMemory() is { } now) CustomDebug.Log($"[GC]{when} {MemoryPacer.Describe(now)}");
    }

    /// <summary>Updates each manager. Exceptions are caught per manager, so one bad message cannot halt the game.</summary>
    void Step(ImmutableArray<Action> managers)
    {
        foreach (var step in managers)
        {
            // The previous manager may have shut the game down.
            if (!state.IsGameInited) return;
            App.Guard(step);
        }
    }

    /// <summary>
    /// Limits what a server can make the game keep. Without free memory most script calls fail, even those that lead back to the
    /// login, so only a restart helps.
    /// </summary>
    void RestartIfMemoryIsExhausted()
    {
        var isHeapFull = GC.GetTotalMemory(false) > MaxHeapSize && GC.GetTotalMemory(forceFullCollection: true) > MaxHeapSize;
        if (!isHeapFull && LuaManager.Instance.Runtime?.IsMemoryExhausted() != true) return;
        App.Log.Error($"The memory of the {(isHeapFull ? "game" : "scripts")} is exhausted, so the game restarts.");
        StaticModuleFunc.ReStartGame();
    }

    void CheckVideoTimeout()
    {
        if (App.Clock.RealTime < timeOut || VideoManager.Instance?.IsAlive() == true) return;
        CustomDebug.Log2File("强制结束视频播放", LogLevel.Info);
        OnVideoEnd();
    }

    /// <summary>Called by the video player or after <see cref="timeOut"/>; only the first call has an effect.</summary>
    void OnVideoEnd()
    {
        if (!IsVideoFinish) Init();
    }

    void OnLowMemory()
    {
        if (memory.IsDueWhenLow(App.Clock.RealTime)) ClearResAndGC();
    }

    sealed class Root
    {
        public MainUpdate Main { get; } = App.Current.World.Create(DontDestroyGOName).Add<MainUpdate>();
    }
}
