using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// One use of a pooled effect. The pool takes an effect back when its run time is over and hands the same object to the next
/// requester, so a holder that keeps only the object could move or stop another actor's effect.
/// </summary>
readonly struct EffectLease(EffectRes? effect)
{
    readonly int use = effect?.RecycleCount ?? 0;

    /// <summary>Null once the effect has been recycled or destroyed.</summary>
    public SceneObject? Object => effect is { Status: not EffectRes.EffectStatus.Destoryed } && effect.RecycleCount == use
        && effect.ParnentGameObject.Exists() ? effect.ParnentGameObject : null;

    public void Stop()
    {
        if (Object != null) EffectManager.Instance.StopEffect(effect);
    }
}
