namespace Vorn.Core;

/// <summary>A player in a costume, which replaces its parts and props.</summary>
public sealed class OnlineCrossDressEntityCreater : OnlineDisguiseEntityCreater
{
    public OnlineCrossDressEntityCreater(Actor act) : base(act, act.trankCrossDess)
    {
        autoSetProp = true;
        partDataType = AvatarDataType.Config;
    }

    private protected override void OnBuilt()
    {
        base.OnBuilt();
        AnnouncePlayer(postsCommand: true);
        // The costume was called off while it was loading.
        if (actor.CrossDressId == 0) actor.TransCrossDresBack();
    }

    private protected override void SetFlag(int enable) => GameSetting.SetCrossDess(enable);
}
