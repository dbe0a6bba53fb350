using System.Globalization;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The start-up sequence, from the Lua runtime to the login view. The stages are listed in order; each starts from the
/// previous one's completion callback, and none blocks.
/// </summary>
sealed class StartUp(MainUpdate main, GameState state)
{
    const int MinMemoryConstId = 26001;
    const int NoticeText = 203103, LowMemoryText = 7054, GotItText = 218038;

    bool isDelayStartResServerUpdate;
    Task? opResAnalyse;

    static Log Log => App.Current.Log;

    public void InitGame()
    {
        Log.Info("[启动-0] 正在初始化游戏框架...");
        GameSetting.Init();
        GlobalLOD.ChangeLODLevel(GameSetting.GetDisplayLevel());
        ManagerSteps.Run(ManagerSteps.Init);
        state.IsGameInited = true;
        InitAccount();
    }

    void InitAccount()
    {
        LoadController.Instance.OnReset();
        StoryManager.Instance.Init();
        SetBaseState();
        RequestForceUpdate();
        InitRole();
    }

    /// <summary>Until the hot update sets the real policy, files are read unencrypted from the package.</summary>
    static void SetBaseState()
    {
        LoadResPolicy.SetPolicy(LoadResPolicy.InstalledOnly);
        AES.NeedAES = false;
        AES.EncodeCode = EncodeCodeType.None;
        Md5.NeedMD5 = false;
    }

    /// <summary>Sends the request without waiting for the response.</summary>
    void RequestForceUpdate() => main.Start(ResUpdateCheck.Instance.RequestForceUpdateResInfo(OnForceResDataCallBack));

    void InitRole()
    {
        AlarmManager.Instance.Init();
        SkillsOnPlayerManager.Instance.Init();
        state.IsRoleInited = true;
    }

    void OnForceResDataCallBack(LoadingView.ELoadTipType tipType, string url) =>
        ForceUpdate.HandleResult(tipType, url, RequestResServerUpdate, onFailure: RequestResServerUpdate);

    /// <summary>The hot update needs two events in either order: this call and the host's account SDK being ready.</summary>
    void RequestResServerUpdate()
    {
        Log.Info($"[启动-0] RequestResServerUpdat, isDelayStartResServerUpdate:{isDelayStartResServerUpdate}");
        if (!isDelayStartResServerUpdate) return;
        CustomDebug.Log2File(
            $"call StartResServerUpdate ,isDelayStartResServerUpdate:{isDelayStartResServerUpdate}", LogLevel.Info);
        StartResServerUpdate();
    }

    /// <summary>Records that the host was ready before the framework.</summary>
    public void SetDelayStartResServerUpdate() => isDelayStartResServerUpdate = true;

    public void StartResServerUpdate()
    {
        isDelayStartResServerUpdate = false;
        // The host may report readiness more than once, and two updates would write to the same files.
        if (state.ResServerUpdate != null) return;
        Log.Info("[启动-1] 正在检查热更...");
        PostStage(GMComp.EStageType.CheckNetWork);
        state.ResServerUpdate = new ResServerUpdate();
        state.ResServerUpdate.StartCheck(AfterResUpdateFinish);
    }

    void AfterResUpdateFinish()
    {
        NativeInterfaceHelp.OpenLBDownload();
        Log.Info("[启动-3] 正在加载代码补丁...");
        CodePatchLoadHelp.Instance.TryLoadCodePatch();
        LoadingScreenManager.Instance.ShowLoadingScreen(true, LoadingView.ViewType.Normal);
        PostStage(GMComp.EStageType.InitAfterUpdateRes);
        if (state.IsAccountInited) RestartAccount();
        else InitAccountAfterUpdate();
        main.SetLoadingProgress(0.9f);
    }

    /// <summary>Handles a second hot update in the same run, when scripts and tables are already loaded.</summary>
    void RestartAccount()
    {
        main.ResetAccount(false);
        LuaManager.Instance.Reset();
        state.DestroyResServerUpdate();
    }

