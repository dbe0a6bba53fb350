/*
 * Builds a morphed player from the parts of the entity description. Once built, the base class
 * stores the own player's flag and adds effects; then the model gets its morph colour and the
 * player is announced.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>A player that has morphed into another entity. It carries no props.</summary>
public sealed class OnlineTransformEntityCreater : OnlineDisguiseEntityCreater
{
    public OnlineTransformEntityCreater(Actor act) : base(act, act.transTask) => partDataType = AvatarDataType.Enity;

    protected override void CreateAI()
    {
        base.CreateAI();
        // In a robot duel the skill manager is not told about the morph.
        if (!LevelManager.Instance.IsRobotDuel) SkillsOnPlayerManager.Instance.UpdateSkillsInTransState();
    }

    private protected override void OnBuilt()
    {
        base.OnBuilt();
        SetWaveColorForTrans();
        AnnouncePlayer(postsCommand: false);
    }

    private protected override void SetFlag(int enable) => GameSetting.SetMorph(enable);

    void SetWaveColorForTrans() => actor.ActStateControl?.SetWaveColor(MorphTable.GetMorphColorByID(actor.ActData.ChModel));
}
