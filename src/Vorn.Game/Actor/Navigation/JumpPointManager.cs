using System.Numerics;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>
/// Automatic travel: changes the map if necessary, stops the player, walks it to the goal with ordinary move commands and reports
/// the outcome. It also requests teleports, and keeps the position that the automatic battle heads for.
/// </summary>
public sealed class JumpPointManager
{
    const int NearbyDistanceConstant = 15001, DefaultNearbyDistance = 1000;

    readonly BusHandlers busHandlers;

    /// <summary>The travel in progress.</summary>
    JumpPointInfo? plan;

    /// <summary>Stays set after an arrival, as the sign that the automatic battle is to resume.</summary>
    BaseDelegate<bool>? callback;

    TeleportMission? teleportMission;

    public JumpPointManager() => busHandlers = new BusHandlers
    {
        Commands =
        [
            (NoticeCommand.LOGIN_SUCCEED, OnReconnected),
            (NoticeCommand.TRANSFER_SCENE_FAIL, _ => CancelJumpTask()),
            (NoticeCommand.EnterOutDoor, DupPointInfoInitCallback),
        ],
    };

    public static JumpPointManager Instance => Shared.Of<JumpPointManager>();

    public bool IsJumping => plan != null;

    /// <summary>A goal for the automatic battle that takes priority over the map's; zero for none.</summary>
    public Vector3 CacheAINavPos
    {
        get;
        set
        {
            field = value;
            if (Player?.aiAgent is PlayerAIAgent { IsAIButtonActive: true } agent) agent.AddWayPoint(value);
        }
    }

    /// <summary>Where the current map wants the automatic battle to go; zero for nowhere.</summary>
    public Vector3 TargetPosInDup { get; set; }

    static Actor? Player => ActorManager.Instance.Player;

    static int CurrentMap => LevelManager.Instance.CurrentDupID;

    public void Init() => busHandlers.Register();

    public void Destroy()
    {
        busHandlers.Remove();
        Shared.Forget<JumpPointManager>();
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (teleportMission is { HasTimedOut: true }) AbandonTeleport();
        if (plan is not { } info) return;
        if (info.isRunning) CheckWhenRunning(info);
        else CheckWhenNoRunning(info);
    }

    // Travel. A callback receives whether the goal was reached; it is not called if the travel is cancelled or replaced.

    /// <param name="pos">Zero is ignored.</param>
    public void AddNavigationPos(Vector3 pos, BaseDelegate<bool>? callback)
    {
        if (!pos.Near(Vector3.Zero)) AddNavigationPos(CurrentMap, pos, callback);
    }

    public void AddNavigationPos(int targetDup, Vector3 pos, BaseDelegate<bool>? callback) =>
        AddNavigationPos(0, targetDup, 0, pos, callback);

    public void AddNavigationPos(int serverID, int targetDup, int lineIndex, Vector3 pos, BaseDelegate<bool>? callback)
    {
        if (!float.IsFinite(pos.LengthSquared())) CustomDebug.LogError("Ignored a travel: its goal is not a number.");
        else Start(new JumpPointInfo { serverID = serverID, dupID = targetDup, lineIndex = lineIndex, position = pos }, callback);
    }

    /// <param name="ids">Triples of map, node and radius. Only the last triple is used.</param>
    public void AddNavigationTask(int[]? ids, BaseDelegate<bool>? callback, int serverID, bool isRandom)
    {
        if (ids is not [.., var map, var node, var radius] || ids.Length % 3 != 0)
        {
            CustomDebug.LogError("wrong NavigationTask ID");
            return;
        }
        var info = new JumpPointInfo { serverID = serverID, dupID = map, nodeID = node };
        Start(info with { offsetRadius = radius, isRandom = isRandom }, callback);
    }

    /// <summary>Ends a travel and stops the player.</summary>
    public void Stop()
    {
        if (plan == null) return;
        plan = null;
        if (Player is { IsDead: false } player) Halt(player);
    }

    /// <summary>Ends a travel, and any other walk, by emptying the player's route.</summary>
    public void CancelJumpTask()
    {
        Player?.NavAgent?.Path?.Clear();
        plan = null;
    }

    /// <summary>Drops the last travel's callback without calling it. Returns whether there was one.</summary>
    public bool CheckCallback()
    {
        var wasHeld = callback != null;
        callback = null;
        return wasHeld;
    }

    public bool HasNavMission() => plan != null || teleportMission != null;

    // Teleports.

    /// <param name="dupID">0 for the current map.</param>
    public void SendTeleportTask(int dupID, int nodeID, BaseDelegate<bool>? callback)
    {
        if (dupID > 0 && dupID != CurrentMap && !MapTransfer.TryBegin()) return;
        SkillsOnPlayerManager.Instance.ChangeAIState(false, false);
        Player?.IsTelePort = true;
        teleportMission = new TeleportMission(nodeID, callback);
        var request = new TeleportReq { dupId = dupID == 0 ? CurrentMap : dupID, pointId = (uint)nodeID };
        NetworkManager.Instance.Send(EProtocol.TeleportReq, request);
    }

    public void OnFinishTeleportActor(Vector3 pos)
    {
        // Cleared first, because the callback may request the next teleport.
        var mission = teleportMission;
        teleportMission = null;
        mission?.Callback(pos);
    }

    public void DupPointInfoInitCallback(string command)
    {
        if (Player is { } player) OnFinishTeleportActor(player.Pos);
    }

    // Nearness, measured on the ground plane.

    public bool IsNearby(int nodeID) => nodeID != 0
        && IsWithin(DupDataManager.Instance.GetPosByID(nodeID), ConstText.Int(NearbyDistanceConstant) ?? DefaultNearbyDistance);

