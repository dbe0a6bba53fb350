/*
 * Picks one halo id from the actor's data and passes its table entries to the inherited
 * AddSceneFx; a change removes the old effect first.
 */
namespace Vorn.Core;

/// <summary>The halo of a follower or a baby.</summary>
public sealed class HaloOnActor(Actor actor) : SceneOnActor(actor)
{
    const string SceneFxField = "sceneFx";

    public void ShowHaloOnEntityCreate()
    {
        if (actor?.ActData is not { } data) return;
        // A baby id above 0 wins: 0 and 7 give 7.
        var haloID = data.BaByHaloId > 0 ? data.BaByHaloId : data.FollowerHaloId;
        if (haloID > 0) AddHalo(data.ActorType, haloID);
    }

    public void OnChangeHaloState()
    {
        RemoveSceneFx();
        ShowHaloOnEntityCreate();
    }

    /// <summary>
    /// The actor's kind picks the table, whichever field the id came from; other kinds get no halo.
    /// </summary>
    void AddHalo(EActorType kind, int id)
    {
        if (kind == EActorType.Baby)
        {
            AddSceneFx((int)HaloTable.GetBabyHaloFxEContUIntByID(id, SceneFxField), HaloTable.GetBabyHaloFxInfoByID(id));
        }
        else if (kind == EActorType.Follower)
        {
            AddSceneFx((int)HaloTable.GetFollowerHaloFxEContUIntByID(id, SceneFxField), HaloTable.GetFollowerHaloFxInfoByID(id));
        }
    }
}
