namespace Vorn.Core;

/// <summary>Gathering points. Stored in Lua.</summary>
public static class CollectTable
{
    static readonly LuaConfigTable points = new(26);

    public static bool IsContainCollectData(int id) => points.Has(id);

    public static uint GetCollectUIntByID(int id, string fieldName) => points.UInt(id, fieldName);

    public static string GetCollectStringByID(int id, string fieldName) => points.Text(id, fieldName);
}

/// <summary>Totems that players capture and hold. Stored in Lua.</summary>
public static class TotemTable
{
    static readonly LuaConfigTable totems = new(36);

    /// <summary>Despite its name, returns a single field rather than the row.</summary>
    public static uint GetTotemEContByID(int id, string fieldName) => totems.UInt(id, fieldName);
}
