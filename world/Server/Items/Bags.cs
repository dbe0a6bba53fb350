/*
 * Handles inventory requests by deriving a new immutable Bag from the stored one and handing it to
 * Change, which the gift methods use as well. Bag operations return null when they refuse, and
 * Change turns that null into an error code without touching the table. Otherwise it stores the
 * bag and queues the messages that tell the client what differs. Clients get the whole bag on
 * entering or resuming, and only differences after that.
 */
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Handles inventory requests. Item and coin updates are always sent before the request's response.</summary>
sealed class Bags
{
    const int Coins = 1;
    /// <summary>
    /// Sent as the creation type of each new stack, whether it comes from a gift or from a split.
    /// </summary>
    const int Bought = 1;

    readonly Database database;
    readonly Table<Bag> bags;
    readonly LookBook looks;
    readonly BagRules rules;
    /// <summary>
    /// Stands in for the bag of a role that has no stored row. Roles can share it because bags are
    /// immutable; a role gets its own row on its first change.
    /// </summary>
    readonly Bag initial;

    public Bags(
        Routes routes, Database database, Roles roles, Entrance entrance, Sessions sessions, LookBook looks, BagRules rules)
    {
        this.database = database;
        this.looks = looks;
        this.rules = rules;
        // Put returns null when no slot is free. Bag.Initial fills 8 of its 30 slots, so at most
        // 22 looks may be marked as starting ones.
        initial = looks.Items.Where(static item => item.Start).Aggregate(Bag.Initial, static (bag, item) => bag.Put(item.Id, 1)!);
        bags = roles.OpenTable<Bag>("bags");
        entrance.Entered += SendBag;
        sessions.Resumed += SendBag;
        routes.On<UseItemReq>(Use);
        routes.On<SellItemReq>((player, message) =>
        {
            var after = BagOf(player).Sell(message.itemUid, message.itemNum, rules);
            player.Send(new SellItemRsp { errCode = Change(player, after) });
        });
        routes.On<BatchSellItemReq>(Sell);
        // Splitting 10 off a stack of 30 leaves 20 under the old uid and puts 10 in a new stack.
        // Splitting off the whole stack is refused, as is splitting without a free slot.
        routes.On<SplitItemReq>((player, message) =>
            player.Send(new SplitItemRsp { errCode = Change(player, BagOf(player).Split(message.uid, message.num)) }));
        routes.On<SortBagReq>((Player player, SortBagReq _) =>
            player.Send(new SortBagRsp { errCode = Change(player, BagOf(player).Sort(rules)) }));
        routes.On<OpenBagSlotReq>((player, message) =>
        {
            var error = Change(player, BagOf(player).UnlockSlots(message.num, rules));
            // The slots are read again after the change, so the response carries the new total, or
            // the old one after a refusal.
            player.Send(new OpenBagSlotRsp { errCode = error, openSlotNum = BagOf(player).Slots });
        });
    }

    /// <summary>Raised when a player has put an item on, or has taken off or sold a worn one.</summary>
    public event Action<Player>? WornChanged;

    /// <summary>Gives the player an item's buff, or returns false if that would have no effect now.</summary>
    public Func<Player, int, bool> TryBuff { get; set; } = static (_, _) => false;

    public int[] WornBy(Role role) => (bags.Find(role.Id) ?? initial).WornKinds();

    /// <summary>Gives one of each look item that the player lacks, and the slots for them, as far as a bag can grow.</summary>
    public void GiveAllLooks(Player player)
    {
        var bag = BagOf(player);
        var missing = looks.Items.Select(static item => item.Id).Except(bag.Items.Select(static item => item.Kind)).ToList();
        // With 30 slots and 5 missing looks the bag grows to 35, even if some slots were free,
        // unless MaxSlots is lower.
        bag = bag with { Slots = Math.Min(bag.Slots + missing.Count, rules.MaxSlots) };
        // A look that no longer fits is skipped, which keeps the bag built so far.
        Change(player, missing.Aggregate(bag, static (fuller, kind) => fuller.Put(kind, 1) ?? fuller));
        // SendChanges covers only items and coins, so the slot count needs its own message.
        player.Send(new OpenBagSlotRsp { openSlotNum = bag.Slots });
    }

    /// <summary>Puts as many of the gifts into the player's bag as fit, in one change, and returns those.</summary>
    public List<T> Give<T>(Player player, IEnumerable<T> gifts, Func<T, ItemStack> stackOf)
    {
        var (bag, given) = (BagOf(player), new List<T>());
        foreach (var gift in gifts)
        {
            // A gift that doesn't fit is left out, but a later one may still fit on a stack that
            // has room.
            if (bag.Add(stackOf(gift), rules) is not { } fuller) continue;
            bag = fuller;
            given.Add(gift);
        }
        if (given.Count > 0) Change(player, bag);
        return given;
    }

