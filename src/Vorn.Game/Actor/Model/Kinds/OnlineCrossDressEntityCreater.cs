using Vorn.UI;
using static Vorn.Core.TransformTask.ETransTaskState;

namespace Vorn.Core;

/// <summary>A player in a costume, which replaces its parts and props.</summary>
public sealed class OnlineCrossDressEntityCreater : ActorEntityCreater
{
    public OnlineCrossDressEntityCreater(Actor act) : base(act)
    {
        (needAI, autoSetProp, hudType, partDataType) = (true, true, EHUDType.PlayerOverheadName, AvatarDataType.Config);
        IsDisguise = true;
        entityID = act.trankCrossDess?.targetEntityID ?? 0;
    }

    public override void Destroy()
    {
        if (isDestroied) return;
        base.Destroy();
        if (IsOwnPlayer) GameSetting.SetCrossDess(0);
    }

    protected override bool BeforeLoadMotionInfo()
    {
        actor.trankCrossDess?.state = Loading;
        return true;
    }

    protected override void OnActorResLoaded(string name, object? result)
    {
        actor.trankCrossDess?.FinishLoading(Loading, TransFinish);
        base.OnActorResLoaded(name, result);
    }

    private protected override void OnBuilt()
    {
        if (IsOwnPlayer) GameSetting.SetCrossDess(1);
        TryCreateBuffFX();
        TryCreateSceneFx();
        AnnouncePlayer(postsCommand: true);
        // The costume was called off while it was loading.
        if (actor.CrossDressId == 0) actor.TransCrossDresBack();
    }
}
