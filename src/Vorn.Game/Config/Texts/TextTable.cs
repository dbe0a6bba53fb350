namespace Vorn.Core;

/// <summary>The texts that players read, in their language. The scripts keep them.</summary>
public static class TextTable
{
    const uint Number = 1;

    static Texts textDict => Shared.Of<Texts>();

    /// <returns>Null until the scripts can answer.</returns>
    public static string? GetTextByID(int id)
    {
        if (textDict.TryGetValue(id, out var known)) return known;
        var text = Shared.Of<ScriptTables>().Text(Number, id);
        // An empty one may have its text later.
        if (!string.IsNullOrEmpty(text)) textDict[id] = text;
        return text;
    }

    public static void ClearCachedText() => textDict.Clear();

    sealed class Texts : Dictionary<int, string>;
}
