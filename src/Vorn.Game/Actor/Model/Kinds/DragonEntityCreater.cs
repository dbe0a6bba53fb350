using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A dragon. It casts its first skill at its owner's target as soon as it appears.</summary>
public sealed class DragonEntityCreater : ActorEntityCreater
{
    public DragonEntityCreater(Actor act) : base(act) => (needFx, partDataType) = (true, AvatarDataType.Enity);

    private protected override void OnBuilt()
    {
        if (actor.ActData is not DragonData { BelongID: not 0, BelongActor: { } owner } data) return;
        (data.MoveSpeed, data.AttackSpeed) = (owner.ActData.MoveSpeed, owner.ActData.AttackSpeed);
        actor.SkillTarget = owner.SkillTarget;
        var direction = ActorManager.Instance.GetActorByUID(owner.SkillTarget) is { } target
            ? (target.Pos - actor.Pos).Normalized() with { Y = 0 }
            : actor.Trans!.Forward;
        actor.EnqueueCommand(new SkillIndexMotionCommand(App.Current.Clock.Time)
        {
            startPos = actor.Pos,
            targetID = owner.SkillTarget,
            dir = direction,
        });
    }
}
