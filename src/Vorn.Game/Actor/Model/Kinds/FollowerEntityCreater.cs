using Vorn.UI;

namespace Vorn.Core;

/// <summary>A follower. Only the local player's gets an overhead, for its speech bubble.</summary>
public sealed class FollowerEntityCreater : ActorEntityCreater
{
    public FollowerEntityCreater(Actor act) : base(act)
    {
        needAI = true;
        var isOwn = act.ActData is FollowerData data && data.BelongID == UserDataManager.Instance.playeruid;
        hudType = isOwn ? EHUDType.Follower : EHUDType.None;
    }

    protected override void CreateAI() => actor.aiAgent ??= new FollowerAIAgent(actor);

    private protected override void OnBuilt() => TryCreateHaloFX();
}
