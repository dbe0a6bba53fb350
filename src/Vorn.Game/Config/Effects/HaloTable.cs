/*
 * Resolves a halo to an actor-bound effect in two steps: the Lua row's sceneFx field gives an
 * effect id, from which SceneFxTable builds the value.
 */
namespace Vorn.Core;

/// <summary>Halos of followers and babies. Stored in Lua.</summary>
public static class HaloTable
{
    /// <summary>
    /// Followers and babies have separate tables, so an id is meaningful only together with its
    /// kind.
    /// </summary>
    static readonly LuaConfigTable followerHalos = new(42), babyHalos = new(43);

    public static uint GetFollowerHaloFxEContUIntByID(int keyId, string fieldName) => followerHalos.UInt(keyId, fieldName);

    public static uint GetBabyHaloFxEContUIntByID(int keyId, string fieldName) => babyHalos.UInt(keyId, fieldName);

    /// <summary>
    /// A sceneFx of 120 fetches effect 120; 0 skips SceneFxTable.
    /// </summary>
    public static BindArtEffectVO GetFollowerHaloFxInfoByID(int id) =>
        GetFxInfoByID((int)GetFollowerHaloFxEContUIntByID(id, "sceneFx"));

    public static BindArtEffectVO GetBabyHaloFxInfoByID(int id) => GetFxInfoByID((int)GetBabyHaloFxEContUIntByID(id, "sceneFx"));

    /// <param name="fxId">0 returns a default value.</param>
    public static BindArtEffectVO GetFxInfoByID(int fxId) => fxId == 0 ? default : SceneFxTable.GetSceneFxInfoByID(fxId);
}
