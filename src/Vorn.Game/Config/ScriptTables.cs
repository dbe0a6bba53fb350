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
}
