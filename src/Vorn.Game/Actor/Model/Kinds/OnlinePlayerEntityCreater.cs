using static Vorn.Core.TransformTask.ETransTaskState;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>A player in its own shape, also on the way back from a morph or a costume.</summary>
public sealed class OnlinePlayerEntityCreater : ActorEntityCreater
{
    public OnlinePlayerEntityCreater(Actor act) : base(act)
    {
        needAI = true;
        needDressLight = true;
        autoSetProp = true;
        hudType = EHUDType.PlayerOverheadName;
    }

    protected override bool BeforeLoadMotionInfo()
    {
        StartLoading(actor.transTask);
        StartLoading(actor.trankCrossDess);
        return true;
    }

    protected override void OnActorResLoaded(string name, object? result)
    {
        actor.transTask?.FinishLoading(BackLoading, Wait);
        actor.trankCrossDess?.FinishLoading(BackLoading, Wait);
        base.OnActorResLoaded(name, result);
    }

    private protected override void OnBuilt()
    {
        // Also on a hidden model: the effects start to play when it is shown.
        TryCreateBuffFX();
        TryCreateFantasyFX();
        TryCreateMedalHonorFX();
        TryCreateSceneFx();
        AnnouncePlayer(postsCommand: true);
    }

    /// <summary>A target that was left over would make the task ignore the next request for the same model.</summary>
    static void StartLoading(TransformTask? task)
    {
        task?.SetTargetID(0);
        task?.state = BackLoading;
    }
}
