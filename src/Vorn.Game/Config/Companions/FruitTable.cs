namespace Vorn.Core;

/// <summary>Fruits shown above an actor, and their images. Stored in Lua.</summary>
public static class FruitTable
{
    static readonly LuaConfigTable fruits = new(44), images = new(45);

    public static string GetFruitEContStringByID(int keyId, string fieldName) => fruits.Text(keyId, fieldName);

    public static uint GetFruitImageEContByID(int keyId, string fieldName) => images.UInt(keyId, fieldName);
}
