namespace Vorn.Core;

/// <summary>Stand-in: an actor's medal.</summary>
public sealed class MedalHonorOnActor
{
    public MedalHonorOnActor(Actor actor) { }

    public void Init() { }

    public void ShowMedalHonorOnEntityCreate() { }

    public void OnChangeMedalHonorState() { }

    public void StopFx() { }

    public void Destroy() { }
}
