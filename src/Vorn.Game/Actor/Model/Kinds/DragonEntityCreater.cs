namespace Vorn.Core;

/// <summary>A dragon. It casts its first skill at its owner's target as soon as it appears.</summary>
public sealed class DragonEntityCreater : ActorEntityCreater
{
    public DragonEntityCreater(Actor act) : base(act)
    {
        needFx = true;
        partDataType = AvatarDataType.Enity;
    }

    private protected override void OnBuilt() => CompanionAttack.QueueForDragon(actor);
}
