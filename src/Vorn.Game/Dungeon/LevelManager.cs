using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;
using static Vorn.Core.DupProgressTable;

namespace Vorn.Core;

/// <summary>
/// Tracks the current map ("dup") and runs every map change together with the server: exit, load, wait for the start signal,
/// run. The steps that depend on the map's type belong to an <see cref="AbstractDupProgress"/>. See docs/map-change.md.
/// </summary>
public sealed class LevelManager
{
    /// <summary>The state of the current map. Only <see cref="MapLoader"/> changes it.</summary>
    public enum Status
    {
        /// <summary>Also while there is no map.</summary>
        LoadingRes,

        /// <summary>The map has loaded, and its start signal is awaited.</summary>
        WaitingServer,

        DupRunning,

        /// <summary>A role has entered the game from the login map, and the server will name its first map.</summary>
        WaitingTransfer,

        /// <summary>The map can't be played. The next update returns to the login.</summary>
        Abandoned,
    }

    const int LoginDupId = 1000;

    /// <summary>The dungeon group of the quiz maps.</summary>
    public const int answerDupGroup = 4007;

    /// <summary>With a longer backlog after a pause, reconnecting is faster than catching up.</summary>
    const int MaxBacklog = 1024;

    const string ChangeDupReason = "CHANGE_DUP", ResetRoleReason = "RESET_ROLE";

    readonly MessageHandlers handlers;
    readonly BusHandlers busHandlers;
    readonly MapLoader loader = new();

    /// <summary>The entered map's; null if there is no map.</summary>
    AbstractDupProgress? currentProcessor;

    int currentDupID = LoginDupId;

    /// <summary>Server time in milliseconds of the last recorded transfer request; 0 for none.</summary>
    long lastTime;

    public LevelManager()
    {
        handlers = new MessageHandlers(
            (EProtocol.EnterGameRsp, OnReceiveEnterGameRsp),
            (EProtocol.TransferSceneRsp, OnReceiveChangeDupResponse),
            (EProtocol.WaitForStartRsp, OnReceiveWaitForStartRsp),
            (EProtocol.RoleInitRsp, OnReceiveRoleInitRsp));
        busHandlers = new BusHandlers { Commands = [(NoticeCommand.OPEN_LOGIN, OnClickedLoginButton)] };
    }

    public static LevelManager Instance => Shared.Of<LevelManager>();

    /// <summary>During a change this is already the target map.</summary>
    public int CurrentDupID
    {
        get => currentDupID;
        set
        {
            DupConfig = DupTable.GetDupConfigByID(value);
            PatrolTable.SetCurDupPartrol(value);
            currentDupID = value;
        }
    }

    /// <summary>The current map's row; null until the tables have loaded.</summary>
    public DupConfigEContCS? DupConfig { get; set; }

    /// <summary>The type that picks the progress. Unlike <see cref="PVPType"/>, the map's group can override it.</summary>
    public EdupTypeECont CurDupType { get; set; }

    /// <summary>The map's type exactly as its row has it.</summary>
    public uint PVPType { get; set; }

    public int DupGroup { get; set; }

    public bool RideForbit { get; set; } // sic

    public bool AutoPickForbit { get; set; } // sic

    public bool isInQuickPickMap { get; set; }

    /// <summary>The last transfer led to the loaded map or its mirror, so nothing was unloaded.</summary>
    public bool IsSameDup { get; set; }

    /// <summary>True from the transfer to another map until the server's start signal.</summary>
    public bool BeingChangeDup => IsInWorld && status is Status.LoadingRes or Status.WaitingServer;

    /// <summary>From 0 to 1.</summary>
    public float LoadingProgress { get => loader.Fraction; set => loader.Fraction = value; }

    /// <summary>Set by the hot update while it checks the content server.</summary>
    public bool IsCheckingRes { get; set; }

    public bool IsRunning => currentProcessor != null && status == Status.DupRunning;

    internal bool IsOutdoor => CurDupType == EdupTypeECont.Outdoor;

    /// <summary>The client simulates the fight itself.</summary>
    internal bool IsRobotDuel => CurDupType == EdupTypeECont.Robot;

    internal bool IsQuizMap => DupGroup == answerDupGroup;

    internal Status status => loader.status;

    internal DupProgressTable Progresses { get; } = new();

    static float Now => App.Current.Clock.Time;

    /// <summary>False at the login and on the login map.</summary>
    bool IsInWorld => currentProcessor is not (null or GuideDupProgress);

