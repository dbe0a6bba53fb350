/*
 * Steps the tracks of one motion together and tells BaseGroup what to play next. StartSkill
 * restarts the tracks; each OnProcess then advances the animation and the hit ranges, whose
 * released skill effects can trigger effects, sounds and shakes. JudgeAllCondition turns a press,
 * a step or the animation's end into a cause by asking the combo windows. On a cause that isn't
 * null BaseGroup calls EndSkill, and only after that do EndAllEffect and EndEachPlayedEffect touch
 * the effects left running.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>
/// JudgeAllCondition answers PressDown, AniOver and EveryFrame; the other two give the null cause.
/// </summary>
public enum EMotionTriggerType { PressDown, PressUp, HeroOnHit, AniOver, EveryFrame }

/// <summary>One motion of a group: runs its animation, hit ranges, effects, sounds and camera shakes on one clock.</summary>
public sealed class BaseSkill
{
    readonly List<SkillRangeVO> rangeVOList;
    readonly List<CamShakeVO>? camShakeVOList;
    readonly ComboWindows combo;
    readonly BaseAni baseAni;
    readonly BaseSkillRanges baseSkillRanges;
    readonly BaseFxEffect baseEffect;
    readonly BaseSoundEffect baseSound;
    /// <summary>
    /// Null while shakes are suppressed for the actor; see BindCamShake.
    /// </summary>
    BaseCamShake? baseCamShake;
    bool isInUse;

    public BaseSkill(Actor actor, MotionInGroup motionInGroup, int index, int groupID, int groupIndex)
    {
        MotionID = motionInGroup.motionID;
        MotionIndex = index;
        // Copied into a new list, so that the Clear in OnDestroy leaves the configured motion data
        // intact.
        rangeVOList = [.. motionInGroup.rangevoList ?? []];
        camShakeVOList = motionInGroup.camShakeVOList;
        baseAni = new BaseAni(actor, motionInGroup.currentMotionData);
        // Needs the key frame time, so the animation track has to be built first.
        combo = new ComboWindows(motionInGroup.logicPair, baseAni.KeyFrameTime);
        baseSkillRanges = new BaseSkillRanges(actor, motionInGroup.needShowAlarm, rangeVOList, groupID, groupIndex);
        baseEffect = new BaseFxEffect(actor, motionInGroup.artEffectVOList, groupID);
        baseSound = new BaseSoundEffect(motionInGroup.audioVOList);
        if (!string.IsNullOrEmpty(baseEffect.HurtEffect.effectName)) baseSkillRanges.AddFX(baseEffect.HurtEffect);
        BindCamShake(actor);
    }

    public int MotionID { get; }
    public int MotionIndex { get; }

    /// <summary>The level needed to interrupt the motion now.</summary>
    public int CurrentAniLevel => baseAni.PassTime >= baseAni.KeyFrameTime ? baseAni.LateAniLevel : baseAni.AheadAniLevel;

    /// <summary>
    /// Also restarts a motion that is still playing: BaseGroup skips EndSkill when the requested
    /// motion is already the current one.
    /// </summary>
    public void StartSkill()
    {
        combo.Clear();
        baseAni.StartAni();
        baseSkillRanges.Start();
        baseEffect.Start();
        baseSound.Start();
        baseCamShake?.Start();
        isInUse = true;
    }

    /// <summary>
    /// May run again on an ended motion, as when BaseGroup resets a group after its last motion has
    /// finished.
    /// </summary>
    public void EndSkill()
    {
        baseAni.EndAni();
        baseSkillRanges.End();
        baseEffect.End();
        baseSound.End();
        baseCamShake?.End();
        isInUse = false;
    }

    public void ForceStopPlay() => EndSkill();

    /// <param name="aniDeltaTime">The animator's step; -1 for the same as <paramref name="progressDeltaTime"/>.</param>
    /// <returns>What to play next; the null cause while the motion goes on.</returns>
    public MotionCause OnProcess(float progressDeltaTime, float aniDeltaTime)
    {
        if (!isInUse) return MotionCause.NullMotionCause;
        var progress = baseAni.OnProcess(progressDeltaTime, out var isNewLoop, aniDeltaTime);
        // Stepped before the tracks below, because they need the skill effects released in this
        // same step.
        var released = baseSkillRanges.OnProcess(progressDeltaTime);
        // With a length of 1 second, a step from 0.95 to 1.05 sets isNewLoop. A looping animation
        // then returns about 0.05 and goes on, whereas any other returns 1.05 and ends below.
        if (isNewLoop)
        {
            baseSound.End();
            baseSound.Start();
            baseCamShake?.Start();
        }
        else
        {
            baseEffect.OnProcess(progressDeltaTime, released);
            baseSound.OnProcess(progressDeltaTime, released);
        }
        baseCamShake?.OnProcess(progressDeltaTime, released);
        // A looping animation always leaves here, so only a combo cause or an outside call ends
        // its motion.
        if (progress < 1) return JudgeAllCondition(EMotionTriggerType.EveryFrame);
        // Has to come before the AniOver check, which reports the finish only once IsFinish is
        // true; otherwise the motion would never report its end.
        baseAni.EndAni();
        baseSkillRanges.End();
        return JudgeAllCondition(EMotionTriggerType.AniOver);
    }

    public MotionCause JudgeAllCondition(EMotionTriggerType triggerType)
    {
        var cause = triggerType switch
        {
            EMotionTriggerType.PressDown => combo.Press(baseAni.PassTime),
            EMotionTriggerType.EveryFrame => combo.CheckCachedMotion(baseAni.PassTime),
            EMotionTriggerType.AniOver => combo.Release(),
            _ => MotionCause.NullMotionCause,
        };
        // At the animation's end a missing follow-up becomes the finish cause, so BaseGroup always
        // gets an answer and can end the group.
        var isOver = triggerType == EMotionTriggerType.AniOver && baseAni.IsFinish();
        return isOver && MotionCause.IsNullMotionCause(cause) ? MotionCause.FinishMotionCause : cause;
    }

    /// <summary>Shows the area warning.</summary>
    public void AdjustData(Vector3 pos, Vector3 dir) => baseSkillRanges.StartShowAlarm(pos, dir);

    public void OnDelayUpdate()
    {
        if (isInUse) baseEffect.OnDelayUpdate();
    }

    /// <summary>Stops the effects that have outlived the motion.</summary>
    public void EndAllEffect()
    {
        // After a restart BaseGroup holds the same motion as both last and current. Without this
        // check, stopping the last one's effects would also mark the running motion's pending
        // entries as fired.
        if (!isInUse) baseEffect.EndAllEffect();
    }

    /// <summary>Stops the effects that have outlived the motion and whose time has run out.</summary>
    public void EndEachPlayedEffect()
    {
        if (!isInUse) baseEffect.EndEachPlayedEffect();
    }

    public void RefreshData(Actor actor)
    {
        baseAni.RefreshData(actor);
        baseSkillRanges.RefreshData(actor);
        baseEffect.RefreshData(actor);
        BindCamShake(actor);
    }

    public bool HaveSkillRageVO(int skillEffectId) => rangeVOList.Exists(range => range.skillRangeVOID == skillEffectId); // sic

    public void OnDestroy()
    {
        baseAni.Destroy();
        baseSkillRanges.Destroy();
        baseEffect.Destroy();
        baseSound.Destroy();
        baseCamShake?.Destroy();
        rangeVOList.Clear();
        baseCamShake = null;
        isInUse = false;
    }

    /// <summary>Decided for each actor anew, because a pooled model passes between the local player and other players.</summary>
    void BindCamShake(Actor actor)
    {
        // Other online players get no shake track, and in a robot duel nobody does. A track
        // created here in mid-motion stays idle until its next Start.
        var isOtherPlayer = actor is { IsUnderPlayControl: false, ActData.ActorType: EActorType.OnLinePlayer };
        if (isOtherPlayer || LevelManager.Instance.IsRobotDuel) baseCamShake = null;
        else if (baseCamShake == null) baseCamShake = new BaseCamShake(actor, camShakeVOList);
        else baseCamShake.RefreshData(actor);
    }
}
