using System.Collections.Immutable;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The root of the game: it brings all managers up, steps them each frame and takes them down again, each time in a fixed
/// order. It sits on an object that outlives every scene, and shows and hides the screens that must work before there is
/// an interface.
/// </summary>
[FrameOrder(Update = int.MinValue, Late = int.MaxValue)]
public sealed class MainUpdate : Component
{
    public const string DontDestroyGOName = "GameRoot";

    /// <summary>Real seconds since the start after which a video that doesn't end is given up.</summary>
    const float timeOut = 15;

    /// <summary>Seconds away after which the server has surely given the connection up.</summary>
    const float LongPause = 30;

    readonly GameState state = new();
    readonly MemoryPacer memory = new();
    readonly StartUp startUp;
    readonly Resets resets;
    readonly ImmutableArray<Action> steps;
    LoadingView? loadingView;
    ReconnectTipView? reconnectTipView;
    GMComp? gmComp;
    float lastpauseTime;

    public MainUpdate()
    {
        startUp = new StartUp(this, state);
        resets = new Resets(this, state);
        steps = [.. ManagerSteps.Update, () => state.ResServerUpdate?.Update()];
    }

    /// <summary>Made on first use, and anew after <see cref="Destroy"/>.</summary>
    public static MainUpdate Instance => Shared.Of<Root>().Main;

    /// <summary>The scripts have shown their login view.</summary>
    public bool IsLoginViewLoaded { get; set; }

    /// <summary>False only while the start-up video plays.</summary>
    public bool IsVideoFinish { get; private set; } = true;

    public bool bPause { get; private set; }

    /// <summary>Once in a run: shows the loading view and starts the scripts' runtime, which starts all else.</summary>
    public void Init()
    {
        CustomDebug.Log2File($"[分辨率] 原始分辨率:{App.Screen.Width}*{App.Screen.Height} ,游戏初始化", LogLevel.Info);
        memory.Start(TimeManager.Instance.NowTime);
        GameTips.Instance.Init();
        loadingView = AddComponent<LoadingView>();
        loadingView.Init();
        reconnectTipView = AddComponent<ReconnectTipView>();
        reconnectTipView.Init();
        ShowLoading(LoadingView.ViewType.Hot);
        AddComponent<ReceiveNativeMessage>();

        InfoCollectionManager.Instance.SendPointInfo("1");
        foreach (var screen in new[] { "1", "2", "3" }) InfoCollectionManager.Instance.GetServerScreen(screen);
        Object.Keep();
        ErrorReporting.Start();
        var hostVersion = NativeInterfaceHelp.GetLBVersionCode();
        Config.lbVersionCode = string.IsNullOrEmpty(hostVersion) ? "0" : hostVersion;
        LuaManager.Instance.Init(startUp.InitGame);
        IsVideoFinish = true;
        App.Preferences.SetInt("is_play_init_cg", 1);
        App.MemoryLow += OnLowMemory;
    }

    public bool IsGameInited() => state.IsGameInited;

    /// <summary>The component of a type on the root object, added when there is none.</summary>
    public T AddComponent<T>() where T : Component, new() => Object.GetOrAdd<T>();

    /// <summary>Brings the debug overlay in line with <see cref="Config.GmEnable"/>. Once off, it stays off.</summary>
    public void CheckGMComponent()
    {
        if (Config.GmEnable != 0) gmComp ??= AddComponent<GMComp>();
        else if (gmComp != null) gmComp.Enabled = false;
    }

    /// <summary>A task that calls something at each frame's end, for ever.</summary>
    public static IEnumerator<Wait?> CoroutineUpdate(BaseDelegate? bd)
    {
        while (true)
        {
            bd?.Invoke();
            yield return Wait.EndOfFrame;
        }
    }

    // The screens that need no interface.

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

    /// <param name="showDelay">Passes of the immediate GUI before the text appears.</param>
    public void ShowConnecting(string tip, short showDelay) => reconnectTipView?.ShowConnecting(tip, showDelay);

    public void HideConnectTip() => reconnectTipView?.HideConnectTip();

