using System.Collections.Immutable;

namespace Vorn.Core;

// Most tables are stored in Lua and identified by a table id. Each field is fetched once and cached for the whole run.
public sealed partial class TableManager
{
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

    public TableManager() => caches =
    [
        allTableData_string, allTableData_uint, allTableData_ulong, allTableData_int, allTableData_long, allTableData_float,
        allTableData_double,
    ];

    static ScriptTables Scripts => Shared.Of<ScriptTables>();

    /// <summary>Fetches a row from Lua into the cache, unless it is known not to exist.</summary>
    /// <returns>Whether the row exists.</returns>
    public bool GetExlDataByID(uint mapId, int keyId)
    {
        if (unExistDic.Contains((mapId, keyId))) return false;
        if (Scripts.Rows(mapId, keyId) is not { } fields) return false;
        foreach (var field in fields) CacheField(field, mapId, keyId);
        if (fields.Length == 0) unExistDic.Add((mapId, keyId));
        return fields.Length > 0;
    }

    /// <summary>Fetches a whole table whose keys are consecutive.</summary>
    /// <returns>Whether the table has any rows.</returns>
    public bool GetExlListData(uint mapId, int beginKeyId)
    {
        if (Scripts.Rows(mapId, 0) is not { Length: > 0 } fields) return false;
        var rowLength = GetTableFieldNum(mapId);
        for (var i = 0; i < fields.Length; i++)
        {
            CacheField(fields[i], mapId, rowLength != 0 ? beginKeyId + (i / rowLength) : beginKeyId);
        }
        return true;
    }

    /// <summary>Only the first call for a table has an effect.</summary>
    public void SetTableFieldNum(uint mapId, int fieldNum) => tableFieldNumDic.TryAdd(mapId, fieldNum);

    public int GetTableFieldNum(uint mapId) => tableFieldNumDic.GetValueOrDefault(mapId);

    /// <summary>Returns an empty, pooled record for Lua to fill.</summary>
    public TableDataReq GetTableDataReq()
    {
        if (!tableDataReqQueue.TryDequeue(out var record)) return new TableDataReq();
        record.ClearData();
        return record;
    }

    /// <summary>Whether a field is cached. Always false for a type that has no cache.</summary>
    public bool IsTableDataContain<T>(uint mapId, int keyId, string fieldName) =>
        CacheOf<T>()?.TryGet(mapId, keyId, fieldName, out _) ?? false;

    public bool IsTableDataContain<T>(
        Dictionary<uint, Dictionary<int, Dictionary<string, T>>>? dic, uint mapId, int keyId, string fieldName) =>
        FieldCache<T>.TryGet(dic, mapId, keyId, fieldName, out _);

    // These read the cache only and never call Lua. An uncached field returns "" or 0.

    public string GetTableDataByID_string(uint mapId, int keyId, string fieldName) =>
        allTableData_string.Get(mapId, keyId, fieldName) ?? "";

    public uint GetTableDataByID_uint(uint mapId, int keyId, string fieldName) => allTableData_uint.Get(mapId, keyId, fieldName);

    public ulong GetTableDataByID_ulong(uint mapId, int keyId, string fieldName) =>
        allTableData_ulong.Get(mapId, keyId, fieldName);

    public int GetTableDataByID_int(uint mapId, int keyId, string fieldName) => allTableData_int.Get(mapId, keyId, fieldName);

    public long GetTableDataByID_long(uint mapId, int keyId, string fieldName) => allTableData_long.Get(mapId, keyId, fieldName);

    public float GetTableDataByID_float(uint mapId, int keyId, string fieldName) =>
        allTableData_float.Get(mapId, keyId, fieldName);

    public double GetTableDataByID_double(uint mapId, int keyId, string fieldName) =>
        allTableData_double.Get(mapId, keyId, fieldName);

    // The whole cache of each type; null until its first field is cached.

    public Dictionary<uint, Dictionary<int, Dictionary<string, string>>>? GetTableDic_string() => allTableData_string.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, uint>>>? GetTableDic_uint() => allTableData_uint.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, ulong>>>? GetTableDic_ulong() => allTableData_ulong.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, int>>>? GetTableDic_int() => allTableData_int.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, long>>>? GetTableDic_long() => allTableData_long.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, float>>>? GetTableDic_float() => allTableData_float.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, double>>>? GetTableDic_double() => allTableData_double.Tables;

    /// <summary>Returns a cached field or the type's default; never calls Lua.</summary>
    internal T? GetCached<T>(uint mapId, int keyId, string fieldName) =>
        CacheOf<T>() is { } cache ? cache.Get(mapId, keyId, fieldName) : default;

    FieldCache<T>? CacheOf<T>()
    {
        foreach (var cache in caches)
        {
            if (cache is FieldCache<T> found) return found;
        }
        return null;
    }

    /// <summary>Caches a field and returns its record to the pool.</summary>
    void CacheField(TableDataReq field, uint mapId, int keyId)
    {
        var name = field.fieldName ?? "";
        switch (field.fieldType)
        {
            case TableDataReq.Text: allTableData_string.Set(mapId, keyId, name, field.stringValue ?? ""); break;
            case TableDataReq.UInt: allTableData_uint.Set(mapId, keyId, name, field.uintValue); break;
            case TableDataReq.ULong: allTableData_ulong.Set(mapId, keyId, name, field.ulongValue); break;
            case TableDataReq.Int: allTableData_int.Set(mapId, keyId, name, field.intValue); break;
            case TableDataReq.Long: allTableData_long.Set(mapId, keyId, name, field.longValue); break;
            case TableDataReq.Float: allTableData_float.Set(mapId, keyId, name, field.floatValue); break;
            case TableDataReq.Double: allTableData_double.Set(mapId, keyId, name, field.doubleValue); break;
        }
        tableDataReqQueue.Enqueue(field);
    }
}
