using static Vorn.Core.TransformTask.ETransTaskState;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>A player in its own shape, also on the way back from a morph or a costume.</summary>
public sealed class OnlinePlayerEntityCreater : ActorEntityCreater
{
    public OnlinePlayerEntityCreater(Actor act) : base(act) =>
        (needAI, needDressLight, autoSetProp, hudType) = (true, true, true, EHUDType.PlayerOverheadName);

    protected override bool BeforeLoadMotionInfo()
    {
        MoveTasksTo(BackLoading);
        return true;
    }

    protected override void OnActorResLoaded(string name, object? result)
    {
        MoveTasksTo(Wait);
        base.OnActorResLoaded(name, result);
    }

    private protected override void OnBuilt()
    {
        if (!actor.IsHideModel)
        {
            TryCreateBuffFX();
            TryCreateFantasyFX();
            TryCreateMedalHonorFX();
            TryCreateSceneFx();
        }
        AnnouncePlayer(postsCommand: true);
    }

    void MoveTasksTo(TransformTask.ETransTaskState state)
    {
        actor.transTask?.state = state;
        actor.trankCrossDess?.state = state;
    }
}