    public bool IsNearby(Vector3 pos) => IsWithin(pos, ConstTable.GetBossDis());

    // The automatic battle's goal.

    /// <summary>Returns zero if there is no goal. The map's goal waits while there is a target to fight.</summary>
    public Vector3 GetToDoPos()
    {
        if (!CacheAINavPos.Near(Vector3.Zero)) return CacheAINavPos;
        return BattleTargetManager.Instance.GetTarget() == null ? TargetPosInDup : Vector3.Zero;
    }

    /// <summary>Clears the goal that was reached.</summary>
    public void ResetTargetPos(Vector3 pos)
    {
        if (pos.Near(CacheAINavPos)) CacheAINavPos = Vector3.Zero;
        else if (pos.Near(TargetPosInDup)) TargetPosInDup = Vector3.Zero;
    }

    /// <summary>
    /// A walk on the map fails before the scripts are notified that the map is left, so that what they then set holds: a failed
    /// approach switches the automatic battle back on.
    /// </summary>
    public void OnLeaveDup()
    {
        CacheAINavPos = Vector3.Zero;
        TargetPosInDup = Vector3.Zero;
        var isWalk = plan is { eventType: EeventType.StopLastMotion or EeventType.MoveToTarget };
        if (isWalk && plan?.dupID != CurrentMap) MissionFail();
    }

    /// <summary>Drops the role's travel and teleport without calling them back.</summary>
    internal void ResetRole()
    {
        plan = null;
        callback = null;
        teleportMission = null;
    }

    /// <summary>Switches the automatic battle on if the last travel had a callback; at most once per travel.</summary>
    internal void ResumeBattleAfterTravel()
    {
        if (CheckCallback()) SkillsOnPlayerManager.Instance.ChangeAIState(true, false);
    }

    static bool IsWithin(Vector3 pos, float distance) =>
        Player is { } player && (player.Pos - pos).Horizontal().Length() <= distance;

    static void Halt(Actor player)
    {
        player.ActStateControl?.ReportEndOfWalk();
        player.EnqueueCommand(new StopMotionCommand(0) { idlePos = player.Pos });
    }

    static void SendMoveAction(Actor player, Vector3 goal)
    {
        // A refused move would still pull a leaping player back to its start.
        if (player.ActStateControl?.IsInOrCanEnter(MoveState) == false) return;
        player.EnqueueCommand(new MoveMotionCommand(0) { basePos = player.Pos, deltaPos = goal - player.Pos });
    }

    static void DoWhenReachTarget(in JumpPointInfo info)
    {
        if (info.nodeType == ETriggerType.NPCBorn) DupDataManager.Instance.DealWhenNavToNPCTarget(info.nodeID);
        if (info.isRandom) PlayerIToAController.Instance.ReleaseJoystrick(false);
    }

    /// <summary>The player may stand elsewhere now. An approach would otherwise leave the automatic battle off.</summary>
    void OnReconnected(string command)
    {
        if (IsJumping) MissionFail();
    }

    void Start(JumpPointInfo info, BaseDelegate<bool>? onFinish)
    {
        SkillsOnPlayerManager.Instance.ChangeAIState(false, false);
        plan = info;
        callback = onFinish;
    }

    /// <summary>Starts the next phase.</summary>
    void CheckWhenNoRunning(JumpPointInfo info)
    {
        if (!MapTransfer.IsPlayerThere(info))
        {
            plan = info with { eventType = EeventType.ChangeDup, isRunning = true };
            MapTransfer.DoSendTransToServer(info.dupID, info.serverID, info.lineIndex);
            return;
        }
        if (!LevelManager.Instance.IsRunning || Player is not { ActData.IsDizzy: false } player) return;
        if (info.position.Near(Vector3.Zero) && !TravelGoal.TryResolve(ref info, player)) return;
        var hasStopped = info.eventType == EeventType.StopLastMotion;
        if (hasStopped) SendMoveAction(player, info.position);
        else Halt(player);
        plan = info with { eventType = hasStopped ? EeventType.MoveToTarget : EeventType.StopLastMotion, isRunning = true };
    }

    /// <summary>Waits for the current phase to end.</summary>
    void CheckWhenRunning(JumpPointInfo info)
    {
        if (info.dupID != CurrentMap)
        {
            if (info.eventType != EeventType.ChangeDup) MissionFail();
        }
        else if (info.eventType != EeventType.MoveToTarget)
        {
            plan = info with { isRunning = false };
        }
        // The server ignores the moves of a stunned player, so the walk resumes after the stun.
        else if (Player is { Trans: not null, ActData.IsDizzy: false } player)
        {
            if (TravelGoal.CheckIsReachTarget(info, player)) DoWhenAllFinish(info);
            else if (player.ActStateControl?.currentState != MoveState) ResumeWalk(player, info.position);
        }
    }

    /// <summary>Continues an interrupted walk. If the walk has led as near to the goal as possible, the travel fails.</summary>
    void ResumeWalk(Actor player, Vector3 goal)
    {
        if (player.NavAgent?.CanAdvance(goal) == false) MissionFail();
        else SendMoveAction(player, goal);
    }

    // Both ends drop the plan before the callback runs, because the callback may start the next travel.

    void DoWhenAllFinish(in JumpPointInfo info)
    {
        plan = null;
        DoWhenReachTarget(info);
        callback?.Invoke(true);
    }

    void MissionFail()
    {
        var onFinish = callback;
        plan = null;
        callback = null;
        onFinish?.Invoke(false);
    }

    /// <summary>After a refused teleport, the player would otherwise never report a move or a skill again.</summary>
    void AbandonTeleport()
    {
        Player?.IsTelePort = false;
        OnFinishTeleportActor(Player?.Pos ?? Vector3.Zero);
    }
}
