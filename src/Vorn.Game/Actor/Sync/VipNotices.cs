using System.Globalization;

namespace Vorn.Core;

/// <summary>Applies the scripts' notices about the player's VIP standing, which shows in the overhead name.</summary>
static class VipNotices
{
    static ActorManager Actors => ActorManager.Instance;

    /// <param name="state">"1" once the player has recharged.</param>
    public static void FirstRechargeStateUpdate(string state)
    {
        Actors.IsFirstRecharge = state == "1";
        Actors.Player?.IsFirstRecharge = Actors.IsFirstRecharge;
        if (FreeVipHonor.IsEntitled(Actors.Player)) FreeVipHonor.Claim();
        ResetOwnName();
    }

    public static void SVipInfoChange(string level)
    {
        if (!short.TryParse(level, CultureInfo.InvariantCulture, out var parsed))
        {
            CustomDebug.LogError($"Ignored the super VIP level \"{level}\": it is not a 16-bit integer.");
            return;
        }
        Actors.PlayerSvipLvl = parsed;
        ResetOwnName();
    }

    static void ResetOwnName()
    {
        if (UserDataManager.Instance.playeruid is not 0 and var uid && Actors.GetActorByUID(uid) is { } player)
        {
            AppearanceNotices.ResetShowHudName(player);
        }
    }
}
