using System.Globalization;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Single facts about items. The scripts have the table and a function for each fact; what it answers is remembered, but not
/// an empty answer.
/// </summary>
public static class ItemTable
{
    static Facts Own => Shared.Of<Facts>();

    public static string? GetName(int id) => Ask(Own.itemName, static scripts => scripts.LuaGetItemName, id);

    /// <summary>What the item looks like on an actor.</summary>
    public static string? GetModel(int id) => Ask(Own.itemModel, static scripts => scripts.LuaGetItemModel, id);

    /// <summary>The same for the other hand.</summary>
    public static string? GetModel2(int id) => Ask(Own.itemModel2, static scripts => scripts.LuaGetItemModel2, id);

    /// <summary>The effect that stands for the item where it lies.</summary>
    public static string? GetFx1(int id) => Ask(Own.itemFx1, static scripts => scripts.LuaGetItemFx1, id);

    /// <summary>The quality; 0 when it isn't known.</summary>
    public static uint GetQua(int id) => AskNumber(Own.itemQua, static scripts => scripts.LuaGetItemQua, id);

    /// <summary>0 when it isn't known.</summary>
    public static uint GetType(int id) => AskNumber(Own.itemType, static scripts => scripts.LuaGetItemType, id);

    // The scripts tell about single items only.

    public static List<uint>? GetAllPetID() => null;

    public static List<string>? GetAllPropID() => null;

    public static List<string>? GetAllPartsID() => null;

    /// <summary>Names are in the player's language, which has changed.</summary>
    public static void ClearCachedText() => Own.itemName.Clear();

    static string? Ask(Dictionary<int, string>? known, Func<LuaManager, ScriptFunction?> fact, int id)
    {
        if (known != null && known.TryGetValue(id, out var text)) return text;
        text = Shared.Of<ScriptTables>().Item(fact(LuaManager.Instance), id);
        if (!string.IsNullOrEmpty(text)) known?.Add(id, text);
        return text;
    }

    static uint AskNumber(Dictionary<int, uint> known, Func<LuaManager, ScriptFunction?> fact, int id)
    {
        if (known.TryGetValue(id, out var number)) return number;
        var text = Ask(null, fact, id);
        if (uint.TryParse(text, CultureInfo.InvariantCulture, out number)) known.Add(id, number);
        return number;
    }

    sealed class Facts
    {
        public readonly Dictionary<int, string> itemName = [], itemModel = [], itemModel2 = [], itemFx1 = [];
        public readonly Dictionary<int, uint> itemQua = [], itemType = [];
    }
}
