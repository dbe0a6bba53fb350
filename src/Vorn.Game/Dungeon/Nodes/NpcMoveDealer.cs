namespace Vorn.Core;

/// <summary>Records of how NPCs move. The server switches an NPC to another record by activating that record's node.</summary>
public sealed class NpcMoveDealer : AbstractDupInfoDealer
{
    NPCMoveVO[]? npcMoveVOArray;

    public override void Init(CopyVOData copyVOData) => npcMoveVOArray = copyVOData.npcMoveVOArray;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.NPCMove;

    public override bool OnServerActiveNewNode(int nodeID, long timestamp)
    {
        if (nodeID == 0 || Find(nodeID) is not { } move) return false;
        ActiveNpcMoveByID(move, timestamp);
        return true;
    }

    /// <param name="id">Despite the method's name, the id of the NPC's born node.</param>
    /// <returns>The NPC's first record, or a record of zeros.</returns>
    public NPCMoveVO GetNPCMoveVoByTypeID(int id) => FirstNode(npcMoveVOArray, id, static move => move.npcBornId) ?? default;

    public void ActiveNpcMoveByID(NPCMoveVO record, long timestamp)
    {
        var npc = DupDataManager.Instance.GetNPCByNodeID(record.npcBornId);
        if (npc is { ActData.ActorType: EActorType.Npc, aiAgent: NPCAIAgent agent }) agent.ChangeNpcMove(record);
    }

    NPCMoveVO? Find(int id) => FirstNode(npcMoveVOArray, id, static move => move.id);
}