    public void Init()
    {
        CurrentDupID = LoginDupId;
        handlers.Register();
        Progresses.Init();
        busHandlers.Register();
    }

    public void Destroy()
    {
        busHandlers.Remove();
        handlers.Remove();
        Shared.Forget<LevelManager>();
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (status == Status.Abandoned)
        {
            loader.ReturnToLogin();
            return;
        }
        if (currentProcessor is not { } progress) return;
        if (status == Status.DupRunning) progress.OnProcessRunning();
        else if (status == Status.LoadingRes) loader.UpdateLoading(progress, needsServer: CurDupType != EdupTypeECont.Guide);
        // A listener of the steps above may have left the map.
        currentProcessor?.Update();
    }

    /// <summary>Asks the server for a transfer. The current map keeps running until the response arrives.</summary>
    public void TryChangeToLevel(int levelID)
    {
        CustomDebug.Log($"发送切换副本请求  {levelID}");
        if (DupTable.GetDupConfigByID(levelID) is not { } row || Progresses[(EdupTypeECont)row.dupType] is not { } progress)
        {
            CustomDebug.LogError($"Map {levelID} is not requested: it has no row, or a type that the client cannot run.");
            return;
        }
        // Without a connection the request is dropped, and no response would resume the downloads.
        if (NetworkManager.Instance.IsConnect) AllowDownloads(false);
        progress.TryToChange(levelID);
    }

    /// <summary>Limits how often transfers are requested.</summary>
    /// <param name="transferSceneTime">The minimum interval in milliseconds. It also becomes the configured interval.</param>
    public bool CanTransferScene(bool isRecordTime, short transferSceneTime)
    {
        Config.transferSceneTime = transferSceneTime;
        var now = TimeManager.Instance.NowTime;
        if (now - lastTime <= transferSceneTime) return false;
        if (isRecordTime) lastTime = now;
        return true;
    }

    public void EnterScene()
    {
        loader.BeginLoading();
        currentProcessor = Progresses[CurDupType];
        currentProcessor?.OnEnter();
    }

    /// <param name="reason">"CHANGE_DUP" or "RESET_ROLE".</param>
    public void ExitScene(string reason)
    {
        if (currentProcessor is not { } progress) return;
        if (reason == ResetRoleReason) lastTime = 0;
        ShowLoading(LoadingView.ViewType.Normal);
        loader.BeginLoading();
        App.Current.Guard(() => progress.OnExit(reason));
        currentProcessor = null;
        ScreenTextManager.Instance.ClearScreenText();
    }

    /// <summary>Restarts the loaded map in place. The entered progress stays, even if a mirror map has another type.</summary>
    public void ReenterScene()
    {
        if (currentProcessor is { } progress) loader.Reenter(progress);
    }

    /// <summary>Enters the login map.</summary>
    public void OnClickedLoginButton(string? command)
    {
        CustomDebug.Log("[启动-8] 正在进入选角场景...");
        if (DupTable.GetNewUserDupConfig() is not { } row)
        {
            AbandonMap("The map table has no login map.");
            return;
        }
        if (currentProcessor is GuideDupProgress entered)
        {
            // Only logs the mistake. Nothing would hide a loading screen shown now.
            entered.OnEnter();
            return;
        }
        ExitScene(ResetRoleReason);
        AllowDownloads(false);
        ShowLoading(LoadingView.ViewType.Normal);
        CurDupType = EdupTypeECont.Guide;
        CurrentDupID = (int)row.id;
        EnterScene();
    }

    public void RechooseRole()
    {
        NotificationManager.Instance.PostCommand(NoticeCommand.FULL_SCREEN_UI_ClOSE);
        NetworkManager.Instance.StartHeartBeat();
        OnClickedLoginButton(null);
    }

    public void InOrOutBackground(bool isGoToToFront) // sic
    {
        if (currentProcessor is not { } progress) return;
        if (!isGoToToFront)
        {
            progress.GoToBackStage();
        }
        else if (IsNeedReconnect())
        {
            NetworkManager.Instance.Disconnect();
            progress.GoToFrontStage();
        }
    }

    public bool IsNeedReconnect() => NetworkManager.Instance.GetCacheMessageCount() > MaxBacklog;

