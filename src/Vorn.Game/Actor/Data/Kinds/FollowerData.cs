/*
 * Reads a follower's entity and speed from its stage row in SetBaseInfo and keeps them for
 * SetModelInfo, which has to run afterwards because it only passes on the stored values.
 */
using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A player's follower. The type id is its stage.</summary>
[ForScripts]
public sealed class FollowerData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet), ICompanionData
{
    float tempBaseSpeed;

    public override EActorType ActorType => EActorType.Follower;

    public uint BelongID { get; set; }

    public int FollowerType { get; set; }

    public override void SetBaseInfo()
    {
        // Without stage data both fields keep what they held before.
        if (!FollowerTable.IsContainFollowerStageData()) return;
        EntityID = FollowerTable.GetFollowerStageUIntByID(TypeID, "entityID");
        tempBaseSpeed = FollowerTable.GetFollowerStageUIntByID(TypeID, "speed");
    }

    public override void SetModelInfo() => UseEntityModel(EntityID, tempBaseSpeed);
}
