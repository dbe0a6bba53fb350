using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A marker that shows the time left and then disappears. The type id is its entity.</summary>
[ForScripts]
public sealed class CountDownActorData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet)
{
    public override EActorType ActorType => EActorType.CountDown;

    /// <summary>In seconds since 1970, on the server's clock.</summary>
    public int toDestroyTime { get; set; }

    public override void SetBaseInfo() => MoveSpeed = 10;

    public override void SetModelInfo() => UseEntityModel((uint)TypeID, DefaultSpeed, height: 3);
}
