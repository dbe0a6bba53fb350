namespace Vorn.Core;

/// <summary>NPCs on the maps. Stored in Lua.</summary>
public static class NPCTable
{
    static readonly LuaConfigTable npcs = new(9);

    public static bool ContainData(int id) => npcs.Has(id);

    public static uint GetNpcEContUIntByID(int id, string fieldName) => npcs.UInt(id, fieldName);

    public static string GetNpcEContStringByID(int id, string fieldName) => npcs.Text(id, fieldName);
}

/// <summary>Follow distances of NPCs that follow the player. Stored in Lua.</summary>
public static class NPCFollowTable
{
    static readonly LuaConfigTable distances = new(10);

    public static uint GetNpcFollowEContUIntByID(int id, string fieldName) => distances.UInt(id, fieldName);

    public static float GetNpcFollowEContFloatByID(int id, string fieldName) => distances.Float(id, fieldName);

    public static string GetNpcFollowEContStringByID(int id, string fieldName) => distances.Text(id, fieldName);
}