    /// <param name="detalHeight">Pixels at the upper edge that a camera notch covers.</param>
    public void RefreshScreenSetting(int detalHeight)
    {
        App.Log.Info($"[分辨率] 刷新分辨率:{App.Screen.Width}*{App.Screen.Height} 屏幕间距：{detalHeight}");
        loadingView?.RefreshScreenSetting();
        reconnectTipView?.RefreshScreenSetting();
        UIRoot.UpdateScaleFactor(detalHeight);
    }

    // What others tell the start-up.

    public void SetDelayStartResServerUpdate() => startUp.SetDelayStartResServerUpdate();

    public void StartResServerUpdate() => startUp.StartResServerUpdate();

    public void OnPreloadTableLoaded() => startUp.OnPreloadTableLoaded();

    public void OnAllTableLoaded() => startUp.OnAllTableLoaded();

    /// <summary>Plays a video before <see cref="Init"/>, in a build that begins with one.</summary>
    public void PlayCGVideo()
    {
        CustomDebug.Log2File("游戏第一次启动，播放cg", LogLevel.Info);
        IsVideoFinish = false;
        SetDelayStartResServerUpdate();
        VideoManager.Instance?.SetFinishCallBack(OnVideoEnd);
        VideoManager.Instance?.PlayVideo("game");
    }

    /// <summary>For a host whose services the game has to start and end. Ours sees to that itself.</summary>
    public void InitSdk() { }

    /// <inheritdoc cref="InitSdk"/>
    public void endSdk() { }

    // Ways back.

    /// <param name="openScene">True for the role choice, false when more is reset behind it.</param>
    public void ResetRole(bool openScene) => resets.ResetRole(openScene);

    /// <param name="openScene">True to end at the login view.</param>
    public void ResetAccount(bool openScene) => resets.ResetAccount(openScene);

    public void ResetGame() => resets.ResetGame();

    public void RepairRes() => Delay(1, resets.ClearRes);

    public void OnOverInstall()
    {
        resets.OnOverInstall();
        StartResServerUpdate();
    }

    /// <summary>The host ends the program and starts it again.</summary>
    public void ReStartGame() => NativeInterfaceHelp.CallNative("RestartApplication", "");

    /// <summary>
    /// Takes everything down. The root object goes at once: a stage of the start-up that is due in this frame would bring up
    /// what was just taken down.
    /// </summary>
    public new void Destroy()
    {
        resets.DestoryGame();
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

    /// <summary>Drops what is kept for later use, then all that nobody holds any more. It takes long.</summary>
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
        memory.Collected(TimeManager.Instance.NowTime);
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
        if (!IsVideoFinish) GiveUpVideo();
        if (Config.bOpAnalyse && !Config.bOpDown)
        {
            Config.bOpDown = true;
            LoadResPolicy.OnLoadOptionalRes();
        }
        if (memory.IsDue(App.Clock.RealTime, TimeManager.Instance.NowTime, NativeInterfaceHelp.GetMemory)) ClearResAndGC();
    }

    protected override void OnLateUpdate() => Step(ManagerSteps.LateUpdate);

    protected override void OnPause(bool paused)
    {
        LevelManager.Instance.InOrOutBackground(!paused);
        bPause = paused;
        var now = App.Clock.RealTime;
        if (paused) lastpauseTime = now;
        else if (now - lastpauseTime >= LongPause) NetworkStateManager.Instance.TryReconnect();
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

    /// <summary>Each manager once; a failure of one is its own, or a bad message would halt the whole game.</summary>
    void Step(ImmutableArray<Action> managers)
    {
        foreach (var step in managers)
        {
            // One of them may have ended the game.
            if (!state.IsGameInited) return;
            App.Guard(step);
        }
    }

    void GiveUpVideo()
    {
        if (App.Clock.RealTime < timeOut || VideoManager.Instance?.IsAlive() == true) return;
        CustomDebug.Log2File("强制结束视频播放", LogLevel.Info);
        OnVideoEnd();
    }

    /// <summary>Told by the player, and after <see cref="timeOut"/> in any case: only the first counts.</summary>
    void OnVideoEnd()
    {
        if (!IsVideoFinish) Init();
    }

    void OnLowMemory()
    {
        if (memory.IsDueWhenLow(TimeManager.Instance.NowTime)) ClearResAndGC();
    }

    sealed class Root
    {
        public MainUpdate Main { get; } = App.Current.World.Create(DontDestroyGOName).Add<MainUpdate>();
    }
}
