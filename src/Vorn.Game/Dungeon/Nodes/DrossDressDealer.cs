namespace Vorn.Core;

/// <summary>An activated node puts a costume on the player, or takes it off.</summary>
public sealed class DrossDressDealer : AbstractDupInfoDealer // sic
{
    CrossDressVO[]? crossDressVOArray;

    public override void Init(CopyVOData copyVOData) => crossDressVOArray = copyVOData.crossDressVOArray;

    /// <summary>Callers know these nodes as stories, not as <see cref="ETriggerType.CrossDress"/>.</summary>
    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.Story;

    public override bool OnServerActiveNewNode(int nodeID, long timestamp)
    {
        if (Find(nodeID) is not { id: not 0 } costume) return false;
        ActiveStoryByID(costume, timestamp);
        return true;
    }

    public void ActiveStoryByID(CrossDressVO record, long timestamp)
    {
        if (ActorManager.Instance.Player is not { } player) return;
        player.CrossDressId = record.crossDressId;
        if (record.crossDressId == 0) player.TransCrossDresBack();
        else player.StartCrossDress();
    }

    CrossDressVO? Find(int id) => FirstNode(crossDressVOArray, id, static costume => costume.id);
}
