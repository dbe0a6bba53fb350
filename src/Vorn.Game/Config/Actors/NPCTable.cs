namespace Vorn.Core;

/// <summary>The people who stand on the maps. The scripts keep them.</summary>
public static class NPCTable
{
    static readonly HeldTable people = new(9);

    public static bool ContainData(int id) => people.Has(id);

    public static uint GetNpcEContUIntByID(int id, string fieldName) => people.UInt(id, fieldName);

    public static string GetNpcEContStringByID(int id, string fieldName) => people.Text(id, fieldName);
}

/// <summary>How near those keep who follow the player. The scripts keep it.</summary>
public static class NPCFollowTable
{
    static readonly HeldTable distances = new(10);

    public static uint GetNpcFollowEContUIntByID(int id, string fieldName) => distances.UInt(id, fieldName);

    public static float GetNpcFollowEContFloatByID(int id, string fieldName) => distances.Float(id, fieldName);

    public static string GetNpcFollowEContStringByID(int id, string fieldName) => distances.Text(id, fieldName);
}
