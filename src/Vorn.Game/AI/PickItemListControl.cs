using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>Collects the drops that a single request picks up in a quick-pick map.</summary>
public sealed class PickItemListControl
{
    /// <summary>Seconds after the latest drop in which more may follow.</summary>
    const float GatherTime = 1;

    /// <summary>
    /// A uid stays until the server confirms its pick-up or removes the drop, so a refused one goes out again with the next list.
    /// </summary>
    readonly List<uint> uidsList = [];

    /// <summary>When the latest drop was added, in seconds of game time.</summary>
    float intervalTime;

    bool alreadySend;

    public static PickItemListControl Instance => Shared.Of<PickItemListControl>();

    internal bool HasUnsentList => uidsList.Count > 0 && !alreadySend;

    /// <summary>Any new drop lets the list be sent again, even a drop that the player may not pick up.</summary>
    public void AddCanPickItem(uint uid, OnLineItemData? onlineData)
    {
        alreadySend = false;
        if (onlineData?.IsItemCanBePickedByPlayer(isByAI: false) != (int)PickVerdict.Allowed) return;
        uidsList.Add(uid);
        intervalTime = App.Current.Clock.Time;
        NotificationManager.Instance.PostMessage(ENotificationInfo.AddItemActor, onlineData.ItemID);
    }

    public void RemovePickItem(uint uid)
    {
        if (uidsList.LastIndexOf(uid) is >= 0 and var index) uidsList.RemoveAt(index);
    }

    public void WaitSendPickItemReq()
    {
        if (HasUnsentList) SendPickItemReq();
    }

    public void SendPickItemReq()
    {
        var request = new PickUpListReq();
        request.uids.AddRange(uidsList);
        NetworkManager.Instance.Send(EProtocol.PickUpItemListReq, request);
        alreadySend = true;
    }

    /// <summary>Returns false while a quick-pick map is still waiting for further drops.</summary>
    public bool checkCanPickItem() =>
        !LevelManager.Instance.isInQuickPickMap || App.Current.Clock.Time - intervalTime > GatherTime;

    public void ClearData()
    {
        uidsList.Clear();
        alreadySend = false;
    }
}
