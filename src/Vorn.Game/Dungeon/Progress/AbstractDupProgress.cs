using System.Numerics;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The steps of one stay on a map, which <see cref="LevelManager"/> calls in this order: <see cref="OnEnter"/>,
/// <see cref="DoWhenResLoadFinish"/>, <see cref="ReallyStart"/>, <see cref="OnProcessRunning"/> every frame,
/// <see cref="OnExit"/>. One object serves all maps of its type.
/// </summary>
public abstract class AbstractDupProgress
{
    /// <summary>Registered for the duration of a stay; null outside of one.</summary>
    MessageHandlers? handlers;

    ActorEventListener? actorEventListener;

    protected bool entered => handlers != null;

    /// <summary>Names the progress in the log.</summary>
    private protected virtual string Kind => "AbstractDup";

    /// <summary>The messages that only this type of map handles.</summary>
    private protected virtual (EProtocol, BaseDelegate<int, byte[]>)[] OwnHandlers => [];

    static LevelManager Level => LevelManager.Instance;

    public static float ChangeDirToVector(Vector3 dir) => ServerActors.FacingAngle(dir);

    /// <summary>Called every frame of the stay, also while the map loads.</summary>
    public virtual void Update() { }

    public virtual void OnEnter()
    {
        if (!CheckCanEnter()) return;
        BeginStay(
        [
            .. OwnHandlers,
            (EProtocol.EnterDupRsp, OnReceiveEnterDupRsp),
            (EProtocol.EnterViewRsp, OnReceiveEnterViewRsp),
            (EProtocol.LeaveViewRsp, OnReceiveLeaveViewRsp),
        ]);
        HUDManager.Instance.OnEnter();
        NotificationManager.Instance.PostCommand(NoticeCommand.EnterLoading);
        StartLoading();
    }

    public virtual void OnExit(string reason)
    {
        if (!CheckCanExit()) return;
        handlers?.Remove();
        handlers = null;
        StoryManager.Instance.OnLeaveDup();
        LoadFactoryManager.Instance.OnExit(reason);
        PlayerIToAController.Instance.ChangeModel(EPlayerInputModel.Disable);
        JumpPointManager.Instance.OnLeaveDup();
        actorEventListener?.Destroy();
        actorEventListener = null;
        NotificationManager.Instance.PostCommand(NoticeCommand.LeaveOutDoor);
        BattleInputManager.Instance.LeaveScene();
        BattleTargetManager.Instance.LeaveScene();
        WeatherManger.Instance.OnLeaveDup();
        ReleaseResources();
    }

    public virtual void DoWhenResLoadFinish()
    {
        DupDataManager.Instance.WaitForStart();
        CamManager.Instance.ReturnToMap();
        BattleInputManager.Instance.EnterScene();
        NotificationManager.Instance.PostCommand(NoticeCommand.EnterOutDoor);
        WeatherManger.Instance.OnEnterDup();
    }

    public virtual void ReallyStart() => DupDataManager.Instance.ReallyStart();

    /// <summary>The server has sent the loaded map again, for example after a reconnect.</summary>
    public void OnReenter()
    {
        LoadFactoryManager.Instance.OnReenter();
        // The server doesn't know the actors of a story, and would have them removed.
        ActorManager.Instance.GetActorsByType(EActorType.Story).ForEach(ActorManager.Instance.RemoveUnusedMark);
        BattleTargetManager.Instance.LeaveScene();
        DupDataManager.Instance.WaitForStart();
        NotificationManager.Instance.PostCommand(NoticeCommand.ReEnterScene);
    }

    public void OnProcessRunning()
    {
        DupDataManager.Instance.Update();
        WeatherManger.Instance.Update();
    }

    public void TryToChange(int levelID) => TransferReq(levelID, 0);

    public void TransferReq(int levelID, int serverID) =>
        NetworkManager.Instance.Send(EProtocol.TransferSceneReq, new TransferSceneReq { sceneId = levelID, serverId = serverID });

    public void GoToBackStage() => MainUpdate.Instance.OnApplicationLostFocus();

