namespace Vorn.Server;

/// <param name="Stack">How many of them take one slot.</param>
/// <param name="Price">In coins, for one.</param>
/// <param name="Holds">The coins in it, for what can be opened.</param>
sealed record ItemKind(int Stack, int Price, int Holds = 0);

/// <summary>The items of the sample world. How they look and what they are called is in the content.</summary>
static class ItemKinds
{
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
    };

    /// <summary>What a new role has, and how many.</summary>
    public static readonly (int Kind, int Count)[] ForBeginners =
        [(1001, 1), (1002, 1), (1003, 1), (2001, 30), (2002, 12), (2003, 5), (3001, 3), (3002, 2)];

    public static ItemKind Find(int id) => kinds[id];
}
