using CusProtobuf;

namespace Vorn.World.Tests;

/// <summary>A client whose role owns every look item, and uses them through the server like the bag does.</summary>
sealed class Wardrobe
{
    public const int GinkgoRobe = 6001, NightRobe = 6002, ShimmerRobe = 6003, StrawHat = 6011, LotusCrown = 6012;
    public const int Daggers = 6021, JadeBlade = 6022, CraneWings = 6031, PhoenixWings = 6032, Deer = 6041;
    public const int FoxMask = 6051, Costume = 6052, Petals = 6061, Ornament = 1003, Medal = 6063, Title = 6071, Honor = 6072;

    readonly GameClient client;
    readonly Dictionary<int, int> uids;

    public Wardrobe(GameClient client)
    {
        this.client = client;
        client.Await<CreatePackItemRsp>(() => Say("/looks"));
        // Only a returning client is sent its whole bag.
        var bag = client.Await<BagInitRsp>(() => client.CutAndReconnect());
        uids = bag.packItemList.ToDictionary(static item => item.itemId, static item => item.uid);
    }

    /// <summary>All items that can be worn, apart from those that a new role has in any world.</summary>
    public IEnumerable<int> Looks => uids.Keys.Where(static item => item > 6000);

    public void Say(string text) => client.Send(new ChannelChatReq { channelType = 2, content = new() { text = text } });

    /// <summary>Puts each item on or takes it off, without waiting.</summary>
    public void Use(params int[] items)
    {
        foreach (var item in items) client.Send(new UseItemReq { itemUid = uids[item], itemNum = 1 });
    }
}
