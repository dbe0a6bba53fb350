using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Creates the map's scripted characters, unknown to the server. A character's type id is its node id.</summary>
public sealed class SceneAIDealer : AbstractDupInfoDealer
{
    /// <summary>The first record of each node id. Filled by <see cref="Prepare"/>.</summary>
    readonly Dictionary<int, SceneAIVO> sceneAIDic = [];

    SceneAIVO[]? sceneAIArray;

    public override void Init(CopyVOData copyVOData)
    {
        sceneAIArray = copyVOData.sceneAIVOArray;
        sceneAIDic.Clear();
    }

    public override void Prepare()
    {
        foreach (var record in sceneAIArray ?? [])
        {
            sceneAIDic.TryAdd(record.id, record);
            CreateSceneAI(record);
        }
    }

    public override Vector3 GetPointByID(int id) => Find(id)?.position ?? Vector3.Zero;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.SceneAI;

    public int GetAIIdByNodeId(int id) => sceneAIDic.GetValueOrDefault(id).aiID;

    /// <summary>Keeps a character that exists: re-entering the map has marked it as unused, like all actors.</summary>
    public void CreateSceneAI(SceneAIVO record)
    {
        if (!sceneAIDic.TryGetValue(record.id, out var stored)) return;
        var actors = ActorManager.Instance;
        if (actors.GetSceneAIByType(record.id) is { } existing)
        {
            actors.RemoveUnusedMark(existing);
            return;
        }
        var props = new PActorPropSet { monsterProp = new PMonsterProp { monsterId = record.id } };
        actors.CreateSceneAI(ActorUIDCreator.GetSceneAIID(), props, stored.position, angle: 0);
    }

    SceneAIVO? Find(int id) => FirstNode(sceneAIArray, id, static node => node.id);
}
