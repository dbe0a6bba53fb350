using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The figure that a player escorts. The type id is its entity.</summary>
[ForScripts]
public sealed class EscortData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet), ICompanionData
{
    public override EActorType ActorType => EActorType.Escort;

    public uint BelongID { get; set; }

    public int EscortType { get; set; }

    public override void SetBaseInfo() => EntityID = (uint)TypeID;

    public override void SetModelInfo() => UseEntityModel(EntityID, DefaultSpeed);
}
