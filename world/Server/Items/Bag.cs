using CusProtobuf;

namespace Vorn.Server;

/// <summary>A stack of items of one kind in one slot.</summary>
/// <param name="Uid">The id by which clients refer to the stack.</param>
sealed record Item(int Uid, int Kind, int Count, int Slot, bool IsWorn = false)
{
    public PPackItem ToMessage() => new() { uid = Uid, itemId = Kind, itemNum = Count, slot = Slot };
}

/// <summary>Items of one kind that are not in a bag yet.</summary>
readonly record struct ItemStack(int Kind, int Count);

/// <summary>A role's inventory. Immutable: each operation returns the new bag, or null if it isn't allowed.</summary>
sealed record Bag(long Coins, int Slots, int LastUid, Item[] Items)
{
    const int Sword = 1001, Bow = 1002, Pendant = 1003, Pills = 2001, Tea = 2002, Peach = 2003, Chest = 3001, Scroll = 3002;

    static readonly (int Kind, int Count)[] startingItems =
        [(Sword, 1), (Bow, 1), (Pendant, 1), (Pills, 30), (Tea, 12), (Peach, 5), (Chest, 3), (Scroll, 2)];

    /// <summary>A new role's bag, without the looks.</summary>
    public static Bag Initial { get; } =
        startingItems.Aggregate(
            new Bag(Coins: 200, Slots: 30, LastUid: 0, Items: []),
            static (bag, given) => bag.Put(given.Kind, given.Count)!);

    public int FreeSlots => Slots - Items.Length;

    /// <summary>The kinds of the items that are worn, in ascending order.</summary>
    public int[] WornKinds() => [.. Items.Where(static item => item.IsWorn).Select(static item => item.Kind).Order()];

    public Item? Find(int uid) => Array.Find(Items, item => item.Uid == uid);

    public Bag? Take(int uid, int count)
    {
        if (Find(uid) is not { } item || count < 1 || count > item.Count) return null;
        var rest = Items.Where(other => other != item);
        return this with { Items = count == item.Count ? [.. rest] : [.. rest, item with { Count = item.Count - count }] };
    }

    public Bag? Sell(int uid, int count, BagRules rules) =>
        Take(uid, count) is { } rest ? rest with { Coins = Coins + ((long)count * rules.Find(Find(uid)!.Kind).Price) } : null;

    /// <summary>Adds a new stack in the first free slot.</summary>
    public Bag? Put(int kind, int count)
    {
        if (FreeSlots < 1) return null;
        var slot = Enumerable.Range(1, Slots).First(slot => !Array.Exists(Items, item => item.Slot == slot));
        return this with { LastUid = LastUid + 1, Items = [.. Items, new Item(LastUid + 1, kind, count, slot)] };
    }

    /// <summary>Adds the items to a stack of their kind that has room for all of them, or else as a new stack.</summary>
    public Bag? Add(ItemStack stack, BagRules rules)
    {
        var limit = rules.Find(stack.Kind).Stack - stack.Count;
        return Array.Find(Items, item => item.Kind == stack.Kind && item.Count <= limit) is { } old
            ? this with { Items = [.. Items.Select(item => item == old ? old with { Count = old.Count + stack.Count } : item)] }
            : Put(stack.Kind, stack.Count);
    }

    /// <summary>Takes a worn item off, or puts another on in place of those that it replaces.</summary>
    public Bag ToggleWorn(Item used, Func<Item, bool> replaces) => this with
    {
        Items = [.. Items.Select(item => item with { IsWorn = item == used ? !item.IsWorn : item.IsWorn && !replaces(item) })],
    };

    public Bag? Split(int uid, int count) =>
        Find(uid) is { } item && count < item.Count && Take(uid, count) is { } rest ? rest.Put(item.Kind, count) : null;

    /// <summary>Merges stacks of the same kind and orders them by kind, without gaps.</summary>
    public Bag Sort(BagRules rules)
    {
        var slot = 0;
        return this with { Items = [.. Items.GroupBy(item => item.Kind).OrderBy(kind => kind.Key).SelectMany(Stack)] };

        IEnumerable<Item> Stack(IGrouping<int, Item> kind)
        {
            var (left, maxStack) = (kind.Sum(item => item.Count), rules.Find(kind.Key).Stack);
            foreach (var item in kind.OrderBy(item => item.Uid))
            {
                if (left == 0) yield break;
                var count = Math.Min(left, maxStack);
                left -= count;
                yield return item with { Count = count, Slot = ++slot };
            }
        }
    }

    public Bag? UnlockSlots(int slots, BagRules rules) =>
        slots > 0 && slots <= rules.MaxSlots - Slots && Coins >= slots * rules.SlotPrice
            ? this with { Slots = Slots + slots, Coins = Coins - (slots * rules.SlotPrice) }
            : null;
}
