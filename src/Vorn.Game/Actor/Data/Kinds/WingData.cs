using CusProtobuf;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The wings of an actor or of a bare scene object, such as a preview. The type id is their entity.</summary>
[ForScripts]
public sealed class WingData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet), ICompanionData
{
    public override EActorType ActorType => EActorType.Wing;

    public uint BelongID { get; set; }

    public SceneObject? BelongGo { get; set; }

    public override void SetBaseInfo() => MoveSpeed = 1;

    public override void SetModelInfo() => UseEntityModel((uint)TypeID, DefaultSpeed);
}
