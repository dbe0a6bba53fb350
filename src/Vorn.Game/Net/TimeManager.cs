using System.Globalization;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// The server's clock, in milliseconds. Until the server has told its time, and after a return to the login, it is the
/// device's own.
/// </summary>
public sealed class TimeManager
{
    const long Hour = 3600, Day = 24 * Hour;
    const int MinuteText = 7902, HourText = 7903, DayText = 7904;

    string dayStr = "", hourStr = "", minStr = "";

    public static TimeManager Instance => Shared.Of<TimeManager>();

    /// <summary>The server's zone, in seconds east of Greenwich. The scripts tell it, and it outlives the manager.</summary>
    public static long TimeZone
    {
        get => ServerTimeZone.Current.Offset;
        set => ServerTimeZone.Current.Offset = value;
    }

    /// <summary>How far the server is ahead of the device.</summary>
    public long diffLocal { get; private set; }

    /// <summary>What the server told last.</summary>
    public long ServerTime { get; private set; }

    public long NowTime => Help.GetCurrentTimeStamp() + diffLocal;

    public string DayStr => Word(ref dayStr, DayText);

    public string HourStr => Word(ref hourStr, HourText);

    public string MinStr => Word(ref minStr, MinuteText);

    public void Init()
    {
        NetworkEventManager.Instance.RegisterEventHandler(EProtocol.SyncServerTimeRsp, UpdateTime);
        NotificationManager.Instance.AddMessage(ENotificationInfo.timezone, SetTimezone);
    }

    public void Destroy()
    {
        NetworkEventManager.Instance.RemoveEventHandler(EProtocol.SyncServerTimeRsp, UpdateTime);
        NotificationManager.Instance.RemoveMessage(ENotificationInfo.timezone, SetTimezone);
        Shared.Forget<TimeManager>();
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void UpdateTime(int id, byte[] body)
    {
        ServerTime = ProtobufTool.PDeserialize<SyncServerTimeRsp>(body).serverTime;
        diffLocal = ServerTime - Help.GetCurrentTimeStamp();
    }

    public void SetTimezone(int id, object? value) => TimeZone = Convert.ToInt64(value, CultureInfo.InvariantCulture);

    /// <param name="stamp">Seconds since 1970 began in UTC.</param>
    /// <returns>What clocks in the server's zone show then.</returns>
    public DateTime StampToDataTime(long stamp) => Help.TimeStamp2LocalDateTime(stamp); // sic

    /// <summary>Whether a moment lies on a later day than today, as days begin in the server's zone.</summary>
    /// <param name="stamp">Seconds since 1970 began in UTC.</param>
    public bool GetIsCrossDay(long stamp) => StampToDataTime(stamp) >= StampToDataTime(NowTime / 1000).Date.AddDays(1);

    /// <returns>Such as "59:59" or "01:00:00".</returns>
    public static string SecondToHMS(long seconds)
    {
        var minutes = $"{seconds % Hour / 60:D2}:{seconds % 60:D2}";
        return seconds < Hour ? minutes : $"{seconds / Hour:D2}:{minutes}";
    }

    /// <summary>The same below one day; from there on days and full hours, in words.</summary>
    public string SecondToDHMS(long seconds)
    {
        if (seconds < Day) return SecondToHMS(seconds);
        var hours = seconds % Day / Hour;
        return $"{seconds / Day}{DayStr}" + (hours < 1 ? "" : $"{hours}{HourStr}");
    }

    /// <summary>The words are to be read anew.</summary>
    public void ChangeLanguage() => dayStr = hourStr = minStr = "";

    static string Word(ref string known, int textId)
    {
        if (known == "") known = TextTable.GetTextByID(textId) ?? "";
        return known;
    }
}