    void InitAccountAfterUpdate()
    {
        new BusHandlers { Commands = [(NoticeCommand.LOGIN_VIEW_LOAD_COMPLETE, OnLoginViewLoadComplete)] }.Register();
        ReportStep("4");
        Log.Info("[启动-4] 正在启动Lua并加载配置表...");
        LuaManager.Instance.Start();
        UIManager.Instance.OnHotResUpdateCompleted();
        TableManager.Instance.OnResUpdateCompleted(OnConfigLoaded);
        state.IsAccountInited = true;
    }

    public void OnAllTableLoaded()
    {
        TaskManager.Instance.Init();
        GuideLogicManager.Instance.Init();
        RobPVPManager.Instance.Init();
        InlineManager.Instance.Initialize();
        ShowDeviceMemoryTip();
    }

    void OnConfigLoaded()
    {
        FPSManager.Instance.Init();
        ReportStep("5");
        Log.Info("[启动-5] 配置表加载完毕.");
        main.SetLoadingProgress(0.99f);
        ReportStep("6");
        Log.Info("[启动-6] 正在初始化Lua模块...");
        LuaManager.Instance.StartMain();
        state.DestroyResServerUpdate();
    }

    /// <summary>The last start-up stage. Runs again whenever the player returns to the login view.</summary>
    void OnLoginViewLoadComplete(string command)
    {
        main.IsLoginViewLoaded = true;
        TableManager.Instance.OnLoginViewLoadComplete();
        GameSetting.LoadSettingWhenLuaTableLoaded();
        ReportStep("7");
        Log.Info("[启动-7] 登陆界面加载完毕.");
        LoadingScreenManager.Instance.HideLoadingScreen();
        if (!Config.bOpAnalyse && opResAnalyse == null) main.Start(AnalyseOptionalList());
        EffectManager.Instance.LoadPreloadEffect(0);
    }

    /// <summary>Compares the optional resource lists on a worker thread.</summary>
    IEnumerator<Wait?> AnalyseOptionalList()
    {
        opResAnalyse = LoadResPolicy.AnalyseOptionalList();
        yield return Wait.For(opResAnalyse);
        ConnectBack(opResAnalyse);
    }

    /// <summary>Lets the downloads start even if the comparison failed.</summary>
    void ConnectBack(Task analysed)
    {
        if (analysed.Exception is { } failure) Log.Exception(failure.GetBaseException());
        opResAnalyse = null;
        Config.bOpAnalyse = true;
    }

    /// <summary>Called once the language tables are loaded.</summary>
    public void OnPreloadTableLoaded()
    {
        MultiLanguageManager.Instance.SetMultiLanguageInfo();
        UIManager.Instance.OnHotResUpdateCompleted();
        ResourcesHelper.PreLoad(static () => { });
    }

    /// <summary>Blocks devices with too little memory: the message box reopens after every click.</summary>
    static void ShowDeviceMemoryTip()
    {
        if (!IsShowDeviceMemoryTip()) return;
        MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq
        {
            buttonCount = 1,
            title = TextTable.GetTextByID(NoticeText),
            content = TextTable.GetTextByID(LowMemoryText),
            okBtnText = TextTable.GetTextByID(GotItText),
            clickCallback = NotReachableCallBack,
        });
    }

    static bool IsShowDeviceMemoryTip()
    {
        var row = ConstTable.GetContentByID(MinMemoryConstId);
        return int.TryParse(row, CultureInfo.InvariantCulture, out var minimum) && Consult.GetDeviceMemeryInfo() < minimum;
    }

    static void NotReachableCallBack(int button) => ShowDeviceMemoryTip();

    static void ReportStep(string step) => InfoCollectionManager.Instance.SendPointInfo(step);

    static void PostStage(GMComp.EStageType stage) =>
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, stage);
}
