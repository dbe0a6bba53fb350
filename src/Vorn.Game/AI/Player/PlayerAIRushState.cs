using System.Numerics;

namespace Vorn.Core;

/// <summary>Dashes to a target that is just beyond the chosen skill's reach.</summary>
public sealed class PlayerAIRushState() : PlayerAIState(EAIState.Rush)
{
    public enum ERushingState
    {
        WaitForRush,
        Rushing,
        RushFinish,
    }

    /// <summary>The rush ends within this many metres of its goal, or after a step that got it less far than this.</summary>
    const float Tolerance = 0.1f;

    Vector3 targetPos;
    ERushingState currentRushState;

    /// <summary>The distance to <see cref="targetPos"/> in the last step; 0 before the first.</summary>
    float lastDis;

    public override bool StartState()
    {
        lastDis = 0;
        return true;
    }

    public override void Enable() => Reset();

    public override void Reset() => targetPos = Vector3.Zero;

    public override int JudgeCondition()
    {
        UpdateTarget();
        if (currentRushState != ERushingState.RushFinish) return (int)EAIState.Rush;
        currentRushState = ERushingState.WaitForRush;
        return aiSharedData.toUseSkill != null ? (int)EAIState.Idle : JudgeSkill();
    }

    public override void DoInState()
    {
        if (currentRushState == ERushingState.Rushing)
        {
            var distance = Vector3.Distance(targetPos, player.Pos);
            var isBlocked = lastDis > 0 && Math.Abs(distance - lastDis) < Tolerance;
            if (distance < Tolerance || isBlocked) ReachToTarget();
            else lastDis = distance;
        }
        else if (currentRushState == ERushingState.WaitForRush)
        {
            // While the last motion plays out, the target may come within reach; the rush would then lead away from it.
            if (GetTargetFromTargetID() is not { } target || GetDisType() == EDisType.AttackDis) ReachToTarget();
            // At a raised wall, one rush would follow the other without getting any nearer.
            else if (CanChangeToRushState() && player.NavAgent?.CanAdvance(target.Pos) != false) RushToTarget(target);
        }
    }

    public void RushToTarget(Actor target)
    {
        if (aiSharedData.rushCallback is not { } rush) return;
        var offset = OffsetToAttackPoint(target);
        currentRushState = ERushingState.Rushing;
        targetPos = player.Pos + offset;
        rush(player.Pos, offset);
        aiSharedData.skillCost?.UseRushSkill();
    }

    public void ReachToTarget()
    {
        targetPos = Vector3.Zero;
        currentRushState = ERushingState.RushFinish;
    }
}
