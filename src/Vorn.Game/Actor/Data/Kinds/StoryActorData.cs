using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A figure in a cut-scene. The type id is its entity.</summary>
[ForScripts]
public sealed class StoryActorData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet)
{
    public override EActorType ActorType => EActorType.Story;

    public override void SetBaseInfo() => MoveSpeed = 10;

    public override void SetModelInfo() => UseEntityModel((uint)TypeID, DefaultSpeed);
}
