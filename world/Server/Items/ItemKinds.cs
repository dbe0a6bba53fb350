namespace Vorn.Server;

/// <param name="Stack">The maximum count per slot.</param>
/// <param name="Price">The selling price of one item, in coins.</param>
/// <param name="Holds">The coins gained by using the item.</param>
sealed record ItemKind(int Stack, int Price, int Holds = 0);

/// <summary>The sample world's item rules. Names and icons are defined in the client content.</summary>
static class ItemKinds
{
    /// <summary>The ids of the items in Content/looks that have no rule of their own here.</summary>
    const int FirstLook = 6000, LastLook = 6999;

    static readonly ItemKind look = new(1, 60);

    static readonly Dictionary<int, ItemKind> kinds = new()
    {
        [1001] = new(1, 120), // a sword
        [1002] = new(1, 110), // a bow
        [1003] = new(1, 300), // a jade pendant
        [2001] = new(99, 5),  // healing pills
        [2002] = new(99, 3),  // tea
        [2003] = new(20, 8),  // peaches
        [3001] = new(10, 20, Holds: 88), // a chest
        [3002] = new(50, 15), // a scroll
        [3003] = new(99, 6),  // a herb
        [3004] = new(99, 2),  // a hare's pelt
        [3005] = new(99, 9),  // a boar's tusk
    };

    /// <summary>The starting inventory of a new role.</summary>
    public static readonly (int Kind, int Count)[] StartingItems =
        [(1001, 1), (1002, 1), (1003, 1), (2001, 30), (2002, 12), (2003, 5), (3001, 3), (3002, 2)];

    /// <param name="giver">For the error, such as "a task".</param>
    /// <exception cref="InvalidDataException">An item doesn't exist, or its count doesn't fit into one slot.</exception>
    public static void Check(IEnumerable<ItemStack> stacks, string giver)
    {
        foreach (var (id, count) in stacks)
        {
            var exists = kinds.ContainsKey(id) || id is >= FirstLook and <= LastLook;
            if (!exists) throw new InvalidDataException($"{giver} gives the unknown item {id}");
            if (count > Find(id).Stack) throw new InvalidDataException($"{giver} gives more than a stack of item {id}");
        }
    }

    public static ItemKind Find(int id) => kinds.GetValueOrDefault(id, look);
}
