namespace Vorn.Core;

/// <summary>Demon kids that follow players. Row 1 of the base table has the follow distances. Stored in Lua.</summary>
public static class DemonKidTable
{
    static readonly LuaConfigTable bases = new(39), kids = new(40);

    public static uint getDemonKidBaseEContUIntByID(int keyId, string fieldName) => bases.UInt(keyId, fieldName);

    public static float getDemonKidBaseEContFloatByID(int keyId, string fieldName) => bases.Float(keyId, fieldName);

    public static string getDemonKidBaseEContStringByID(int keyId, string fieldName) => bases.Text(keyId, fieldName);

    public static uint getDemonKidEContUIntByID(int keyId, string fieldName) => kids.UInt(keyId, fieldName);

    public static string getDemonKidEContStringByID(int keyId, string fieldName) => kids.Text(keyId, fieldName);
}