    public void GoToFrontStage() => NetworkStateManager.Instance.TryReconnect();

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveEnterDupRsp(int protoID, byte[] data)
    {
        CustomDebug.Log(" #3 收到主角创建消息");
        var message = ProtobufTool.PDeserialize<EnterDupRsp>(data);
        OnGetCreatePlayerInfo(message.role);
        EnterDupRspDealer.OnRecycle(message);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public virtual void OnReceiveEnterViewRsp(int protoID, byte[] data)
    {
        var message = ProtobufTool.PDeserialize<EnterViewRsp>(data);
        OnGetCreateActorInfos(message.actors);
        EnterViewRspDealer.OnRecycle(message);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public virtual void OnReceiveLeaveViewRsp(int protoID, byte[] data)
    {
        var message = ProtobufTool.PDeserialize<LeaveViewRsp>(data);
        ServerActors.LeaveView(message.uidList);
        LeaveViewRspDealer.OnRecycle(message);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveTeleportPosRsp(int protoID, byte[] data)
    {
        var message = ProtobufTool.PDeserialize<TeleportPosRsp>(data);
        var pos = message.pos is { } given ? ProtobufTool.ChangePVector3ToVector3(given) : Vector3.NaN;
        TeleportPosRspDealer.OnRecycle(message);
        if (ActorManager.Instance.Player is not { } player) return;
        if (!float.IsFinite(pos.LengthSquared()))
        {
            CustomDebug.LogError("Ignored a teleport: its position is missing or not a number.");
            // Teleporting on the spot still ends the wait, during which the player cannot move.
            pos = player.Pos;
        }
        player.EnqueueCommand(new TeleportMotionCommand(0) { idlePos = pos });
        BattleTargetManager.Instance.ClearSelectTarget();
        JumpPointManager.Instance.OnFinishTeleportActor(pos);
    }

    /// <summary>The message is not recycled: the worship manager keeps its list.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveWorshipGuildListRsp(int protoID, byte[] data) =>
        WorshipStatues.Replace(ProtobufTool.PDeserialize<WorshipGuildListRsp>(data).guildList);

    public void OnGetCreatePlayerInfo(PActor? pActor)
    {
        if (!ServerActors.EnterPlayer(pActor)) Level.AbandonMap(null);
    }

    public void OnGetCreateActorInfos(List<PActor> actors) => ServerActors.EnterView(actors);

    /// <summary>Logs an error if the map is already entered.</summary>
    private protected bool CheckCanEnter()
    {
        if (entered) CustomDebug.LogError($"[副本] {Kind}进入副本失败，已在副本里！ 当前地图ID:{Level.CurrentDupID}");
        return !entered;
    }

    /// <summary>Logs an error if no map is entered.</summary>
    private protected bool CheckCanExit()
    {
        if (!entered) CustomDebug.LogError($"[副本] {Kind}退出副本失败，尚未进入任何副本！ 当前地图ID:{Level.CurrentDupID}");
        return entered;
    }

    /// <summary>Marks the map as entered and starts handling the server's messages about it.</summary>
    private protected void BeginStay((EProtocol, BaseDelegate<int, byte[]>)[] messageHandlers)
    {
        handlers = new MessageHandlers(messageHandlers);
        handlers.Register();
        actorEventListener = new ActorEventListener();
        actorEventListener.Init();
    }

    private protected static void StartLoading()
    {
        var loads = LoadFactoryManager.Instance;
        loads.AddLoadFactoryMember(LoadFactoryType.Dup);
        loads.AddLoadFactoryMember(LoadFactoryType.Scene);
        loads.AddLoadFactoryMember(LoadFactoryType.Player);
        loads.LoadRes();
    }

    static void ReleaseResources()
    {
        ActorManager.Instance.ClearOnLinePlayerList();
        ActorResManager.Instance.ClearWhenSwitchingScene(true);
        UIManager.Instance.ClearWhenSwitchingScene(false);
        // During a change this is already the target map's id, so that map's effects stay.
        EffectManager.Instance.ClearWhenSwitchingScene(Level.CurrentDupID);
        LoadController.Instance.ClearUnuseRes();
        MainUpdate.Instance.CallGC();
    }
}
