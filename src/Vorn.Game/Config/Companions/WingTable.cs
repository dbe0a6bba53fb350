namespace Vorn.Core;

/// <summary>Players' wings, which are separate actors. Stored in Lua.</summary>
public static class WingTable
{
    static readonly LuaConfigTable wings = new(20);

    public static bool IsContainWingEcont(int id) => wings.Has(id);

    public static uint GetWingEcontUIntByID(int id, string fieldName) => wings.UInt(id, fieldName);
}
