namespace Vorn.Core;

/// <summary>Localised player-facing strings. Stored in Lua.</summary>
public static class TextTable
{
    const uint TableId = 1;

    static Texts textDict => Shared.Of<Texts>();

    /// <returns>Null until the scripts are loaded.</returns>
    public static string? GetTextByID(int id)
    {
        if (textDict.TryGetValue(id, out var cached)) return cached;
        var text = Shared.Of<ScriptTables>().Text(TableId, id);
        // Empty results are not cached: the text may become available later.
        if (!string.IsNullOrEmpty(text)) textDict[id] = text;
        return text;
    }

    public static void ClearCachedText() => textDict.Clear();

    sealed class Texts : Dictionary<int, string>;
}
