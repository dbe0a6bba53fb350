/*
 * Routes server messages to the actors they name, or posts their content as notices for the
 * interface. Property updates go into the actor's record, and pick-up answers go to the drop's
 * state control. The pick-up notice is posted even for a refused or unknown drop, so listeners
 * can't take it as proof of success. Wedding and effect messages name players by database id,
 * which FindPlayer turns into an actor.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Applies the server's messages about actors' properties, drops, the dungeon's counters and weddings.</summary>
static class WorldMessages
{
    /// <summary>Every other code counts as success.</summary>
    const int PickUpRefused = 101;

    static ActorManager Actors => ActorManager.Instance;

    static NotificationManager Bus => NotificationManager.Instance;

    public static void OnReceiveActorPropRsp(SyncActorPropRsp message)
    {
        // The client simulates a robot fight itself.
        if (LevelManager.Instance.IsRobotDuel) return;
        foreach (var update in message.updateList) Actors.GetActorByUID(update.uid)?.ActData.SetActorPropValue(update.props);
    }

    public static void OnReceivePickUpItemRsp(PickUpRsp message)
    {
        var drop = Actors.GetActorByUID(message.uid);
        // An unknown drop is reported as item 0, so the notice still carries one element.
        int[] items = [drop?.ActData.ItemID ?? 0];
        (drop?.ActStateControl as ItemStateControl)?.PlayerPickRsp(message.errCode != PickUpRefused);
        Bus.PostMessage(ENotificationInfo.PickUpItem, items);
    }

    public static void OnReceivePickUpItemListRsp(PickUpListRsp message)
    {
        var succeeded = message.errCode != PickUpRefused;
        // Positions match the uids in the message, and an unknown drop keeps its 0: three uids
        // with the second unknown give [item, 0, item].
        var items = new int[message.uids.Count];
        for (var i = 0; i < items.Length; i++)
        {
            if (Actors.GetActorByUID(message.uids[i]) is not { } drop) continue;
            items[i] = drop.ActData.ItemID;
            // A refused drop stays in the pick list; its state control is told of the refusal
            // below.
            if (succeeded) PickItemListControl.Instance.RemovePickItem(drop.GUID);
            (drop.ActStateControl as ItemStateControl)?.PlayerPickRsp(succeeded);
        }
        Bus.PostMessage(ENotificationInfo.PickUpItem, items);
    }

    public static void OnReceiveDupPropInitRsp(DupPropInitRsp message) => PostPlayCounts(message.prop);

    public static void OnReceiveDupPropUpdateRsp(DupPropUpdateRsp message) => PostPlayCounts(message.prop);

    public static void OnReceiveWeddingCheerAllRsp(WeddingCheerAllRsp message) =>
        FindPlayer(message.playerId)?.Bubble.Set(message.cheerId);

    public static void OnReceiveWeddingInfoRsp(GetWeddingInfoRsp message)
    {
        // Stored before the notice, so a listener that reads the manager sees the new information.
        StoryManager.Instance.StoryActorInfo = message.weddingInfo;
        Bus.PostMessage(ENotificationInfo.StoryOverHeadHead, message.weddingInfo);
    }

    public static void OnReceivePlaySpecialEffectRsp(PlaySpecialEffectRsp message) =>
        FindPlayer(message.playerId)?.OnChangeSceneFxState([message.effId]);

    static void PostPlayCounts(PDupProp? prop)
    {
        // A message without properties posts nothing, so the last posted count stands.
        if (prop != null) Bus.PostMessage(ENotificationInfo.DupPropCount, prop.playCount);
    }

    /// <summary>An absent id reads as 0, which would match any actor that is not a player.</summary>
    static Actor? FindPlayer(long playerId) => playerId == 0 ? null : Actors.GetActorByUID(Actors.GetActorIDByDBID(playerId));
}
