namespace Vorn.Core;

/// <summary>Stand-in: the halo of a follower or baby.</summary>
public sealed class HaloOnActor(Actor actor) : SceneOnActor(actor)
{
    public void ShowHaloOnEntityCreate() { }

    public void OnChangeHaloState() { }
}
