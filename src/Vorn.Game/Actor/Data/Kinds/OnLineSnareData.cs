using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A trap. Its model metrics stay 0 unless a script calls <see cref="SetModelInfo"/>.</summary>
[ForScripts]
public sealed class OnLineSnareData : ActorData
{
    public OnLineSnareData(uint uid, PActorPropSet? actorSet)
    {
        GUID = uid;
        SetActorProp(actorSet);
    }

    public override EActorType ActorType => EActorType.Snare;

    public override void SetModelInfo() => UseEntityModel((uint)snareID);
}
