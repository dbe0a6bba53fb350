namespace Vorn.Server;

/// <summary>An item that is worn instead of being used up.</summary>
/// <param name="Start">A new role's bag contains it.</param>
/// <param name="Slot">Only one item of each slot is worn.</param>
/// <param name="Values">For each property one value, or one value for each career.</param>
sealed record LookItem(int Id, bool Start, LookProperty Slot, Dictionary<LookProperty, int[]> Values);

/// <summary>The items that roles can wear, as Content/looks defines them.</summary>
/// <param name="items">Where two set the same property, the later wins.</param>
sealed class LookBook(LookItem[] items)
{
    public static LookBook Empty { get; } = new([]);

    public IReadOnlyList<LookItem> Items => items;

    public static LookBook Read(byte[] json) => new(WorldJson.Read<LookItem[]>(json));

    public LookItem? Find(int id) => Array.Find(items, item => item.Id == id);

    /// <summary>Returns the look of a character who wears these items over the outfit. Unknown ids are ignored.</summary>
    public Look Dress(Outfit outfit, int career, IReadOnlyCollection<int> worn) => items
        .Where(item => worn.Contains(item.Id))
        .SelectMany(static item => item.Values)
        .Aggregate(Look.Of(outfit), (look, set) => look.With(set.Key, set.Value is [var only] ? only : set.Value[career - 1]));
}
