using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Plays the effects that are bound to an actor's bones: decorations, buffs and hits.</summary>
public sealed class ActorFXDealer
{
    readonly BoundEffectList runningFXList;
    bool isRunning = true;
    Actor? actor;

    public ActorFXDealer() => runningFXList = new BoundEffectList(
        CreateEffect, static entry => entry.PlaceAt(entry.parent, entry.isFollowPos, entry.isFollowRotate));

    public void AdjustData(Actor act)
    {
        actor = act;
        isRunning = true;
    }

    /// <summary>The effect is created in the first <see cref="OnDelayUpdate"/> after its delay.</summary>
    /// <param name="fxCreated">Receives the effect's name and object; not called if the settings hide the effect.</param>
    public void SetFX(BindArtEffectVO be, BaseDelegate<string, object?>? fxCreated) =>
        runningFXList.Add(be, actor?.Trans, fxCreated);

    /// <summary>Ends the oldest effect with the same name, bone, times and position offset.</summary>
    public void StopFX(BindArtEffectVO be) => runningFXList.RemoveFirst(entry =>
        entry.bindEffectName == be.effectName && entry.parentBoneName == be.parentBoneName
        && entry.delayTime == be.delayTime && entry.lastTime == be.lastTime && entry.offsetPos.Near(be.offsetPos));

    public void OnDelayUpdate()
    {
        if (isRunning) runningFXList.Update();
    }

    public void End()
    {
        actor = null;
        isRunning = false;
        runningFXList.Clear();
    }

    public void OnDestroy() => End();

    /// <inheritdoc cref="BoundEffectList.Suspend"/>
    internal void Suspend() => runningFXList.Suspend();

    /// <summary>The setting for other players' effects never hides those of the local player, its follower or its baby.</summary>
    static bool ShowsEffects(Actor actor) => GameSetting.GetShowFX() >= 1
        || (actor.ActData is ICompanionData companion and (FollowerData or BabyData)
            ? companion.BelongID == UserDataManager.Instance.playeruid
            : actor.IsUnderPlayControl);

    void CreateEffect(RunningSkillEffect be)
    {
        if (actor == null || !ShowsEffects(actor)) return;
        be.Create(actor.IsUnderPlayControl ? EffectManager.OwnLevel : EffectManager.OthersLevel, delay: 0);
        be.PlaceAt(be.parent, position: true, be.isFollowRotate);
    }
}
