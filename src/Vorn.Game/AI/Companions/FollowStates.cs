using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The last move command: where the leader stood, and the game time.</summary>
public readonly record struct MoveEventState(Vector3 belongActorPos, float lastMoveTime)
{
    public bool IsNull => lastMoveTime == 0;
}

/// <summary>A state of an actor that stays within the blackboard's idle distance of a leader, by default its owner.</summary>
public abstract class FollowState : BaseAIState
{
    private protected FollowState(EAIState id) => currentState = id;

    private protected static float Now => App.Current.Clock.Time;

    private protected Actor? Owner => aiSharedData.belongActor;

    /// <summary>Null while there is nothing to follow.</summary>
    private protected virtual Vector3? LeaderPos => Owner?.Pos;

    public override void UpdateBelongActor(Actor? actor) => aiSharedData.belongActor = actor;

    /// <summary>Exactly at the idle distance, an idle actor stays idle and any other moves.</summary>
    public override int JudgeCondition()
    {
        if (LeaderPos is not { } leader) return (int)EAIState.Idle;
        var distance = Vector3.Distance(player.Pos, leader);
        var isBehind = currentState == EAIState.Idle ? distance > aiSharedData.idleDis : distance >= aiSharedData.idleDis;
        return (int)(isBehind ? EAIState.Move : JudgeInRange());
    }

    /// <summary>Returns the next state of an actor that is near enough to its leader.</summary>
    private protected virtual EAIState JudgeInRange() => EAIState.Idle;

    private protected EAIState AttackIfOwnerCasts() =>
        Owner?.ActStateControl?.currentState == ECharactorStateECont.SkillState ? EAIState.Attack : EAIState.Idle;
}

public abstract class FollowIdleState : FollowState
{
    private protected FollowIdleState() : base(EAIState.Idle) { }

    public override bool StartState()
    {
        player.EnqueueCommand(IdleMotionCommand.InPlace(player));
        return true;
    }
}

/// <summary>Walks to a spot near the leader, or teleports there from far away.</summary>
public abstract class FollowMoveState : FollowState
{
    /// <summary>Seconds after which the move is issued again, even if the leader stands still.</summary>
    const float ReissueInterval = 1;

    MoveEventState lastMoveEventState;

    private protected FollowMoveState() : base(EAIState.Move) { }

    /// <summary>The move is issued again as soon as the leader has gone this many metres.</summary>
    private protected virtual float errorValue => 1;

    public override void DoInState()
    {
        if (LeaderPos is not { } leader || IsMoveCurrent(leader)) return;
        var goal = leader + (Side(leader) * aiSharedData.moveTargetDis);
        var offset = goal - player.Pos;
        if (offset.Horizontal().Length() > Config.playerAutoFindTargetDis && TeleportPos(goal, leader) is { } landing)
        {
            player.EnqueueCommand(new TeleportMotionCommand(0) { idlePos = landing });
            return;
        }
        player.EnqueueCommand(new MoveMotionCommand(Now) { basePos = player.Pos, deltaPos = offset });
        lastMoveEventState = new MoveEventState(leader, Now);
    }

    /// <summary>Returns the unit direction from the leader to the spot; by default the side that the actor comes from.</summary>
    private protected virtual Vector3 Side(Vector3 leader) => (player.Pos - leader).Normalized();

    /// <summary>Null makes the actor walk, however far it is.</summary>
    private protected virtual Vector3? TeleportPos(Vector3 goal, Vector3 leader) => goal;

    bool IsMoveCurrent(Vector3 leader) => !lastMoveEventState.IsNull && Now - lastMoveEventState.lastMoveTime <= ReissueInterval
        && Vector3.Distance(lastMoveEventState.belongActorPos, leader) <= errorValue;
}
