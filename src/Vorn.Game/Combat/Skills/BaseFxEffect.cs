/*
 * Fires a motion's visual effects when they fall due and stops them once their time is up. The
 * constructor takes a named effect for targets as HurtEffect and turns the rest into entries,
 * looking up their bones. Start rearms the entries, OnProcess fires those due, and OnDelayUpdate
 * moves them along with their bones. End stops what must not outlive the motion and lists the
 * other fired entries for EndEachPlayedEffect, which drops them as they run out.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The effect track of a motion. Each entry fires once per start, and its effect may outlive the motion.</summary>
public sealed class BaseFxEffect
{
    readonly List<RunningSkillEffect> runningSkillEffectArray = [];

    /// <summary>The entries whose effects still run after the motion has ended.</summary>
    readonly List<RunningSkillEffect> playedSkillEffectArray = [];

    readonly int groupID;
    Actor? actor;
    float passTime;

    public BaseFxEffect(Actor actor, List<BindArtEffectVO>? effects, int groupID)
    {
        this.actor = actor;
        this.groupID = groupID;
        Dictionary<string, Transform?> cachedBones = [];
        foreach (var effect in effects ?? [])
        {
            if (effect.isFXForTarget && !string.IsNullOrEmpty(effect.effectName))
            {
                // With several such effects the last one wins.
                HurtEffect = effect;
                continue;
            }
            if (effect.isFXForTarget) CustomDebug.Log("受击特效名为空");
            var entry = RunningSkillEffect.From(effect);
            if (effect.parentBoneName is { Length: > 0 } bone && !cachedBones.TryGetValue(bone, out entry.parent))
            {
                entry.parent = cachedBones[bone] = actor.Trans?.FindDeep(bone);
            }
            runningSkillEffectArray.Add(entry);
        }
    }

    /// <summary>The effect to show on the targets; its name is null if there is none.</summary>
    public BindArtEffectVO HurtEffect { get; }

    static float Now => App.Current.Clock.Time;

    public void RefreshData(Actor actor) => this.actor = actor;

    public void Start()
    {
        passTime = 0;
        // Must come before the loop below: stopping sets isPlaying on each entry, so in the other
        // order nothing would fire.
        EndAllEffect();
        foreach (var entry in runningSkillEffectArray) entry.isPlaying = false;
    }

    /// <param name="skillIDs">The skill effects that the hit ranges released in this step.</param>
    public void OnProcess(float deltaTime, List<int>? skillIDs)
    {
        passTime += deltaTime;
        foreach (var entry in runningSkillEffectArray)
        {
            if (entry.isPlaying || !TrackTrigger.IsDue(entry.belongskillID, entry.castTime, skillIDs, passTime)) continue;
            // Set before the visibility check, so an effect that is hidden now isn't tried again
            // in later steps.
            entry.isPlaying = true;
            if (actor != null && ShowsEffects(actor)) CreateEffect(entry, actor);
        }
    }

    /// <summary>Keeps effects on their bones. An effect without a bone stays where it was created.</summary>
    public void OnDelayUpdate()
    {
        foreach (var entry in runningSkillEffectArray) entry.PlaceAt(entry.parent, position: true, rotation: true);
    }

    public void End()
    {
        foreach (var entry in runningSkillEffectArray)
        {
            // End can run twice for one start, as when BaseGroup resets a group whose motion has
            // finished; the Contains check keeps an entry from being listed twice.
            if (entry.destoryWhenSkillFinish || (entry.isPlaying && HasRunOut(entry))) Stop(entry);
            else if (entry.isPlaying && !playedSkillEffectArray.Contains(entry)) playedSkillEffectArray.Add(entry);
        }
    }

    public void EndEachPlayedEffect()
    {
        // Backwards, because RemoveAt shifts the entries behind the removed one.
        for (var i = playedSkillEffectArray.Count - 1; i >= 0; i--)
        {
            if (!HasRunOut(playedSkillEffectArray[i])) continue;
            Stop(playedSkillEffectArray[i]);
            playedSkillEffectArray.RemoveAt(i);
        }
    }

    public void EndAllEffect()
    {
        foreach (var entry in runningSkillEffectArray) Stop(entry);
        playedSkillEffectArray.Clear();
    }

    public void Destroy()
    {
        EndAllEffect();
        runningSkillEffectArray.Clear();
        actor = null;
    }

    /// <summary>
    /// With isShowFX at 0 only other online players lose their effects; the remaining actors show
    /// them unless their model is hidden.
    /// </summary>
    static bool ShowsEffects(Actor caster) => caster.IsUnderPlayControl
        ? GameSetting.isShowOwnFX >= 1
        : !caster.IsHideModel && (GameSetting.isShowFX >= 1 || !caster.IsOnlinePlayer());

    /// <summary>
    /// With castTime 0.2, delayTime 0.1 and lastTime 1, an entry runs out 1.3 seconds after its
    /// lastPlayTime.
    /// </summary>
    static bool HasRunOut(RunningSkillEffect entry) =>
        Now - entry.lastPlayTime >= entry.castTime + entry.delayTime + entry.lastTime;

    /// <summary>
    /// Setting isPlaying keeps OnProcess from firing the entry, even one that hasn't fired yet,
    /// until Start clears it.
    /// </summary>
    static void Stop(RunningSkillEffect entry)
    {
        entry.Stop();
        entry.isPlaying = true;
    }

    void CreateEffect(RunningSkillEffect entry, Actor caster)
    {
        if (string.IsNullOrEmpty(entry.bindEffectName))
        {
            var entityID = caster.transTask?.targetEntityID ?? caster.EntityID;
            CustomDebug.Log($"空特效:{entry.parentBoneName},EntityID:{entityID},skillGroup:{groupID}");
            return;
        }
        // A named bone that wasn't found leaves the parent null, and no effect is created; only an
        // entry without a bone name uses the actor's own transform.
        var anchor = string.IsNullOrEmpty(entry.parentBoneName) ? caster.Trans : entry.parent;
        if (anchor == null || !anchor.Object.Exists()) return;
        var level = caster.IsUnderPlayControl ? EffectManager.OwnLevel : EffectManager.OthersLevel;
        if (entry.Create(level, entry.delayTime) is not { } effect) return;
        entry.PlaceAt(anchor, position: true, rotation: true);
        // Read now, because a pooled model serves actors of different sizes.
        effect.LocalScale = entry.effectSize = new Vector3(caster.ActData.Size);
    }
}
