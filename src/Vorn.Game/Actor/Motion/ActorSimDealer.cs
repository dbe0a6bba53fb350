namespace Vorn.Core;

/// <summary>Stand-in: applies commands to an actor.</summary>
public sealed class ActorSimDealer
{
    public ActorSimDealer(Actor actor) { }

    public void DealCmd(IBaseMotionCommand cmd) { }

    public void Update() { }
}
