namespace Vorn.Core;

/// <summary>Stand-in: the effects bound to an actor's bones.</summary>
public sealed class ActorFXDealer
{
    public void OnDelayUpdate() { }

    public void AdjustData(Actor act) { }

    public void SetFX(BindArtEffectVO be, BaseDelegate<string, object?>? fxCreated) { }

    public void StopFX(BindArtEffectVO be) { }

    public void End() { }

    public void OnDestroy() { }
}
