namespace Vorn.Core;

/// <summary>The times at which bosses come back. The scripts supply them, and totems count down to them.</summary>
public sealed class BossManager : Singleton<BossManager>
{
    // Server time in seconds, by boss id.
    readonly Dictionary<int, long> bossRefreshDict = [];

    /// <param name="refreshTime">In seconds since 1970, on the server's clock.</param>
    public void SetRefreshTime(int bossId, long refreshTime)
    {
        bossRefreshDict[bossId] = refreshTime;
        NotificationManager.Instance.PostMessage(ENotificationInfo.BossRefreshTimeUpdate, bossId);
    }

    /// <summary>Returns the seconds left: negative once the time has passed, and 0 for an unknown boss.</summary>
    public long GetRefreshTime(int bossId) =>
        bossRefreshDict.TryGetValue(bossId, out var time) ? time - (TimeManager.Instance.NowTime / 1000) : 0;
}
