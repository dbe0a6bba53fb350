namespace Vorn.Core;

/// <summary>A monster. Its overhead bar is shown by the fight, not by its creater.</summary>
public sealed class MonsterEntityCreater(Actor act) : ActorEntityCreater(act)
{
    private protected override void OnBuilt()
    {
        TryCreateBuffFX();
        if (actor.ActData.gotWeapons) Equip();
    }
}
