using Vorn.Script;

namespace Vorn.Core;

/// <summary>Queries the tables stored in Lua by table id and row key. Tests can replace the delegates.</summary>
sealed class ScriptTables
{
    /// <summary>Returns a row's fields, or all rows' fields for key 0; null until the scripts are loaded.</summary>
    public Func<uint, int, TableDataReq[]?> Rows { get; set; } =
        static (table, key) => LuaManager.Instance.LuaGetCommonExlData?.Invoke(table, key);

    /// <summary>Returns a string from the text table.</summary>
    public Func<uint, int, string?> Text { get; set; } =
        static (table, key) => LuaManager.Instance.LuaGetCommonExlString?.Invoke(table, key);

    /// <summary>Returns the row whose named fields have the given values; null until the scripts are loaded.</summary>
    public Func<uint, string[], string[], TableDataReq[]?> RowWhere { get; set; } =
        static (table, fields, values) => LuaManager.Instance.LuaGetCommonGetExlDataByField?.Invoke(table, fields, values);

    /// <summary>Calls a Lua item getter. Returns null unless the result is a string.</summary>
    public Func<ScriptFunction?, int, string?> Item { get; set; } = Call;

    static string? Call(ScriptFunction? function, int id)
    {
        if (function == null || !function.Begin(out var stack)) return null;
        stack.Push((long)id);
        if (!function.Run(stack, arguments: 1, results: 1)) return null;
        return function.Result(stack, static (stack, index) => stack.IsText(index) ? stack.Text(index) : null);
    }
}
