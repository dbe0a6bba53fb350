using CusProtobuf;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The mount of an actor or of a bare scene object. The type id is its entity.</summary>
[ForScripts]
public sealed class MountData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet), ICompanionData
{
    public override EActorType ActorType => EActorType.Mount;

    public uint BelongID { get; set; }

    public SceneObject? BelongGo { get; set; }

    public override void SetBaseInfo() => MoveSpeed = 10;

    public override void SetModelInfo() => UseEntityModel((uint)TypeID, DefaultSpeed);
}
