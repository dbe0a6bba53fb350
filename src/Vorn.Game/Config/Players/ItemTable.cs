using System.Globalization;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Item properties. The table is stored in Lua, which has one getter function per property. Non-empty results are
/// cached.
/// </summary>
public static class ItemTable
{
    static Cache Data => Shared.Of<Cache>();

    public static string? GetName(int id) => GetText(Data.itemName, static scripts => scripts.LuaGetItemName, id);

    /// <summary>The model shown when an actor equips the item.</summary>
    public static string? GetModel(int id) => GetText(Data.itemModel, static scripts => scripts.LuaGetItemModel, id);

    /// <summary>The model for the off hand.</summary>
    public static string? GetModel2(int id) => GetText(Data.itemModel2, static scripts => scripts.LuaGetItemModel2, id);

    /// <summary>The effect shown for the item when it is dropped on the ground.</summary>
    public static string? GetFx1(int id) => GetText(Data.itemFx1, static scripts => scripts.LuaGetItemFx1, id);

    /// <summary>The item's quality; 0 if unknown.</summary>
    public static uint GetQua(int id) => GetNumber(Data.itemQua, static scripts => scripts.LuaGetItemQua, id);

    /// <summary>0 if unknown.</summary>
    public static uint GetType(int id) => GetNumber(Data.itemType, static scripts => scripts.LuaGetItemType, id);

    // Lua only offers per-item getters, so these lists are unavailable.

    public static List<uint>? GetAllPetID() => null;

    public static List<string>? GetAllPropID() => null;

    public static List<string>? GetAllPartsID() => null;

    /// <summary>Called on a language change, because item names are localised.</summary>
    public static void ClearCachedText() => Data.itemName.Clear();

    static string? GetText(Dictionary<int, string>? cache, Func<LuaManager, ScriptFunction?> getter, int id)
    {
        if (cache != null && cache.TryGetValue(id, out var text)) return text;
        text = Shared.Of<ScriptTables>().Item(getter(LuaManager.Instance), id);
        if (!string.IsNullOrEmpty(text)) cache?.Add(id, text);
        return text;
    }

    static uint GetNumber(Dictionary<int, uint> cache, Func<LuaManager, ScriptFunction?> getter, int id)
    {
        if (cache.TryGetValue(id, out var number)) return number;
        var text = GetText(null, getter, id);
        if (uint.TryParse(text, CultureInfo.InvariantCulture, out number)) cache.Add(id, number);
        return number;
    }

    sealed class Cache
    {
        public readonly Dictionary<int, string> itemName = [], itemModel = [], itemModel2 = [], itemFx1 = [];
        public readonly Dictionary<int, uint> itemQua = [], itemType = [];
    }
}
