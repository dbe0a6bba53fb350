using Vorn.UI;

namespace Vorn.Core;

/// <summary>A marker that counts down, such as a boss's tombstone.</summary>
public sealed class CountDownEntityCreater : ActorEntityCreater
{
    public CountDownEntityCreater(Actor act) : base(act)
    {
        needActorStateControl = false;
        entityID = (uint)act.TypeID;
        hudType = EHUDType.CountDown;
    }

    private protected override void OnBuilt() => TryCreateBuffFX();
}
