namespace Vorn.Core;

/// <summary>The roles (characters) that a player can create. Stored in Lua.</summary>
public static class CreateRoleTable
{
    static readonly LuaConfigTable roles = new(22);

    public static bool IsContainRoleConfig(int id) => roles.Has(id);

    public static uint GetRoleConfigUIntByID(int id, string fieldName) => roles.UInt(id, fieldName);
}
