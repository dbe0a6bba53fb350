using CusProtobuf;

namespace Vorn.Core;

/// <summary>The time-limited honour of players who have a high VIP level but have never recharged.</summary>
static class FreeVipHonor
{
    public const int MinVipLevel = 10;

    /// <summary>The constant that holds the honour's duration in seconds.</summary>
    const int freeVipHideTimeId = 44003;

    /// <summary>False without a record, like <see cref="HasExpired"/>.</summary>
    public static bool IsRunning => Record?.endTime >= NowSeconds;

    public static bool HasExpired => Record?.endTime < NowSeconds;

    static ActorManager Actors => ActorManager.Instance;

    static long NowSeconds => TimeManager.Instance.NowTime / 1000;

    static PFreeVipHonor? Record => Actors.FreeVipHonorList?.Find(static honor => honor.honorId == Config.specialTitleId);

    public static bool IsEntitled(Actor? actor) => actor is { ActData.vipLevel: >= MinVipLevel, IsFirstRecharge: false };

    /// <summary>Requests the honour from the server, and starts its time without waiting for the response.</summary>
    public static void Claim()
    {
        Actors.SendGetFreeVipHonorToServer();
        if (Actors.FreeVipHonorList is null or []) Actors.FreeVipHonorList = [new() { honorId = Config.specialTitleId }];
        Record?.endTime = (int)NowSeconds + (ConstText.Int(freeVipHideTimeId) ?? 0);
    }
}
