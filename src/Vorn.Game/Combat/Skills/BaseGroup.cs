using System.Numerics;

namespace Vorn.Core;

/// <summary>
/// Plays motions that chain into each other, such as the blows of a combo. Every character state plays groups, not only skills.
/// </summary>
public sealed class BaseGroup
{
    /// <summary>Seconds for which a motion that a press has ended waits for the cast to come back.</summary>
    const float CastTimeout = 0.1f;

    BaseSkill[] allSkillInGroup = [];

    /// <summary>Stays current after a press has ended it, until the cast comes back as a command.</summary>
    BaseSkill? currentBaseSkill;

    /// <summary>The motion before the current one, kept so that its effects can run out.</summary>
    BaseSkill? lastBaseSkill;

    Actor? actor;

    /// <summary>The cast callback has fired for the current motion.</summary>
    bool castCallback;

    /// <summary>Seconds since a press ended the current motion; null while the motion plays.</summary>
    float? timeSincePress;

    public BaseGroup(Actor actor, GroupInGroups gig, int index)
    {
        if (gig.motionInGroupList is not { Count: > 0 } motions) return;
        this.actor = actor;
        GroupID = gig.groupID;
        GroupIndex = index;
        ToChangeGroupLevel = gig.groupLevel;
        allSkillInGroup = [.. motions.Select((motion, i) => new BaseSkill(actor, motion, i, gig.groupID, index))];
    }

    public int GroupID { get; }
    public int GroupIndex { get; }

    /// <summary>The level with which this group interrupts another.</summary>
    public int ToChangeGroupLevel { get; }

    /// <summary>The level needed to interrupt this group now.</summary>
    public int BeChangeGroupLevel => currentBaseSkill?.CurrentAniLevel ?? 0;

    /// <summary>-1 while no motion is current.</summary>
    public int CurrentSkillIndex => currentBaseSkill?.MotionIndex ?? -1;

    /// <summary>The group has been started and not yet ended.</summary>
    public bool IsKnock { get; private set; }

    public BaseSkill? GetBaseSkillByID(int id)
    {
        foreach (var motion in allSkillInGroup)
        {
            if (motion.MotionID == id) return motion;
        }
        return null;
    }

    public BaseSkill? GetBaseSkillByIndex(int index) => (uint)index < allSkillInGroup.Length ? allSkillInGroup[index] : null;

    public BaseSkill? GetBaseSkillBySkillEffectId(int id) => Array.Find(allSkillInGroup, motion => motion.HaveSkillRageVO(id));

    /// <summary>Starts the first motion, unless a motion is current.</summary>
    public void StartGroup()
    {
        IsKnock = true;
        if (currentBaseSkill == null) StartPlayNewSkillByIndex(0);
    }

    public void StartPlayNewSkillByIndex(int si)
    {
        if (allSkillInGroup.Length == 0) return;
        if (GetBaseSkillByIndex(si) is not { } next)
        {
            CustomDebug.Log("技能找不到");
            return;
        }
        castCallback = false;
        if (currentBaseSkill != next) currentBaseSkill?.EndSkill();
        Play(next);
    }

    /// <param name="aniDeltaTime">The animator's step; -1 for the same as <paramref name="progressDeltaTime"/>.</param>
    /// <returns>1 if the group has finished, otherwise 0.</returns>
    public float OnProcess(float progressDeltaTime, float aniDeltaTime)
    {
        lastBaseSkill?.EndEachPlayedEffect();
        if (currentBaseSkill is not { } motion) return 0;
        motion.EndEachPlayedEffect();
        if (timeSincePress is { } waited)
        {
            // No command comes if the cast was refused, and the actor would hold its pose for good.
            timeSincePress += progressDeltaTime;
            return waited > CastTimeout ? 1 : 0;
        }
        var cause = motion.OnProcess(progressDeltaTime, aniDeltaTime);
        if (MotionCause.IsNullMotionCause(cause)) return 0;
        motion.EndSkill();
        if (!HasMotionToContinue(cause) || GetBaseSkillByID(cause.toPlaySkillID) is not { } next) return 1;
        castCallback = false;
        StartCallback(next.MotionIndex);
        Play(next);
        return 0;
    }

    /// <summary>
    /// The group's button was pressed again. A follow-up is only requested from the player's AI here; it starts when the cast
    /// comes back as a skill command.
    /// </summary>
    public void HandlePressDown(int i)
    {
        if (currentBaseSkill is not { } motion) return;
        var cause = motion.JudgeAllCondition(EMotionTriggerType.PressDown);
        if (MotionCause.IsNullMotionCause(cause)) return;
        motion.EndSkill();
        motion.EndAllEffect();
        timeSincePress ??= 0;
        if (!HasMotionToContinue(cause))
        {
            StartCallback(0);
        }
        else if (GetBaseSkillByID(cause.toPlaySkillID) is { } next)
        {
            castCallback = false;
            StartCallback(next.MotionIndex);
        }
    }

    /// <summary>Shows the current motion's area warning.</summary>
    public void AdjustData(Vector3 pos, Vector3 dir) => currentBaseSkill?.AdjustData(pos, dir);

    public void OnDelayUpdate() => currentBaseSkill?.OnDelayUpdate();

    public void ForceStopPlay()
    {
        currentBaseSkill?.ForceStopPlay();
        EndGroup();
    }

    public void EndGroup()
    {
        ResetGroup();
        IsKnock = false;
    }

    public void ResetGroup()
    {
        if (currentBaseSkill == null) return;
        currentBaseSkill.EndSkill();
        ReSetLastBaseSkill(currentBaseSkill);
        currentBaseSkill = null;
    }

    public void RefreshData(Actor actor)
    {
        this.actor = actor;
        foreach (var motion in allSkillInGroup) motion.RefreshData(actor);
    }

    public void OnDestroy()
    {
        for (var i = allSkillInGroup.Length - 1; i >= 0; i--) allSkillInGroup[i].OnDestroy();
        allSkillInGroup = [];
        currentBaseSkill = null;
        lastBaseSkill = null;
        actor = null;
        IsKnock = false;
    }

    /// <summary>Motions chain only within their own group.</summary>
    bool HasMotionToContinue(MotionCause cause) => cause.toPlayGroupID == GroupID && cause.toPlaySkillID >= 0;

    void Play(BaseSkill next)
    {
        ReSetLastBaseSkill(currentBaseSkill);
        currentBaseSkill = next;
        timeSincePress = null;
        next.StartSkill();
    }

    void ReSetLastBaseSkill(BaseSkill? skill)
    {
        lastBaseSkill?.EndAllEffect();
        lastBaseSkill = skill;
    }

    void StartCallback(int motionIndex)
    {
        if (castCallback) return;
        castCallback = true;
        actor?.AICastSkill(GroupIndex, motionIndex);
    }
}
