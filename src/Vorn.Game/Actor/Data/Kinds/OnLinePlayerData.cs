using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A player or a summon. It is filled after registration, so that the handlers of its messages find the actor.</summary>
[ForScripts]
public sealed class OnLinePlayerData : ActorData
{
    public OnLinePlayerData(uint guid) => GUID = guid;

    public override EActorType ActorType => EActorType.OnLinePlayer;

    /// <summary>The career's table row.</summary>
    public CharactorBaseInfoECont? charBaseInfo => ActorTable.FindCareer(TypeID);

    public void Init(PActorPropSet? pActorPropSet)
    {
        SetActorProp(pActorPropSet);
        ReadTables();
    }

    public override void SetBaseInfo()
    {
        RushSpeed = Career.RushSpeedOf(this);
        EntityID = Career.EntityOf(this);
    }

    public override void SetModelInfo() => UseModel(Career.ModelOf(this));

    /// <summary>Updates the entity id after a change of career or sex, and returns whether it changed.</summary>
    public bool CheckIfEntityIDChange()
    {
        var before = EntityID;
        EntityID = Career.EntityOf(this);
        return EntityID != before;
    }
}
