namespace Vorn.Core;

/// <summary>
/// Loads the tables that the C# code reads itself (<see cref="StartUpTables"/>), and caches the fields of the tables stored in
/// Lua (<see cref="ScriptFieldCache"/>).
/// </summary>
public sealed class TableManager
{
    public static TableManager Instance => Shared.Of<TableManager>();

    internal StartUpTables Files { get; } = new();

    internal ScriptFieldCache ScriptFields { get; } = new(Shared.Of<ScriptTables>());

    // Table files.

    /// <summary>Called once per run, after the hot update has finished and the scripts have started.</summary>
    public void OnResUpdateCompleted(BaseDelegate onLoaded)
    {
        Files.OnConfigLoaded = onLoaded;
        MultiLanguageManager.Instance.Init();
        PreloadTable();
        LoadAllTable();
    }

    public void PreloadTable() => Files.Preload();

    public void OnPreloadTableFinish() => Files.OnPreloaded();

    public void LoadAllTable() => Files.LoadAll();

    public void OnSingleFinish(bool finish) => Files.OnLoaded();

    // Tables stored in Lua.

    /// <summary>Announces that the tables stored in Lua are now readable too.</summary>
    public void OnLoginViewLoadComplete() => NotificationManager.Instance.PostCommand(NoticeCommand.LuaTableAllLoaded);

    /// <inheritdoc cref="ScriptFieldCache.FetchRow"/>
    public bool GetExlDataByID(uint mapId, int keyId) => ScriptFields.FetchRow(mapId, keyId);

    /// <inheritdoc cref="ScriptFieldCache.FetchTable"/>
    public bool GetExlListData(uint mapId, int beginKeyId) => ScriptFields.FetchTable(mapId, beginKeyId);

    /// <inheritdoc cref="ScriptFieldCache.SetRowLength"/>
    public void SetTableFieldNum(uint mapId, int fieldNum) => ScriptFields.SetRowLength(mapId, fieldNum);

    public int GetTableFieldNum(uint mapId) => ScriptFields.GetRowLength(mapId);

    /// <inheritdoc cref="ScriptFieldCache.RentRecord"/>
    public TableDataReq GetTableDataReq() => ScriptFields.RentRecord();

    /// <summary>Whether a field is cached. Always false for a type that has no cache.</summary>
    public bool IsTableDataContain<T>(uint mapId, int keyId, string fieldName) =>
        ScriptFields.Of<T>()?.TryGet(mapId, keyId, fieldName, out _) ?? false;

    public bool IsTableDataContain<T>(
        Dictionary<uint, Dictionary<int, Dictionary<string, T>>>? dic, uint mapId, int keyId, string fieldName) =>
        FieldCache<T>.TryGet(dic, mapId, keyId, fieldName, out _);

    // These read the cache only and never call Lua. An uncached field returns "" or 0.

    public string GetTableDataByID_string(uint mapId, int keyId, string fieldName) =>
        ScriptFields.Get<string>(mapId, keyId, fieldName) ?? "";

    public uint GetTableDataByID_uint(uint mapId, int keyId, string fieldName) =>
        ScriptFields.Get<uint>(mapId, keyId, fieldName);

    public ulong GetTableDataByID_ulong(uint mapId, int keyId, string fieldName) =>
        ScriptFields.Get<ulong>(mapId, keyId, fieldName);

    public int GetTableDataByID_int(uint mapId, int keyId, string fieldName) =>
        ScriptFields.Get<int>(mapId, keyId, fieldName);

    public long GetTableDataByID_long(uint mapId, int keyId, string fieldName) =>
        ScriptFields.Get<long>(mapId, keyId, fieldName);

    public float GetTableDataByID_float(uint mapId, int keyId, string fieldName) =>
        ScriptFields.Get<float>(mapId, keyId, fieldName);

    public double GetTableDataByID_double(uint mapId, int keyId, string fieldName) =>
        ScriptFields.Get<double>(mapId, keyId, fieldName);

    // The whole cache of each type; null until its first field is cached.

    public Dictionary<uint, Dictionary<int, Dictionary<string, string>>>? GetTableDic_string() =>
        ScriptFields.Of<string>()?.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, uint>>>? GetTableDic_uint() =>
        ScriptFields.Of<uint>()?.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, ulong>>>? GetTableDic_ulong() =>
        ScriptFields.Of<ulong>()?.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, int>>>? GetTableDic_int() =>
        ScriptFields.Of<int>()?.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, long>>>? GetTableDic_long() =>
        ScriptFields.Of<long>()?.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, float>>>? GetTableDic_float() =>
        ScriptFields.Of<float>()?.Tables;

    public Dictionary<uint, Dictionary<int, Dictionary<string, double>>>? GetTableDic_double() =>
        ScriptFields.Of<double>()?.Tables;
}
