using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A buff's effect as it was started; the same description stops it.</summary>
public readonly record struct BuffFXContainer(int buffID, BindArtEffectVO fxVO);

/// <summary>Plays the effects of one actor's buffs, at most one per buff.</summary>
public sealed class BuffFXOnActor
{
    /// <summary>For effects that name no bone.</summary>
    const string buffBoneName = BindArtEffectVO.DefaultBone;

    readonly Actor actor;
    readonly List<BuffFXContainer> buffFXList = [];
    readonly BaseDelegate<string, object?> onCreated;

    public BuffFXOnActor(Actor actor)
    {
        this.actor = actor;
        onCreated = FXCreated;
    }

    ActorStateControl? Control => actor.ActStateControl.Exists() ? actor.ActStateControl : null;

    /// <summary>Starts the buff's effect and keeps it until the buff stops. Does nothing while the actor has no model.</summary>
    public void BuffStart(int buffID) => Start(buffID, Describe(buffID) with { lastTime = BindArtEffectVO.Endless });

    /// <summary>Stops the buff's effect and, if the effect has a duration, plays it once.</summary>
    public void PlayBuffFx(int buffID)
    {
        BuffStop(buffID);
        if (Describe(buffID) is { lastTime: > 0 } effect) Start(buffID, effect);
    }

    public void BuffStop(int buffID)
    {
        var index = IndexOf(buffID);
        if (index < 0) return;
        Control?.StopFX(buffFXList[index].fxVO);
        buffFXList.RemoveAt(index);
    }

    /// <summary>Discards an effect whose buff or model went away while it was loading.</summary>
    public void FXCreated(string fxName, object? effect)
    {
        if (actor.IsEntityCreated && GotFXContainerByName(fxName)) return;
        if (effect is SceneObject created) EffectManager.Instance.StopEffect(created);
    }

    /// <summary>Forgets the effects without stopping them: they went away with the old model.</summary>
    public void Reset() => buffFXList.Clear();

    public void Destroy()
    {
        foreach (var entry in buffFXList) Control?.StopFX(entry.fxVO);
        Reset();
    }

    public bool GotContainerByBuffID(int buffID) => IndexOf(buffID) >= 0;

    public bool GotFXContainerByName(string fxName)
    {
        foreach (var entry in buffFXList)
        {
            if (entry.fxVO.effectName == fxName) return true;
        }
        return false;
    }

    static BindArtEffectVO Describe(int buffID)
    {
        var effect = BuffTable.GetBuffFxInfoByID(buffID);
        if (string.IsNullOrEmpty(effect.parentBoneName)) effect.parentBoneName = buffBoneName;
        return effect;
    }

    int IndexOf(int buffID)
    {
        for (var i = 0; i < buffFXList.Count; i++)
        {
            if (buffFXList[i].buffID == buffID) return i;
        }
        return -1;
    }

    void Start(int buffID, BindArtEffectVO effect)
    {
        if (string.IsNullOrEmpty(effect.effectName) || GotContainerByBuffID(buffID)) return;
        if (!actor.IsEntityCreated || Control is not { } control) return;
        // The entry comes first, because the callback may run before SetFX returns.
        buffFXList.Add(new BuffFXContainer(buffID, effect));
        control.SetFX(effect, onCreated);
    }
}