    /// <summary>The server also sends this unasked: on entering the game, after a reconnect, and to force a move.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveChangeDupResponse(int protoID, byte[] data)
    {
        // Sent before the server learned that the role has left, so no start signal would ever follow.
        if (!IsInWorld && status != Status.WaitingTransfer) return;
        AllowDownloads(false);
        var response = ProtobufTool.PDeserialize<TransferSceneRsp>(data);
        var row = DupTable.GetDupConfigByID(response.sceneId);
        if (row != null && BeingChangeDup)
        {
            CustomDebug.LogFormat(
                "[地图]收到地图切换协议 但上个地图正在切换中(时间:{0} 当前地图ID:{1} 目标地图Id:{2} 目标地图类型:{3} 上个场景是否正在切换:{4})",
                Now, currentDupID, response.sceneId, CurDupType, true);
        }
        if (response.errCode != 0) OnTransferRefused(response);
        else if (row == null) AbandonMap($"{response.sceneId}在副本数据中找不到");
        else if (Progresses[TypeOf(row)] == null) AbandonMap($"Map {row.id} has the unsupported type {row.dupType}.");
        else Transfer(row, isReconnect: response.reconnect == 1);
    }

    /// <summary>The server's start signal.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveWaitForStartRsp(int protoID, byte[] data)
    {
        if (!loader.TryStart(currentProcessor)) return;
        AllowDownloads(true);
        CamManager.Instance.UpdateFieldOfView();
        lastTime = 0;
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveEnterGameRsp(int protoID, byte[] data)
    {
        if (!IsInWorld) loader.AwaitTransfer();
        AllowDownloads(false);
        RoleEntry.Store(ProtobufTool.PDeserialize<EnterGameRsp>(data));
        ShowLoading(LoadingView.ViewType.WaitingNetwork);
        NotificationManager.Instance.PostCommand(NoticeCommand.LOGIN_SUCCEED);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveRoleInitRsp(int protoID, byte[] data)
    {
        RoleEntry.Store(ProtobufTool.PDeserialize<RoleInitRsp>(data));
        NotificationManager.Instance.PostCommand(NoticeCommand.ROLE_INIT);
    }

    /// <summary>Gives up a map that cannot be played: logs the reason, and returns to the login at the next update.</summary>
    /// <param name="reason">Null if the caller has logged it.</param>
    internal void AbandonMap(string? reason) => loader.Abandon(reason);

    /// <summary>Optional background downloads pause during a change, so that the map gets the bandwidth.</summary>
    static void AllowDownloads(bool allow) => OpResLoadManager.Instance.SetOpResDownState(allow);

    static void ShowLoading(LoadingView.ViewType view) => LoadingScreenManager.Instance.ShowLoadingScreen(true, view);

    void OnTransferRefused(TransferSceneRsp response)
    {
        CustomDebug.LogErrorFormat(
            "[地图]地图切换失败!(error:{0}) 当前地图ID:{1} 目标地图Id:{2} ", response.errCode, currentDupID, response.sceneId);
        if (IsInWorld)
        {
            if (!BeingChangeDup) AllowDownloads(true);
            WarningTextManager.Instance.Show(ErrorTextTable.GetFinalShowTextByID(response.errCode));
        }
        else
        {
            // The first map was refused: there is no map to stay on, only the waiting screen.
            var hasText = ErrorTextTable.GetTextByID(response.errCode) != 0;
            loader.Abandon(reason: null, hasText ? ErrorTextTable.GetFinalShowTextByID(response.errCode) : null);
        }
        NotificationManager.Instance.PostCommand(NoticeCommand.TRANSFER_SCENE_FAIL);
    }

    void Transfer(DupConfigEContCS row, bool isReconnect)
    {
        var target = (int)row.id;
        IsSameDup = currentProcessor != null
            && (target == currentDupID || DupConfig?.mirrorDup == row.id || row.mirrorDup == currentDupID);
        ApplyRules(row);
        CustomDebug.LogFormat("[地图]地图切换(时间:{0} 当前地图ID:{1} 目标地图Id:{2} 目标地图类型:{3} 是否重连:{4})",
            Now, currentDupID, target, CurDupType, isReconnect);
        CurrentDupID = target;
        if (isReconnect) GuideLogicManager.Instance.CompleteGuideReConnect();
        if (IsSameDup)
        {
            ReenterScene();
            return;
        }
        ExitScene(ChangeDupReason);
        EnterScene();
    }

    void ApplyRules(DupConfigEContCS row)
    {
        RideForbit = row.cantRide == 1;
        AutoPickForbit = row.manualpickup == 1;
        PVPType = row.dupType;
        CurDupType = TypeOf(row);
        DupGroup = (int)row.dupGroup;
        isInQuickPickMap = row.quickPick == 1;
        if (row.seekRadius > 0) Config.playerAutoFindTargetDis = row.seekRadius;
        GameSetting.SetRideState(0);
    }
}
