using Vorn.UI;
using static Vorn.Core.TransformTask.ETransTaskState;

namespace Vorn.Core;

/// <summary>A player who looks like something else for a while.</summary>
public abstract class OnlineDisguiseEntityCreater : ActorEntityCreater
{
    readonly TransformTask? task;

    private protected OnlineDisguiseEntityCreater(Actor act, TransformTask? task) : base(act)
    {
        this.task = task;
        entityID = task?.targetEntityID ?? 0;
        needAI = true;
        hudType = EHUDType.PlayerOverheadName;
        IsDisguise = true;
    }

    public override void Destroy()
    {
        if (isDestroied) return;
        base.Destroy();
        if (IsOwnPlayer) SetFlag(0);
    }

    protected override bool BeforeLoadMotionInfo()
    {
        task?.state = Loading;
        return true;
    }

    protected override void OnActorResLoaded(string name, object? result)
    {
        task?.FinishLoading(Loading, TransFinish);
        base.OnActorResLoaded(name, result);
    }

    private protected override void OnBuilt()
    {
        if (IsOwnPlayer) SetFlag(1);
        TryCreateBuffFX();
        TryCreateSceneFx();
    }

    /// <summary>Stores in the settings whether the own player wears this kind of disguise: 1 or 0.</summary>
    private protected abstract void SetFlag(int enable);
}
