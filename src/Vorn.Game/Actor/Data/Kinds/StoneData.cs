using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The statue of a guild leader. The type id is the leader's career.</summary>
[ForScripts]
public sealed class StoneData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet)
{
    /// <summary>The constant that lists a model row for each career.</summary>
    const int ModelsConstant = 50208;

    public override EActorType ActorType => EActorType.Stone;

    public bool CanRotate { get; set; }

    public override void SetBaseInfo() => EntityID = (uint)TypeID;

    public override void SetModelInfo() => UseModelOrDefault(GetModelInfo());

    ModelInfoECont? GetModelInfo()
    {
        var models = ConstText.Ids(ModelsConstant);
        return TypeID >= 1 && TypeID <= models.Count ? MonsterTable.GetModelInfoByID((uint)models[TypeID - 1]) : null;
    }
}
