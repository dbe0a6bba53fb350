using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Walks to the first goal there is: the travel goal, a drop, the target or a patrol point.</summary>
public sealed class PlayerAIMoveState() : PlayerAIState(EAIState.Move)
{
    /// <summary>The arrival distance on the ground plane, in metres.</summary>
    const float reachErrorDis = 0.15f;

    /// <summary>No move is started for a shorter distance.</summary>
    const float ShortestMove = 0.3f;

    /// <summary>The goal of the last move command; zero for none.</summary>
    Vector3 moveTargetPos;

    bool IsWalking => player.ActStateControl?.currentState == ECharactorStateECont.MoveState;

    public override void EndState() => Reset();

    public override void Enable() => Reset();

    public override void Reset() => moveTargetPos = Vector3.Zero;

    public override int JudgeCondition()
    {
        var goalState = JudgeGoals();
        // Returning to Pick on the way to a drop would restart the walk, with a path search, in every other frame.
        var isFetching = IsSet(moveTargetPos) && moveTargetPos.Near(aiSharedData.pickPos);
        return isFetching ? (int)EAIState.Move : goalState ?? JudgeBattle();
    }

    public override void DoInState()
    {
        if (IsSet(aiSharedData.navTaskPos)) aiSharedData.pickPos = Vector3.Zero;
        var goal = IsSet(aiSharedData.navTaskPos) ? aiSharedData.navTaskPos : aiSharedData.pickPos;
        var target = IsSet(goal) ? null : GetTargetFromTargetID();
        if (!IsSet(goal)) goal = aiSharedData.patrolPos;
        if (target == null && !IsSet(goal)) return;
        if (CanChangeToMoveState())
        {
            if (target != null) MoveToTarget(target);
            else MoveToTarget(goal);
        }
        if (HasArrived()) ReachToTarget();
    }

    public void MoveToTarget(Vector3 pos)
    {
        if (aiSharedData.moveCallback is not { } move || player.ActStateControl == null) return;
        if (moveTargetPos.Near(pos) && !MustResume(pos)) return;
        moveTargetPos = pos;
        if (Vector3.Distance(player.Pos, pos) >= ShortestMove) move(player.Pos, pos - player.Pos);
    }

    /// <summary>
    /// Renews the move only if the target has gone a metre, or if a knock or the like has ended the walk early.
    /// </summary>
    public void MoveToTarget(Actor target)
    {
        if (aiSharedData.moveCallback is not { } move) return;
        var offset = OffsetToAttackPoint(target);
        var goal = player.Pos + offset;
        var hasMoved = !IsSet(moveTargetPos) || Vector3.Distance(goal, moveTargetPos) >= errorValue;
        if (!hasMoved && !MustResume(goal)) return;
        moveTargetPos = goal;
        move(player.Pos, offset);
    }

    public void ReachToTarget()
    {
        if (aiSharedData.navTaskPos.Near(moveTargetPos)) JumpPointManager.Instance.ResetTargetPos(moveTargetPos);
        aiSharedData.navTaskPos = aiSharedData.pickPos = aiSharedData.patrolPos = moveTargetPos = Vector3.Zero;
    }

    /// <summary>
    /// A walk that has led as near as possible, such as up to a raised wall, is resumed only once the way is free.
    /// </summary>
    bool MustResume(Vector3 goal) => !IsWalking && player.NavAgent?.CanAdvance(goal) != false;

    /// <summary>A standing player has also arrived if the goal is too near for a move; it would never get any closer.</summary>
    bool HasArrived() =>
        IsSet(moveTargetPos) && (moveTargetPos - player.Pos).Horizontal().Length() < (IsWalking ? reachErrorDis : ShortestMove);
}
