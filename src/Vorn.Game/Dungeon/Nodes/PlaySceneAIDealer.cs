namespace Vorn.Core;

/// <summary>An activated node makes a scripted character play its story. A character built later starts open.</summary>
public sealed class PlaySceneAIDealer : AbstractDupInfoDealer
{
    /// <summary>The first activated record for each character's node id.</summary>
    readonly Dictionary<int, PlaySceneAIVO> playSceneAIDic = [];

    PlaySceneAIVO[]? playSceneAIVOArray;

    public override void Init(CopyVOData copyVOData)
    {
        playSceneAIVOArray = copyVOData.playSceneAIVOArray;
        playSceneAIDic.Clear();
    }

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.PlaySceneAI;

    public override bool OnServerActiveNewNode(int nodeID, long timestamp)
    {
        if (Find(nodeID) is not { id: not 0 } record) return false;
        playSceneAIDic.TryAdd(record.sceneAINodeID, record);
        ActivePlaySceneAIVOByID(record, timestamp);
        return true;
    }

    /// <param name="id">The character's node.</param>
    public ESceneAIState GetSceneAIState(int id) => playSceneAIDic.ContainsKey(id) ? ESceneAIState.Open : ESceneAIState.Lock;

    public void ActivePlaySceneAIVOByID(PlaySceneAIVO record, long timestamp)
    {
        var character = ActorManager.Instance.GetSceneAIByType(record.sceneAINodeID);
        (character?.aiAgent as SceneAIAgent)?.PlaySceneAI(ESceneAIState.Play);
    }

    PlaySceneAIVO? Find(int id) => FirstNode(playSceneAIVOArray, id, static node => node.id);
}
