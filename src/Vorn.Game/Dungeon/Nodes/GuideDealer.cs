/*
 * Looks an activated node up among the stored guide records and starts the guideType of the match
 * in GuideLogicManager.
 */
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Passes the guide nodes that the server activates on to the tutorial.</summary>
public sealed class GuideDealer : AbstractDupInfoDealer
{
    ShowGuideVO[]? guideArray;

    public override void Init(CopyVOData copyVOData) => guideArray = copyVOData.showGuideVOArray;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.ShowGuide;

    public override bool OnServerActiveNewNode(int nodeID, long timestamp)
    {
        // False leaves the node to the next dealer; a record whose id is 0 is never claimed.
        if (Find(nodeID) is not { id: not 0 } guide) return false;
        CustomDebug.Log("显示引导");
        GuideLogicManager.Instance.StartNode(guide.guideType);
        return true;
    }

    ShowGuideVO? Find(int id) => FirstNode(guideArray, id, static guide => guide.id);
}
