namespace Vorn.Core;

/// <summary>The fruits over an actor, and their pictures. The scripts keep both.</summary>
public static class FruitTable
{
    static readonly HeldTable fruits = new(44), images = new(45);

    public static string GetFruitEContStringByID(int keyId, string fieldName) => fruits.Text(keyId, fieldName);

    public static uint GetFruitImageEContByID(int keyId, string fieldName) => images.UInt(keyId, fieldName);
}
