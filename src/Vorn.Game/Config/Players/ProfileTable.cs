namespace Vorn.Core;

/// <summary>Portraits: the selectable ones, and a default per career and sex. Stored in Lua.</summary>
public static class ProfileTable
{
    static readonly LuaConfigTable selectable = new(33), defaults = new(47);

    public static uint GetProfileUIntByID(int id, string fieldName) => selectable.UInt(id, fieldName);

    public static uint GetProfileHeadUIntByID(int id, string fieldName) => defaults.UInt(id, fieldName);
}
