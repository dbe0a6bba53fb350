/*
 * Trails an owner using two states that share one idle distance, read from the constants.
 */
namespace Vorn.Core;

/// <summary>Keeps an escort near its owner. It never fights.</summary>
public sealed class EscortAIAgent(Actor actor) : CompanionAIAgent(actor, new EscortAIMachine());

public sealed class EscortAIMachine : CompanionAIMachine
{
    const int IdleDistanceConstant = 30001;

    public override void SetData()
    {
        base.SetData();
        sharedData.SetFollowRanges(ConstText.Int(IdleDistanceConstant) ?? 0, follow: 0);
    }

    public override void InitState() => SetStates(new EscortIdleState(), new EscortAIMoveState());
}

public sealed class EscortIdleState : FollowIdleState;

public sealed class EscortAIMoveState : FollowMoveState
{
    /// <summary>
    /// The walk is redirected only after the leader has moved more than the idle distance, or when
    /// the reissue interval has passed.
    /// </summary>
    private protected override float errorValue => aiSharedData.idleDis;
}
