namespace Vorn.Core;

/// <summary>A table that the scripts keep, by the number under which they know it. A field that a row lacks is 0 or "".</summary>
readonly record struct HeldTable(uint Number)
{
    static TableManager Tables => TableManager.Instance;

    public bool Has(int id) => Tables.IsTableDataContain<uint>(Number, id, "id") || Tables.GetExlDataByID(Number, id);

    public uint UInt(int id, string fieldName) => Read<uint>(id, fieldName);

    public int Int(int id, string fieldName) => Read<int>(id, fieldName);

    public ulong ULong(int id, string fieldName) => Read<ulong>(id, fieldName);

    public float Float(int id, string fieldName) => Read<float>(id, fieldName);

    public string Text(int id, string fieldName) => Read<string>(id, fieldName) ?? "";

    /// <summary>Each field is remembered with the type in which the scripts gave it, and found only by that.</summary>
    T? Read<T>(int id, string fieldName)
    {
        if (!Tables.IsTableDataContain<T>(Number, id, fieldName)) Tables.GetExlDataByID(Number, id);
        return Tables.Remembered<T>(Number, id, fieldName);
    }
}
