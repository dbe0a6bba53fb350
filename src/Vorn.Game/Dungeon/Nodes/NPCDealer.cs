using System.Globalization;
using System.Numerics;
using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Creates the map's NPCs, which the server does not send, as far as tasks and the map line allow.</summary>
public sealed class NPCDealer : AbstractDupInfoDealer
{
    readonly BusHandlers busHandlers;
    NPCBornVO[]? npcArray;

    public NPCDealer() => busHandlers = new BusHandlers { Commands = [(NoticeCommand.UPDATE_LINE_INDEX, UpdateLineIndex)] };

    /// <summary>The first born node of each NPC type. Filled by <see cref="Prepare"/>.</summary>
    public Dictionary<int, NPCBornVO> NpcDic { get; } = [];

    static ActorManager Actors => ActorManager.Instance;

    public override void Init(CopyVOData copyVOData)
    {
        npcArray = copyVOData.npcBornArray;
        NpcDic.Clear();
        busHandlers.Register();
    }

    public override void Prepare()
    {
        foreach (var node in npcArray ?? []) NpcDic.TryAdd(node.npcTypeID, node);
        CreateAllowedNPCs();
    }

    /// <summary>The NPC actors are destroyed with all other actors.</summary>
    public override void Destroy()
    {
        // A task update between two maps must not bring this map's NPCs back.
        NpcDic.Clear();
        busHandlers.Remove();
    }

    public override Vector3 GetPointByID(int id) => Find(id)?.position ?? Vector3.Zero;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.NPCBorn;

    public int GetNodeIdByNpcType(int typeID) => NpcDic.GetValueOrDefault(typeID).id;

    public int GetNPCTypeIDByNodeID(int id) => Find(id)?.npcTypeID ?? 0;

    /// <summary>Creates the NPC of a type at its born node, or keeps the NPC that already exists.</summary>
    public void CreateNPCFL(int typeID)
    {
        if (!NpcDic.TryGetValue(typeID, out var node)) return;
        if (Actors.GetNPCByNPCType(typeID) is { } existing)
        {
            Actors.RemoveUnusedMark(existing);
            return;
        }
        var props = new PActorPropSet { monsterProp = new PMonsterProp { monsterId = typeID } };
        Actors.CreateNPCFL(ActorUIDCreator.GetNPCID(), props, node.position, node.npcFaceAngle);
    }

    /// <summary>Whether the NPC exists on the current line. Its row lists lines as "[1,3]"; no text means all lines.</summary>
    public bool IsInTrueDupLine(int typeID)
    {
        if (!NPCTable.ContainData(typeID)) return false;
        var lines = NPCTable.GetNpcEContStringByID(typeID, "lineExist");
        if (lines.Length == 0) return true;
        var current = DupDataManager.Instance.GetDupLine();
        return Array.Exists(lines.JsonSimpleDecode() ?? [],
            piece => int.TryParse(piece, CultureInfo.InvariantCulture, out var line) && line == current);
    }

    /// <summary>Removes the NPCs that the new line lacks. Its own NPCs appear with the next map or task update.</summary>
    public void UpdateLineIndex(string name)
    {
        var npcs = Actors.GetActorsByType(EActorType.Npc);
        for (var i = npcs.Count - 1; i >= 0; i--)
        {
            if (!IsInTrueDupLine(npcs[i].ActData.TypeID)) Actors.DestroyActor(npcs[i]);
        }
    }

    /// <summary>Creates the missing NPCs that the player's tasks and the current line allow.</summary>
    internal void CreateAllowedNPCs()
    {
        foreach (var type in NpcDic.Keys)
        {
            if (TaskManager.Instance.IsTaskPass((uint)type) && IsInTrueDupLine(type)) CreateNPCFL(type);
        }
    }

    NPCBornVO? Find(int id) => FirstNode(npcArray, id, static node => node.id);
}
