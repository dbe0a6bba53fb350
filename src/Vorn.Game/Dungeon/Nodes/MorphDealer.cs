namespace Vorn.Core;

/// <summary>Reports activated morph nodes to the scripts, which start the morph. Only the way back is handled here.</summary>
public sealed class MorphDealer : AbstractDupInfoDealer
{
    MorphVO[]? morphVOArray;

    public override void Init(CopyVOData copyVOData) => morphVOArray = copyVOData.morphVOArray;

    /// <summary>Callers know these nodes as stories, not as <see cref="ETriggerType.Morph"/>.</summary>
    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.Story;

    public override bool OnServerActiveNewNode(int nodeID, long timestamp)
    {
        if (Find(nodeID) is not { id: not 0 } morph) return false;
        ActiveStoryByID(morph, timestamp);
        return true;
    }

    public void ActiveStoryByID(MorphVO record, long timestamp)
    {
        if (record.morphId == 0)
        {
            if (ActorManager.Instance.Player is not { } player) return;
            player.TransBack();
        }
        NotificationManager.Instance.PostMessage(ENotificationInfo.DupMorph, record);
    }

    MorphVO? Find(int id) => FirstNode(morphVOArray, id, static morph => morph.id);
}
