namespace Vorn.Core;

/// <summary>What can be gathered. The scripts keep it.</summary>
public static class CollectTable
{
    static readonly HeldTable points = new(26);

    public static bool IsContainCollectData(int id) => points.Has(id);

    public static uint GetCollectUIntByID(int id, string fieldName) => points.UInt(id, fieldName);

    public static string GetCollectStringByID(int id, string fieldName) => points.Text(id, fieldName);
}

/// <summary>Totems, which players gather round and hold. The scripts keep them.</summary>
public static class TotemTable
{
    static readonly HeldTable totems = new(36);

    /// <summary>A single field, in spite of its name.</summary>
    public static uint GetTotemEContByID(int id, string fieldName) => totems.UInt(id, fieldName);
}
