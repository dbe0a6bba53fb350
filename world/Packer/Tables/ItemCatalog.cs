namespace Vorn.Packing;

/// <summary>
/// The items that players can be given: the rows of the item table, and those of the ".looks" source. The server's BagRules class
/// repeats these checks, and refuses to start if one fails.
/// </summary>
sealed class ItemCatalog(TableCatalog tables)
{
    public const string Table = "itemecont";

    /// <summary>The row for all looks that have none of their own.</summary>
    const int AnyLook = 6000;

    readonly HashSet<int> looks = [];

    public void AddLook(int id) => looks.Add(id);

    public int Read(WordReader words)
    {
        var id = words.Integer(min: 1);
        return FindRow(id) != null ? id : throw words.Error($"There is no item {id}.");
    }

    /// <summary>Reads how many of an item are given at once.</summary>
    public int ReadCount(WordReader words, int item)
    {
        var (count, stack) = (words.Integer(min: 1), FindRow(item)!.Number("stack"));
        return count <= stack ? count : throw words.Error($"A stack of item {item} has at most {stack}.");
    }

    TableRow? FindRow(int id) => Find(id) ?? (looks.Contains(id) ? Find(AnyLook) : null);

    TableRow? Find(int id) => tables.Rows(Table).Find(row => row.Id == id);
}
