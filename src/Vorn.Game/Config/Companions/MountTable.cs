/*
 * Forwards lookups to one LuaConfigTable: one method tests whether a row exists, the others read a
 * named field of it.
 */
namespace Vorn.Core;

/// <summary>Mount models. Stored in Lua.</summary>
public static class MountTable
{
    static readonly LuaConfigTable models = new(14);

    public static bool IsContainMountModelECont(int keyId) => models.Has(keyId);

    public static uint GetMountModelEContUIntByID(int keyId, string fieldName) => models.UInt(keyId, fieldName);

    public static string GetMountModelEContStringByID(int keyId, string fieldName) => models.Text(keyId, fieldName);
}
