using System.Collections.Immutable;

namespace Vorn.Core;

/// <summary>The fields of the tables stored in Lua. Each row is fetched once and cached for the whole run.</summary>
sealed class ScriptFieldCache
{
    readonly ScriptTables scripts;
    readonly FieldCache<string> allTableData_string = new();
    readonly FieldCache<uint> allTableData_uint = new();
    readonly FieldCache<ulong> allTableData_ulong = new();
    readonly FieldCache<int> allTableData_int = new();
    readonly FieldCache<long> allTableData_long = new();
    readonly FieldCache<float> allTableData_float = new();
    readonly FieldCache<double> allTableData_double = new();
    readonly ImmutableArray<object> caches;

    /// <summary>Rows known not to exist.</summary>
    readonly HashSet<(uint Table, int Key)> unExistDic = [];

    /// <summary>Fields per row, for tables that are fetched whole.</summary>
    readonly Dictionary<uint, int> tableFieldNumDic = [];
    readonly Queue<TableDataReq> tableDataReqQueue = new();

    public ScriptFieldCache(ScriptTables scripts)
    {
        this.scripts = scripts;
        caches =
        [
            allTableData_string, allTableData_uint, allTableData_ulong, allTableData_int, allTableData_long, allTableData_float,
            allTableData_double,
        ];
    }

    /// <summary>Fetches a row from Lua into the cache, unless it is known not to exist.</summary>
    /// <returns>Whether the row exists.</returns>
    public bool FetchRow(uint table, int key)
    {
        if (unExistDic.Contains((table, key))) return false;
        if (scripts.Rows(table, key) is not { } fields) return false;
        foreach (var field in fields) CacheField(field, table, key);
        if (fields.Length == 0) unExistDic.Add((table, key));
        return fields.Length > 0;
    }

    /// <summary>Fetches a whole table whose keys are consecutive.</summary>
    /// <returns>Whether the table has any rows.</returns>
    public bool FetchTable(uint table, int firstKey)
    {
        if (scripts.Rows(table, 0) is not { Length: > 0 } fields) return false;
        var rowLength = GetRowLength(table);
        for (var i = 0; i < fields.Length; i++)
        {
            CacheField(fields[i], table, rowLength != 0 ? firstKey + (i / rowLength) : firstKey);
        }
        return true;
    }

    /// <summary>Only the first call for a table has an effect.</summary>
    public void SetRowLength(uint table, int fields) => tableFieldNumDic.TryAdd(table, fields);

    public int GetRowLength(uint table) => tableFieldNumDic.GetValueOrDefault(table);

    /// <summary>Returns an empty, pooled record for Lua to fill.</summary>
    public TableDataReq RentRecord()
    {
        if (!tableDataReqQueue.TryDequeue(out var record)) return new TableDataReq();
        record.ClearData();
        return record;
    }

    /// <summary>Returns a cached field or the type's default; never calls Lua.</summary>
    public T? Get<T>(uint table, int key, string fieldName) =>
        Of<T>() is { } cache ? cache.Get(table, key, fieldName) : default;

    /// <summary>Returns null for a type that fields can't have.</summary>
    public FieldCache<T>? Of<T>()
    {
        foreach (var cache in caches)
        {
            if (cache is FieldCache<T> found) return found;
        }
        return null;
    }

    /// <summary>Caches a field and returns its record to the pool.</summary>
    void CacheField(TableDataReq field, uint table, int key)
    {
        var name = field.fieldName ?? "";
        switch (field.fieldType)
        {
            case TableDataReq.Text: allTableData_string.Set(table, key, name, field.stringValue ?? ""); break;
            case TableDataReq.UInt: allTableData_uint.Set(table, key, name, field.uintValue); break;
            case TableDataReq.ULong: allTableData_ulong.Set(table, key, name, field.ulongValue); break;
            case TableDataReq.Int: allTableData_int.Set(table, key, name, field.intValue); break;
            case TableDataReq.Long: allTableData_long.Set(table, key, name, field.longValue); break;
            case TableDataReq.Float: allTableData_float.Set(table, key, name, field.floatValue); break;
            case TableDataReq.Double: allTableData_double.Set(table, key, name, field.doubleValue); break;
        }
        tableDataReqQueue.Enqueue(field);
    }
}
