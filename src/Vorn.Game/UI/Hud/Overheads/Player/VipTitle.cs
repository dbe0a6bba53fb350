using Vorn.Core;

namespace Vorn.UI;

/// <summary>Chooses the honour that shows a player's VIP level. From level 10 it is the <see cref="FreeVipHonor"/>.</summary>
static class VipTitle
{
    /// <summary>The honour of VIP level 0; those of the levels 1 to 9 follow.</summary>
    const int FirstLevelHonorId = 10001;

    const int specialTitleId = 10012;

    /// <summary>Returns 0 for none. Claims the free honour from the server if it is due and there is no record yet.</summary>
    public static int GetHonorId(Actor actor)
    {
        var (level, actors) = (actor.ActData.vipLevel, ActorManager.Instance);
        if (level is > 0 and < FreeVipHonor.MinVipLevel) return FirstLevelHonorId + level;
        if (!FreeVipHonor.IsEntitled(actor) || actors.PlayerSvipLvl >= 1) return 0;
        if (actors.FreeVipHonorList is { Count: > 0 }) return FreeVipHonor.IsRunning ? specialTitleId : 0;

        FreeVipHonor.Claim();
        return Config.specialTitleId;
    }

    public static bool HasExpired(Actor actor) => FreeVipHonor.IsEntitled(actor) && FreeVipHonor.HasExpired;
}
