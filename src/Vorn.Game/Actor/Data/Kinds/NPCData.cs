/*
 * Fills an NPC's record from its table row, with the type id as the key of each Cell lookup.
 * SetBaseInfo keeps the row's entity in npcEntity because SetModelInfo needs that raw id, while
 * EntityID holds what EntityTable returns for it.
 */
using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

[ForScripts]
public sealed class NPCData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet)
{
    uint npcEntity;

    public override EActorType ActorType => EActorType.Npc;

    public uint npcID { get; set; }

    public bool CanRotate { get; set; }

    public override void SetBaseInfo()
    {
        npcID = Cell("id");
        npcEntity = Cell("entityId");
        EntityID = EntityTable.GetEntityID(npcEntity);
        ReadName();
        CanRotate = Cell("movability") == 1;
        gotWeapons = false;
        // A cell of 0 means no belongings, and then no prop is set.
        if (Cell("belongings") is not 0 and var belongings) SetPropOnActor(belongings);
    }

    public override void SetModelInfo() => UseEntityModel(npcEntity);

    internal override void ReadName() => NickName = TextTable.GetTextByID((int)Cell("txt"));

    uint Cell(string column) => NPCTable.GetNpcEContUIntByID(TypeID, column);
}