    /// <summary>Gives all items and the coins, or nothing if the items don't fit.</summary>
    public bool TryGiveAll(Player player, IEnumerable<ItemStack> items, int coins)
    {
        var bag = BagOf(player);
        // Once one item doesn't fit, the bag stays null and nothing is stored.
        foreach (var item in items) bag = bag?.Add(item, rules);
        return bag != null && Change(player, bag with { Coins = bag.Coins + coins }) == 0;
    }

    Bag BagOf(Player player) => bags.Find(player.Role.Id) ?? initial;

    void SendBag(Player player)
    {
        var bag = BagOf(player);
        var all = new BagInitRsp { freeSlotNum = bag.FreeSlots, openSlotNum = bag.Slots };
        all.packItemList.AddRange(bag.Items.Select(item => item.ToMessage()));
        player.Send(all);
        var assets = new AssetInitRsp();
        assets.assets.Add(new PAsset { assetId = Coins, assetNum = bag.Coins });
        player.Send(assets);
    }

    void Use(Player player, UseItemReq message)
    {
        // Looked up before the use, so that the response can still name the kind when the use
        // consumes the whole stack.
        var item = BagOf(player).Find(message.itemUid);
        player.Send(new UseItemRsp
        {
            errCode = item is null ? (int)EProtoErrorCode.ItemNotEnough : Use(player, item, message.itemNum),
            itemUid = message.itemUid,
            itemNum = message.itemNum,
            itemId = item?.Kind ?? 0,
        });
    }

    /// <summary>An item without an effect is kept.</summary>
    /// <returns>The error code for the response.</returns>
    int Use(Player player, Item item, int count)
    {
        var bag = BagOf(player);
        // Looks are worn, not consumed: the count is ignored, and putting one on takes off others
        // of the same look slot.
        if (looks.Find(item.Kind) is { } look)
            return Change(player, bag.ToggleWorn(item, other => looks.Find(other.Kind)?.Slot == look.Slot));
        if (bag.Take(item.Uid, count) is not { } left) return (int)EProtoErrorCode.ItemNotEnough;
        var kind = rules.Find(item.Kind);
        // TryBuff acts on the player, so it comes last, after Take has accepted the count. Buff
        // items work only one at a time, while coin items multiply: 3 items of 50 coins add 150.
        var hasEffect = kind.Coins > 0 || (kind.Buff > 0 && count == 1 && TryBuff(player, kind.Buff));
        return hasEffect ? Change(player, left with { Coins = left.Coins + ((long)kind.Coins * count) }) : ErrorCodes.Refused;
    }

    void Sell(Player player, BatchSellItemReq message)
    {
        var before = BagOf(player);
        var after = before;
        // All or nothing: an unknown uid rejects the whole batch, and so does a repeated one,
        // because its stack is already gone the second time.
        foreach (var uid in message.uidList)
            after = after?.Find(uid) is { } item ? after.Sell(uid, item.Count, rules) : null;
        if (after != null && message.sortBag == 1) after = after.Sort(rules);
        player.Send(new BatchSellItemRsp
        {
            errCode = Change(player, after),
            goldNum = after == null ? 0 : (int)(after.Coins - before.Coins),
        });
    }

    /// <param name="after">The new bag, or null if the operation was rejected.</param>
    /// <returns>The error code for the response.</returns>
    int Change(Player player, Bag? after)
    {
        if (after == null) return (int)EProtoErrorCode.ItemNotEnough;
        // Must be read before Put replaces the row, since both comparisons below need the old bag.
        var before = BagOf(player);
        bags.Put(player.Role.Id, after);
        database.AfterCommit(() => SendChanges(player, before, after));
        // Compares sorted kinds, so moving or sorting stacks doesn't raise the event.
        if (!before.WornKinds().SequenceEqual(after.WornKinds())) database.AfterCommit(() => WornChanged?.Invoke(player));
        return 0;
    }

    /// <summary>
    /// Matches stacks by uid. If a sort merges stacks of 30 and 40 into one of 70, the client gets
    /// one removal and one update.
    /// </summary>
    static void SendChanges(Player player, Bag before, Bag after)
    {
        var (removed, changed) = (new DestroyPackItemRsp(), new UpdatePackItemRsp());
        var added = new CreatePackItemRsp { createType = Bought };
        removed.uidList.AddRange(before.Items.Where(item => after.Find(item.Uid) == null).Select(item => item.Uid));
        foreach (var item in after.Items)
        {
            var old = before.Find(item.Uid);
            // Records compare by value, so a copied but unchanged stack isn't sent.
            if (old == null) added.packItemList.Add(item.ToMessage());
            else if (old != item) changed.packItemList.Add(item.ToMessage());
        }
        if (removed.uidList.Count > 0) player.Send(removed);
        if (changed.packItemList.Count > 0) player.Send(changed);
        if (added.packItemList.Count > 0) player.Send(added);
        if (before.Coins == after.Coins) return;
        var assets = new UpdateAssetRsp();
        // Carries the new balance, not the difference.
        assets.assets.Add(new PAsset { assetId = Coins, assetNum = after.Coins });
        player.Send(assets);
    }
}
