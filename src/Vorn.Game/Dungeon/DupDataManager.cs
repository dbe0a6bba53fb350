using System.Numerics;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// Owns the node dealers, which serve every map in turn. It passes the server's node events to them, and serves queries about
/// the current map's nodes.
/// </summary>
public sealed class DupDataManager
{
    const string LineCounter = "lineIndex";

    readonly AbstractDupInfoDealer[] infoDealerArray;
    readonly MessageHandlers handlers;
    readonly BusHandlers busHandlers;

    // Scripts own these two: a map change keeps them.
    readonly Dictionary<string, int> dupPlayCount = [];
    readonly Dictionary<int, (string Camp, string Server)> campNameDic = [];

    public DupDataManager() : this(NodeDealers.CreateAll()) { }

    internal DupDataManager(AbstractDupInfoDealer[] dealers)
    {
        infoDealerArray = dealers;
        handlers = new MessageHandlers(
            (EProtocol.DupActiveNodeRsp, OnServerActiveNewNode),
            (EProtocol.DupFinishNodeRsp, OnServerFinishNewNode),
            (EProtocol.UpdateAllRmActiveNodeRsp, OnUpdateAllRmActiveNodeRsp));
        busHandlers = new BusHandlers { Messages = [(ENotificationInfo.aiNode, OnServerSendNodeInfo)] };
    }

    public static DupDataManager Instance => Shared.Of<DupDataManager>();

    /// <summary>The nodes of the map loaded last.</summary>
    public CopyVOData? copyVOData { get; private set; }

    // The stages of a stay on a map.

    public void Init(CopyVOData cvd)
    {
        handlers.Register();
        busHandlers.Register();
        copyVOData = cvd;
        foreach (var dealer in infoDealerArray) dealer.Init(cvd);
        NotificationManager.Instance.PostCommand(NoticeCommand.DUP_POINT_INIT);
    }

    public void WaitForStart()
    {
        foreach (var dealer in infoDealerArray) dealer.Prepare();
    }

    public void ReallyStart()
    {
        foreach (var dealer in infoDealerArray) dealer.ReallyStart();
    }

    public void Update()
    {
        foreach (var dealer in infoDealerArray) dealer.Update();
    }

    public void Destroy()
    {
        foreach (var dealer in infoDealerArray) dealer.Destroy();
        handlers.Remove();
        busHandlers.Remove();
    }

    // Node events. Most node kinds run on the server only, so an event that no dealer claims is normal.

