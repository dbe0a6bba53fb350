namespace Vorn.Core;

/// <summary>Stand-in: the effects bound to an actor's bones.</summary>
public sealed class ActorFXDealer
{
    public void OnDelayUpdate() { }
}
