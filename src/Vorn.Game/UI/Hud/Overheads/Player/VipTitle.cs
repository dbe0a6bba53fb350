using CusProtobuf;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Chooses the honour that shows a player's VIP level. From level 10 it is a free, time-limited one.</summary>
static class VipTitle
{
    /// <summary>The honour of VIP level 0; those of the levels 1 to 9 follow.</summary>
    const int FirstLevelHonorId = 10001;

    const int FreeHonorLevel = 10, specialTitleId = 10012;

    /// <summary>The constant that holds the free honour's duration in seconds.</summary>
    const int freeVipHideTimeId = 44003;

    static ActorManager Actors => ActorManager.Instance;

    static long NowSeconds => TimeManager.Instance.NowTime / 1000;

    /// <summary>Returns 0 for none. Claims the free honour from the server if it is due and there is no record yet.</summary>
    public static int GetHonorId(Actor actor)
    {
        var level = actor.ActData.vipLevel;
        if (level is > 0 and < FreeHonorLevel) return FirstLevelHonorId + level;
        if (!IsEntitledToFreeHonor(actor) || Actors.PlayerSvipLvl >= 1) return 0;
        if (Actors.FreeVipHonorList is { Count: > 0 }) return FindRecord()?.endTime >= NowSeconds ? specialTitleId : 0;

        Actors.SendGetFreeVipHonorToServer();
        var endTime = (int)NowSeconds + (ConstText.Int(freeVipHideTimeId) ?? 0);
        (Actors.FreeVipHonorList ??= []).Add(new PFreeVipHonor { honorId = Config.specialTitleId, endTime = endTime });
        return Config.specialTitleId;
    }

    public static bool HasExpired(Actor actor) => IsEntitledToFreeHonor(actor) && FindRecord()?.endTime < NowSeconds;

    static bool IsEntitledToFreeHonor(Actor actor) => actor is { ActData.vipLevel: >= FreeHonorLevel, IsFirstRecharge: false };

    static PFreeVipHonor? FindRecord() => Actors.FreeVipHonorList?.Find(static honor => honor.honorId == Config.specialTitleId);
}
