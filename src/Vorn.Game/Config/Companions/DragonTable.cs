/*
 * Passes each lookup by row id and field name to one LuaConfigTable; the getter chosen decides the
 * type that is returned.
 */
namespace Vorn.Core;

/// <summary>Dragons summoned by skills. Stored in Lua.</summary>
public static class DragonTable
{
    static readonly LuaConfigTable dragons = new(46);

    public static int GetDragonEContIntByID(int id, string fieldName) => dragons.Int(id, fieldName);

    public static uint GetDragonEContUIntByID(int id, string fieldName) => dragons.UInt(id, fieldName);

    public static string GetDragonEContStringByID(int id, string fieldName) => dragons.Text(id, fieldName);
}
