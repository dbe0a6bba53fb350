using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The decision that the states of the player's machine share: first the goals, then a skill.</summary>
public abstract class PlayerAIState : BaseAIState
{
    /// <summary>A chase or a rush ends this many metres inside the skill's reach, in case the target moves.</summary>
    private protected const float errorValue = 1;

    private protected PlayerAIState(EAIState id) => currentState = id;

    public override void UpdateBelongActor(Actor? actor)
    {
        if (actor != null) aiSharedData.player = player = actor;
    }

    public override int JudgeCondition() => JudgeGoals() ?? JudgeBattle();

    /// <summary>Returns the state for a goal that comes before fighting, or null.</summary>
    private protected int? JudgeGoals()
    {
        if (!IsInFullAIState()) return null;
        if (HasPickMission()) return (int)EAIState.Pick;
        return IsInWildScene() && HasNavMission() ? (int)EAIState.Move : null;
    }

    private protected int JudgeBattle()
    {
        UpdateTarget();
        return JudgeSkill();
    }

    /// <summary>Chooses a skill, and returns the state that casts it or gets the target within its reach.</summary>
    private protected int JudgeSkill()
    {
        if (FindNextSkillToUse() == null) return JudgeBaseState();
        SetDis();
        return GetDisType() switch
        {
            EDisType.AttackDis => (int)EAIState.Attack,
            EDisType.RushDis => (int)EAIState.Rush,
            EDisType.MoveDis => (int)EAIState.Move,
            _ => JudgeBaseState(),
        };
    }

    /// <summary>Returns the offset from the player to the point from which it attacks the target.</summary>
    private protected Vector3 OffsetToAttackPoint(Actor target)
    {
        var toTarget = target.Pos - player.Pos;
        return toTarget.Normalized() * (toTarget.Length() - aiSharedData.rushEndDis + errorValue);
    }
}
