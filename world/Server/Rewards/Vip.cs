using CusProtobuf;

namespace Vorn.Server;

/// <summary>Grants the first VIP level to roles of a certain level. Clients show it over their own character only.</summary>
static class Vip
{
    const int RequiredLevel = 5;

    /// <summary>Call after each map entry too: a client ignores the VIP level in its character's first description.</summary>
    public static void Announce(Player player)
    {
        if (player.Role.Level < RequiredLevel) return;
        var props = new PActorPropSet { playerProp = new() { freeVipLevel = 1 } };
        player.Outbox.Batch<SyncActorPropRsp>().updateList.Add(new PActorPropUpdate { uid = player.Uid, props = props });
    }
}
