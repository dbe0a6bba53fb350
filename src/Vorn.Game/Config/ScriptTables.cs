using Vorn.Script;

namespace Vorn.Core;

/// <summary>Asks the scripts about the tables that they keep, by table number and row key. A test may answer instead.</summary>
sealed class ScriptTables
{
    /// <summary>The fields of a row, or of all rows for key 0; null until the scripts can answer.</summary>
    public Func<uint, int, TableDataReq[]?> Rows { get; set; } =
        static (table, key) => LuaManager.Instance.LuaGetCommonExlData?.Invoke(table, key);

    /// <summary>A text itself, from the table of texts.</summary>
    public Func<uint, int, string?> Text { get; set; } =
        static (table, key) => LuaManager.Instance.LuaGetCommonExlString?.Invoke(table, key);

    /// <summary>The fields of the row in which some fields have the given values; null until the scripts can answer.</summary>
    public Func<uint, string[], string[], TableDataReq[]?> RowWhere { get; set; } =
        static (table, fields, values) => LuaManager.Instance.LuaGetCommonGetExlDataByField?.Invoke(table, fields, values);

    /// <summary>What one of their functions says about an item. Anything but a text counts as no answer.</summary>
    public Func<ScriptFunction?, int, string?> Item { get; set; } = Call;

    static string? Call(ScriptFunction? function, int id)
    {
        if (function == null || !function.Begin(out var stack)) return null;
        stack.Push((long)id);
        if (!function.Run(stack, arguments: 1, results: 1)) return null;
        return function.Result(stack, static (stack, place) => stack.IsText(place) ? stack.Text(place) : null);
    }
}
