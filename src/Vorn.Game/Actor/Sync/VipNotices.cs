using System.Globalization;
using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>Applies the scripts' notices about the player's VIP standing, which shows in the overhead name.</summary>
static class VipNotices
{
    const int FreeHonorVipLevel = 10;

    /// <summary>The constant that holds the free honour's duration in seconds.</summary>
    const int FreeHonorDuration = 44003;

    static ActorManager Actors => ActorManager.Instance;

    /// <param name="state">"1" once the player has recharged.</param>
    public static void FirstRechargeStateUpdate(string state)
    {
        Actors.IsFirstRecharge = state == "1";
        Actors.Player?.IsFirstRecharge = Actors.IsFirstRecharge;
        if (Actors is { IsFirstRecharge: false, Player.ActData.vipLevel: >= FreeHonorVipLevel }) ClaimFreeHonor();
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

    static void ClaimFreeHonor()
    {
        Actors.SendGetFreeVipHonorToServer();
        var endTime = (int)(TimeManager.Instance.NowTime / 1000) + (ConstText.Int(FreeHonorDuration) ?? 0);
        Actors.FreeVipHonorList ??= [new PFreeVipHonor { honorId = Config.specialTitleId }];
        Actors.FreeVipHonorList.Find(static honor => honor.honorId == Config.specialTitleId)?.endTime = endTime;
    }

    static void ResetOwnName()
    {
        if (UserDataManager.Instance.playeruid is not 0 and var uid && Actors.GetActorByUID(uid) is { } player)
        {
            AppearanceNotices.ResetShowHudName(player);
        }
    }
}
