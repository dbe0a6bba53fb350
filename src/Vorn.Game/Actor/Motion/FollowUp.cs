using Vorn.Engine;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>Decides which command follows a state that has played to its end.</summary>
static class FollowUp
{
    /// <param name="isDeathDeferred">The Die state starts in this frame; a stop would raise the corpse in the next.</param>
    /// <returns>Whether the state is one that leads back to Idle.</returns>
    public static bool Queue(Actor actor, ECharactorStateECont finished, bool isDeathDeferred)
    {
        var leadsToIdle = finished is MoveState or HitState or SkillState or StoryState or FunState or StandState
            && actor.ActData.ActorType != EActorType.SceneAI;
        if (!leadsToIdle && finished != KnockState) return false;
        var (now, forward) = (App.Current.Clock.Time, actor.Forward);
        if (actor.IsDead && finished is KnockState or StandState)
        {
            actor.EnqueueCommand(new DieMotionCommand(0) { pos = actor.Pos });
        }
        else if (finished == KnockState)
        {
            actor.EnqueueCommand(new StandUpMotionCommand(now) { faceDir = forward, idlePos = actor.Pos });
        }
        // After a command that is still waiting, such as the next move, the stop would make the queue drop that command.
        else if (!isDeathDeferred && actor.ActKeyFrameQueue.IsEmpty)
        {
            actor.EnqueueCommand(new StopMotionCommand(now) { faceDir = forward, idlePos = actor.Pos });
        }
        return leadsToIdle;
    }
}
