/*
 * Looks up a baby's entity and base speed in its kid table row, then hands both to the model step.
 * SetBaseInfo has to run before SetModelInfo, which reads the two stored values and does no lookup
 * of its own.
 */
using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A player's baby. The type id is its row in the demon kid table.</summary>
[ForScripts]
public sealed class BabyData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet), ICompanionData
{
    float tempBaseSpeed;

    public override EActorType ActorType => EActorType.Baby;

    public uint BelongID { get; set; }

    public Actor? BelongActor => ActorManager.Instance.GetActorByUID(BelongID);

    public int BabyType { get; set; }

    public override void SetBaseInfo()
    {
        var model = DemonKidTable.getDemonKidEContUIntByID(TypeID, "model");
        var speed = DemonKidTable.getDemonKidEContUIntByID(TypeID, "speed");
        // A row that lacks either value changes neither field, so the entity and the speed always
        // come from the same row.
        if (model != 0 && speed != 0)
        {
            EntityID = model;
            tempBaseSpeed = speed;
        }
    }

    public override void SetModelInfo() => UseEntityModel(EntityID, tempBaseSpeed);
}
