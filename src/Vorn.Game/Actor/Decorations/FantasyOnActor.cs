namespace Vorn.Core;

/// <summary>Stand-in: an actor's fantasy ornament.</summary>
public sealed class FantasyOnActor
{
    public FantasyOnActor(Actor actor) { }

    public void Init() { }

    public void ShowFantasyOnEntityCreate() { }

    public void OnChangeFantasyState() { }

    public void StopFx() { }

    public void Destroy() { }
}
