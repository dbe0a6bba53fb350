/*
 * Checks the clock that follows the server, the test for a later day in the server's time zone,
 * and the countdown texts. SyncServerTime serializes a response and dispatches it through
 * NetworkEventManager, so it takes effect only between the manager's Init and Destroy. Server
 * times are in milliseconds, while time stamps and the zone offset are in seconds.
 */
using System.Globalization;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;

namespace Vorn.Game.Tests;

public sealed class TimeManagerTests : IDisposable
{
    const long Noon = 1_000_000_800; // 2001-09-09 02:00 UTC: 10:00 in the server's zone

    readonly GameStage stage = new();
    readonly TimeManager manager = TimeManager.Instance;

    public void Dispose() => stage.Dispose();

    static void SyncServerTime(long serverTime) => NetworkEventManager.Instance.InvokeCallBack(
        (int)EProtocol.SyncServerTimeRsp, ProtobufTool.PSerialize(new SyncServerTimeRsp { serverTime = serverTime }));

    [Fact]
    public void Clock_follows_the_latest_server_time_and_stops_with_the_manager()
    {
        Assert.Equal(Help.GetCurrentTimeStamp(), manager.NowTime);
        manager.Init();
        SyncServerTime(Noon * 1000);
        stage.Step(2);
        Assert.Equal((Noon + 2) * 1000, manager.NowTime);
        // The same time again sets the clock back by two seconds: the last message wins, not the
        // highest time.
        SyncServerTime(Noon * 1000);
        Assert.Equal(Noon * 1000, manager.NowTime);

        // Scripts post both integers and floats.
        NotificationManager.Instance.PostMessage(ENotificationInfo.timezone, 28800.0);
        manager.Destroy();
        // With the handler still registered, this would set the clock to 1970.
        SyncServerTime(0);
        Assert.Equal(Help.GetCurrentTimeStamp(), TimeManager.Instance.NowTime);
        Assert.Equal(28800, TimeManager.TimeZone);
    }

    /// <summary>
    /// The first two cases lie on either side of midnight. The last two rule out shortcuts: another
    /// day isn't enough, since the 8th is past, and the day of the month can't decide, since
    /// October 1 is later than September 9.
    /// </summary>
    [Theory]
    [InlineData("2001-09-09 23:59:59", false)]
    [InlineData("2001-09-10 00:00:00", true)]
    [InlineData("2001-09-08 10:00:00", false)]
    [InlineData("2001-10-01 00:00:00", true)]
    public void Next_day_starts_at_midnight_in_the_server_time_zone(string there, bool later)
    {
        manager.Init();
        SyncServerTime(Noon * 1000);
        TimeManager.TimeZone = 28800;
        // Takes the text as server time and goes back eight hours to UTC: midnight on the 10th
        // becomes 1000051200, which is still the 9th in UTC.
        var stamp = (long)(DateTime.Parse(there, CultureInfo.InvariantCulture) - DateTime.UnixEpoch).TotalSeconds - 28800;
        Assert.Equal(there, manager.StampToDataTime(stamp).ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture));
        Assert.Equal(later, manager.GetIsCrossDay(stamp));
    }

    /// <summary>
    /// Hours appear from 3600 seconds on. From 86400 on, days and hours replace minutes and
    /// seconds, and zero hours are dropped: 89999 is one day and 3599 seconds, so only the day
    /// remains. The d and h are replaced by the manager's own unit texts before comparing.
    /// </summary>
    [Theory]
    [InlineData(0, "00:00")]
    [InlineData(59, "00:59")]
    [InlineData(3599, "59:59")]
    [InlineData(3600, "01:00:00")]
    [InlineData(3661, "01:01:01")]
    [InlineData(86399, "23:59:59")]
    [InlineData(86400, "1d")]
    [InlineData(89999, "1d")]
    [InlineData(90000, "1d1h")]
    [InlineData(2 * 86400 + 23 * 3600, "2d23h")]
    public void Countdowns_omit_unneeded_units(long seconds, string text) =>
        Assert.Equal(text.Replace("d", manager.DayStr).Replace("h", manager.HourStr), manager.SecondToDHMS(seconds));
}
