using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A player's hero. Heroes never get a model.</summary>
[ForScripts]
public sealed class OnLineHeroData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet)
{
    public override EActorType ActorType => EActorType.Hero;

    /// <summary>Stored for the scripts.</summary>
    public CharactorBaseInfoECont? charactorBaseInfo { get; set; } // sic

    public override void SetBaseInfo()
    {
        RushSpeed = Career.RushSpeedOf(this);
        EntityID = Career.EntityOf(this);
    }

    public override void SetModelInfo() => UseModel(Career.ModelOf(this));
}
