namespace Vorn.Core;

/// <summary>Medals and the visual effects that they give their wearer. Stored in Lua.</summary>
public static class MedalHonorTable
{
    static readonly LuaConfigTable medals = new(41);

    public static uint getMedalFxEContUIntByID(int keyId, string fieldName) => medals.UInt(keyId, fieldName);

    public static BindArtEffectVO GetMedalFxInfoByID(int id) => HaloTable.GetFxInfoByID((int)getMedalFxEContUIntByID(id, "fx"));
}
