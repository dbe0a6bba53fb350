using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A player's second pet. The type id is its entity.</summary>
[ForScripts]
public sealed class Pet2Data(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet), ICompanionData
{
    public override EActorType ActorType => EActorType.Pet2;

    public uint BelongID { get; set; }

    public int FollowerType { get; set; }

    public override void SetModelInfo() => UseEntityModel((uint)TypeID, DefaultSpeed);
}
