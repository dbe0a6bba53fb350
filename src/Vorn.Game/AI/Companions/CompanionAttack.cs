using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Followers, babies and dragons all attack with their first skill motion, at their owner's target.</summary>
static class CompanionAttack
{
    /// <summary>Without such a target, the companion attacks straight ahead.</summary>
    public static void Queue(Actor companion, Vector3 start, uint targetID) =>
        companion.EnqueueCommand(new SkillIndexMotionCommand(App.Current.Clock.Time)
        {
            startPos = start,
            targetID = targetID,
            dir = ActorManager.Instance.GetActorByUID(targetID) is { } target
                ? (target.Pos - start).Normalized().Horizontal()
                : companion.Forward,
        });

    /// <summary>A dragon has no AI, so it takes over its owner's speeds and target for each attack.</summary>
    public static void QueueForDragon(Actor dragon)
    {
        if (dragon.ActData is not DragonData { BelongID: not 0, BelongActor: { } owner } data) return;
        data.MoveSpeed = owner.ActData.MoveSpeed;
        data.AttackSpeed = owner.ActData.AttackSpeed;
        dragon.SkillTarget = owner.SkillTarget;
        Queue(dragon, dragon.Pos, owner.SkillTarget);
    }
}
