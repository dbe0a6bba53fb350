using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Throws a dropped item in an arc to its landing point, and requests its pick-up when the player stands there.
/// </summary>
public sealed class ItemStateControl : ActorStateControl
{
    /// <summary>Metres on the ground plane.</summary>
    internal const float pickDis = 0.5f;

    /// <summary>The arc's duration in seconds, and its initial upward speed in metres per second.</summary>
    const float maxTime = 0.4f, VSpeed = 6;

    /// <summary>A warning is shown again only after the player has been this many metres away.</summary>
    const float showWarningTextDis = 2;

    const int BagFullText = 7007, NotYoursText = 7026;

    Actor? itemActor;
    Vector3 startPos;
    bool isDropping;
    bool isWarningTextShow;

    /// <summary>Seconds into the arc.</summary>
    float passTime;

    /// <summary>Seconds for which the item has lain in a quick-pick map.</summary>
    float quickPickDeltaTime;

    /// <summary>The landing point.</summary>
    public Vector3 TargetPos { get; private set; }

    /// <summary>Starts the arc from the actor that dropped the item, if that actor is in view.</summary>
    public void ItemBorn(Actor dropItem)
    {
        ItemStatic(dropItem);
        if (ActorManager.Instance.GetActorByUID(dropItem.ActData.DroperUid) is { } dropper) dropItem.Pos = dropper.Pos;
        isDropping = true;
        passTime = 0;
        startPos = dropItem.Pos;
    }

    public void ItemStatic(Actor dropItem)
    {
        itemActor = dropItem;
        isDropping = false;
        TargetPos = dropItem.Pos;
        dropItem.ActData.isPick = false;
    }

    /// <param name="ignoreDis">Has an effect only during automatic battle.</param>
    /// <returns>Whether the item is picked up, now or by the automatic battle's list request.</returns>
    public bool TryPick(bool isPetPick, bool ignoreDis)
    {
        if (itemActor?.ActData is not OnLineItemData { isPick: false } item) return false;
        if (ActorManager.Instance.Player is not { } player) return false;
        var byAI = StaticModuleFunc.IsAIActive();
        var isRemote = ignoreDis && byAI;
        if (!isRemote && (TargetPos - player.Pos).Horizontal().Length() is >= pickDis and var distance)
        {
            if (distance > showWarningTextDis) isWarningTextShow = false;
            return false;
        }
        var verdict = (PickVerdict)item.IsItemCanBePickedByPlayer(byAI);
        if (verdict == PickVerdict.Allowed && (isPetPick || !isRemote)) PickedItem(itemActor);
        else if (verdict == PickVerdict.BagFull) WarnOnce(BagFullText);
        else if (verdict == PickVerdict.OwnedByOthers && !byAI) WarnOnce(NotYoursText);
        return verdict == PickVerdict.Allowed;
    }

    /// <summary>Does nothing: an item is requested only once, and it disappears when the server removes it.</summary>
    public void PlayerPickRsp(bool pickUpSucceed) { }

    protected override void OnUpdate()
    {
        if (itemActor == null) return;
        var isQuickPick = LevelManager.Instance.isInQuickPickMap;
        if (isDropping) Fly(itemActor);
        else if (isQuickPick && quickPickDeltaTime < ConstTable.QuickPickDelayTime) quickPickDeltaTime += App.Clock.Delta;
        else TryPick(isPetPick: false, ignoreDis: isQuickPick);
    }

    static void PickedItem(Actor item)
    {
        item.ActData.isPick = true;
        NetworkManager.Instance.Send(EProtocol.PickUpItemReq, new PickUpReq { uid = item.GUID });
    }

    void Fly(Actor item)
    {
        if (passTime >= maxTime)
        {
            isDropping = false;
            item.Pos = TargetPos;
            return;
        }
        var progress = passTime / maxTime;
        var fall = (VSpeed * maxTime) - (TargetPos.Y - startPos.Y);
        var height = startPos.Y + (VSpeed * passTime) - (fall * progress * progress);
        item.Pos = Vector3.Lerp(startPos, TargetPos, progress) with { Y = height };
        passTime += App.Clock.Delta;
    }

    void WarnOnce(int textId)
    {
        if (!isWarningTextShow) WarningTextManager.Instance.Show(textId);
        isWarningTextShow = true;
    }
}
