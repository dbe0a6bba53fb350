using CusProtobuf;
using Vorn.UI;
using static Vorn.Core.TransformTask.ETransTaskState;

namespace Vorn.Core;

/// <summary>A player that has morphed into another entity. It carries no props.</summary>
public sealed class OnlineTransformEntityCreater : ActorEntityCreater
{
    public OnlineTransformEntityCreater(Actor act) : base(act)
    {
        (needAI, hudType, partDataType) = (true, EHUDType.PlayerOverheadName, AvatarDataType.Enity);
        IsDisguise = true;
        entityID = act.transTask?.targetEntityID ?? 0;
    }

    public override void Destroy()
    {
        if (isDestroied) return;
        base.Destroy();
        if (IsOwnPlayer) GameSetting.SetMorph(0);
    }

    protected override bool BeforeLoadMotionInfo()
    {
        actor.transTask?.state = Loading;
        return true;
    }

    protected override void OnActorResLoaded(string name, object? result)
    {
        actor.transTask?.FinishLoading(Loading, TransFinish);
        base.OnActorResLoaded(name, result);
    }

    protected override void CreateAI()
    {
        base.CreateAI();
        if (!LevelManager.Instance.IsRobotDuel) SkillsOnPlayerManager.Instance.UpdateSkillsInTransState();
    }

    private protected override void OnBuilt()
    {
        if (IsOwnPlayer) GameSetting.SetMorph(1);
        TryCreateBuffFX();
        TryCreateSceneFx();
        SetWaveColorForTrans();
        AnnouncePlayer(postsCommand: false);
    }

    void SetWaveColorForTrans() => actor.ActStateControl?.SetWaveColor(MorphTable.GetMorphColorByID(actor.ActData.ChModel));
}
