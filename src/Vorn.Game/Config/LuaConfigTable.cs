namespace Vorn.Core;

/// <summary>Reads a table that is stored in Lua, identified by its table id. Missing fields read as 0 or "".</summary>
readonly record struct LuaConfigTable(uint TableId)
{
    static TableManager Tables => TableManager.Instance;

    public bool Has(int id) => Tables.IsTableDataContain<uint>(TableId, id, "id") || Tables.GetExlDataByID(TableId, id);

    public uint UInt(int id, string fieldName) => Read<uint>(id, fieldName);

    public int Int(int id, string fieldName) => Read<int>(id, fieldName);

    public ulong ULong(int id, string fieldName) => Read<ulong>(id, fieldName);

    public float Float(int id, string fieldName) => Read<float>(id, fieldName);

    public string Text(int id, string fieldName) => Read<string>(id, fieldName) ?? "";

    /// <summary>Fields are cached under the type that Lua supplied, so <typeparamref name="T"/> must match it.</summary>
    T? Read<T>(int id, string fieldName)
    {
        if (!Tables.IsTableDataContain<T>(TableId, id, fieldName)) Tables.GetExlDataByID(TableId, id);
        return Tables.ScriptFields.Get<T>(TableId, id, fieldName);
    }
}