    [MethodImpl(CodePatch.Replaceable)]
    public void OnServerActiveNewNode(int protoID, byte[] data)
    {
        var message = ProtobufTool.PDeserialize<DupActiveNodeRsp>(data);
        Activate(message.nodeId, message.timestamp);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnServerFinishNewNode(int protoID, byte[] data) =>
        Finish(ProtobufTool.PDeserialize<DupFinishNodeRsp>(data).nodeId);

    [MethodImpl(CodePatch.Replaceable)]
    public void OnUpdateAllRmActiveNodeRsp(int protoID, byte[] data)
    {
        foreach (var nodeId in ProtobufTool.PDeserialize<UpdateAllRmActiveNodeRsp>(data).nodeId) Finish(nodeId);
    }

    /// <summary>A script activates a node. Lua numbers arrive as doubles.</summary>
    public void OnServerSendNodeInfo(int id, object? argument)
    {
        if (argument is double number && double.IsFinite(number)) Activate((int)number, 0);
    }

    public void SendDupFinishNodeReq(int nodeId) =>
        NetworkManager.Instance.Send(EProtocol.DupFinishNodeReq, new DupFinishNodeReq { nodeId = nodeId });

    // Queries.

    /// <summary>Returns zero for an unknown node, so no node may be placed at the origin.</summary>
    public Vector3 GetPosByID(int id)
    {
        foreach (var dealer in infoDealerArray)
        {
            var pos = dealer.GetPointByID(id);
            if (!pos.Near(Vector3.Zero)) return pos;
        }
        return Vector3.Zero;
    }

    public ETriggerType GetNodeTypeByNodeID(int id)
    {
        foreach (var dealer in infoDealerArray)
        {
            if (dealer.GetNodeTypeByID(id) is not ETriggerType.None and var type) return type;
        }
        return ETriggerType.None;
    }

    /// <summary>The facing of a virtual point, in degrees.</summary>
    public float GetAngleById(int id) => Find<VirtualPointDealer>()?.GetPointFaceAngle(id) ?? 0;

    public List<Vector3>? GetAllTransferPoint() => Find<TransferOutDealer>()?.GetAllTransferPoints();

    /// <summary>Whether the actor stands in a safe area.</summary>
    public bool CheckIfIsInRange(Actor actor) => Find<SafeAeraDealer>()?.CheckIfIsInRange(actor) ?? false;

    /// <summary>Shortens a move from <paramref name="curPos"/> to <paramref name="pos"/> at the first raised wall.</summary>
    public Vector3 CheckBlockWallClampPos(Vector3 curPos, Vector3 pos) =>
        Find<BlockWallDealer>()?.GetPosInClampAera(curPos, pos) ?? pos;

    public int CheckIfSameSide(Vector3 curPos) => Find<SameSideDealer>()?.CheckIfSameSide(curPos) ?? -1;

    public int GetSnareTypeId(int nodeId) => Find<SnareDealer>()?.GetTypeByNodeId(nodeId) ?? 0;

    public Vector2 GetSnareDir(int nodeId) => Find<SnareDealer>()?.GetDirByNodeId(nodeId) ?? Vector2.UnitX;

    public int GetSceneAIID(int id) => Find<SceneAIDealer>()?.GetAIIdByNodeId(id) ?? 0;

    public ESceneAIState GetSceneAIState(int id) => Find<PlaySceneAIDealer>()?.GetSceneAIState(id) ?? ESceneAIState.Lock;

    // NPCs.

    public NPCDealer? GetNPCDealer() => Find<NPCDealer>();

    public int GetNPCNodeIdByTypeID(int typeID) => GetNPCDealer()?.GetNodeIdByNpcType(typeID) ?? 0;

    public int GetNPCTypeID(int id) => GetNPCDealer()?.GetNPCTypeIDByNodeID(id) ?? 0;

    public Actor? GetNPCByNodeID(int nodeID) => ActorManager.Instance.GetNPCByNPCType(GetNPCTypeID(nodeID));

    /// <summary>Returns the NPC's first move record, or a record that leaves the NPC standing.</summary>
    public NPCMoveVO GetNPCMoveVo(int typeId)
    {
        var nodeId = GetNPCNodeIdByTypeID(typeId);
        return Find<NpcMoveDealer>()?.GetNPCMoveVoByTypeID(nodeId) is { npcBornId: not 0 } move
            ? move
            : new NPCMoveVO { npcBornId = nodeId };
    }

    /// <summary>Turns a stationary NPC toward the player, who has just travelled to it.</summary>
    public void DealWhenNavToNPCTarget(int nodeID)
    {
        if (GetNPCByNodeID(nodeID) is not { Trans: not null } npc || ActorManager.Instance.Player is not { } player) return;
        if (NPCTable.GetNpcEContUIntByID(npc.ActData.TypeID, "movability") == 0) npc.TurnTo(player.Pos);
    }

    // State that scripts set.

    public void ResetPlayCount() => dupPlayCount.Clear();

    public void SetPlayCount(string key, int value) => dupPlayCount[key] = value;

    public int GetPlayCount(string key) => dupPlayCount.GetValueOrDefault(key);

    /// <summary>The line (parallel copy) of the map that the player is on.</summary>
    public int GetDupLine() => GetPlayCount(LineCounter);

    /// <summary>Replaces all camp names. The first entry of an id wins; a name missing from a shorter array is empty.</summary>
    public void SetCampName(int[] ids, string[] campName, string[] serverName)
    {
        campNameDic.Clear();
        for (var i = 0; i < ids.Length; i++)
        {
            campNameDic.TryAdd(ids[i], (campName.ElementAtOrDefault(i) ?? "", serverName.ElementAtOrDefault(i) ?? ""));
        }
    }

    public string GetCampName(int campId) => campNameDic.TryGetValue(campId, out var names) ? names.Camp : "";

    public string GetCampServerName(int campId) => campNameDic.TryGetValue(campId, out var names) ? names.Server : "";

    internal T? Find<T>() where T : AbstractDupInfoDealer
    {
        foreach (var dealer in infoDealerArray)
        {
            if (dealer is T found) return found;
        }
        return null;
    }

    void Activate(int nodeId, long timestamp)
    {
        foreach (var dealer in infoDealerArray)
        {
            if (dealer.OnServerActiveNewNode(nodeId, timestamp)) return;
        }
    }

    void Finish(int nodeId)
    {
        foreach (var dealer in infoDealerArray)
        {
            if (dealer.OnServerFinishNode(nodeId)) return;
        }
    }
}
