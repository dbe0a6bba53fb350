using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A scripted figure of a dungeon. The type id is the node that places it.</summary>
[ForScripts]
public sealed class SceneAIData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet)
{
    public override EActorType ActorType => EActorType.SceneAI;

    public bool CanRotate { get; set; }

    public override void SetBaseInfo()
    {
        if (SceneAITable.GetSceneAIConfigByID(DupDataManager.Instance.GetSceneAIID(TypeID)) is not { } row) return;
        EntityID = row.entiyId;
        CanRotate = true;
        gotWeapons = false;
    }

    public override void SetModelInfo() => UseEntityModel(EntityID);
}
