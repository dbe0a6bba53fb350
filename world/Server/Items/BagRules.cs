using System.Globalization;
using CusProtobuf;

namespace Vorn.Server;

/// <param name="Stack">The maximum count per slot.</param>
/// <param name="Price">The selling price of one item, in coins.</param>
/// <param name="Coins">The coins gained by using the item.</param>
/// <param name="Buff">The buff gained by using the item.</param>
sealed record ItemKind(int Stack, int Price, int Coins = 0, int Buff = 0);

/// <summary>What a bag holds, and what its slots cost. The client shows the numbers of the same tables.</summary>
sealed class BagRules
{
    /// <summary>The row for all items in Content/looks that have none of their own.</summary>
    const int AnyLook = 6000;

    const int SlotPriceConstant = 43010, MaxSlotsConstant = 43011;

    readonly Dictionary<int, ItemKind> kinds;
    readonly LookBook? looks;

    public BagRules(IEnumerable<ItemECont> items, IEnumerable<ConstECont> constants, LookBook? looks = null)
    {
        this.looks = looks;
        kinds = items.ToDictionary(static row => (int)row.id, ReadKind);
        var values = constants.ToDictionary(static row => row.id, static row => row.content);
        SlotPrice = Number(values.GetValueOrDefault((uint)SlotPriceConstant));
        MaxSlots = Number(values.GetValueOrDefault((uint)MaxSlotsConstant));
    }

    /// <summary>For a server without a world: nothing can be sold, used or unlocked.</summary>
    public static BagRules None { get; } = new([new() { id = AnyLook, stack = 1 }], []);

    /// <summary>In coins.</summary>
    public int SlotPrice { get; }

    public int MaxSlots { get; }

    public IEnumerable<int> Buffs => kinds.Values.Select(static kind => kind.Buff).Where(static buff => buff != 0);

    public ItemKind Find(int id) => kinds.GetValueOrDefault(id) ?? kinds[AnyLook];

    /// <param name="giver">For the error, such as "a task".</param>
    /// <exception cref="InvalidDataException">An item doesn't exist, or its count doesn't fit into one slot.</exception>
    public void Check(IEnumerable<ItemStack> stacks, string giver)
    {
        foreach (var (id, count) in stacks)
        {
            var exists = kinds.ContainsKey(id) || looks?.Find(id) != null;
            if (!exists) throw new InvalidDataException($"{giver} gives the unknown item {id}");
            if (count > Find(id).Stack) throw new InvalidDataException($"{giver} gives more than a stack of item {id}");
        }
    }

    static ItemKind ReadKind(ItemECont row)
    {
        var kind = new ItemKind(row.stack, (int)row.goldPrice);
        return row.useType switch
        {
            null or "" => kind,
            "coins" => kind with { Coins = Number(row.useValue) },
            "buff" => kind with { Buff = Number(row.useValue) },
            _ => throw new InvalidDataException($"item {row.id} has the unknown use '{row.useType}'"),
        };
    }

    static int Number(string? text) => string.IsNullOrEmpty(text) ? 0 : int.Parse(text, CultureInfo.InvariantCulture);
}
