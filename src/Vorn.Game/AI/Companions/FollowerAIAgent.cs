/*
 * Sets up a follower's machine with idle, move and attack states, where both idle and move can
 * lead to an attack.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>Keeps a follower near its owner, and makes it attack whenever the owner casts.</summary>
public sealed class FollowerAIAgent(Actor actor) : CompanionAIAgent(actor, new FollowerAIMachine());

public sealed class FollowerAIMachine : FightingCompanionAIMachine
{
    public override void InitState() =>
        SetStates(new FollowerAIIdleState(), new FollowerAIMoveState(), new FollowerAISkillState());

    private protected override float ReadBaseRow(string field) => FollowerTable.GetBaseFollowerFloat(field);
}

public sealed class FollowerAIIdleState : FollowIdleState
{
    private protected override EAIState JudgeInRange() => AttackIfOwnerCasts();
}

public sealed class FollowerAIMoveState : FollowMoveState
{
    /// <summary>
    /// Distance is judged first, so a follower that is too far away closes in before it attacks.
    /// </summary>
    private protected override EAIState JudgeInRange() => AttackIfOwnerCasts();

    /// <summary>
    /// The goal lies on the line towards the follower, so its height can differ from the leader's.
    /// </summary>
    private protected override Vector3? TeleportPos(Vector3 goal, Vector3 leader) => goal with { Y = leader.Y };
}
