using System.Globalization;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// The server clock, in milliseconds. It equals the device clock until the server sends its time, and again after a return
/// to the login screen.
/// </summary>
public sealed class TimeManager
{
    const long Hour = 3600, Day = 24 * Hour;
    const int MinuteText = 7902, HourText = 7903, DayText = 7904;

    readonly MessageHandlers handlers;
    readonly BusHandlers busHandlers;
    string dayStr = "", hourStr = "", minStr = "";

    public TimeManager()
    {
        handlers = new MessageHandlers((EProtocol.SyncServerTimeRsp, UpdateTime));
        busHandlers = new BusHandlers { Messages = [(ENotificationInfo.timezone, SetTimezone)] };
    }

    public static TimeManager Instance => Shared.Of<TimeManager>();

    /// <summary>The server's UTC offset in seconds. Set by the scripts; survives <see cref="Destroy"/>.</summary>
    public static long TimeZone
    {
        get => ServerTimeZone.Current.Offset;
        set => ServerTimeZone.Current.Offset = value;
    }

    /// <summary>Server time minus device time, in milliseconds.</summary>
    public long diffLocal { get; private set; }

    /// <summary>The last time value received from the server.</summary>
    public long ServerTime { get; private set; }

    public long NowTime => Help.GetCurrentTimeStamp() + diffLocal;

    public string DayStr => CachedText(ref dayStr, DayText);

    public string HourStr => CachedText(ref hourStr, HourText);

    public string MinStr => CachedText(ref minStr, MinuteText);

    public void Init()
    {
        handlers.Register();
        busHandlers.Register();
    }

    public void Destroy()
    {
        handlers.Remove();
        busHandlers.Remove();
        Shared.Forget<TimeManager>();
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void UpdateTime(int id, byte[] body)
    {
        ServerTime = ProtobufTool.PDeserialize<SyncServerTimeRsp>(body).serverTime;
        diffLocal = ServerTime - Help.GetCurrentTimeStamp();
    }

    public void SetTimezone(int id, object? value) => TimeZone = Convert.ToInt64(value, CultureInfo.InvariantCulture);

    /// <param name="stamp">Unix time in seconds.</param>
    /// <returns>The date and time in the server's time zone.</returns>
    public DateTime StampToDataTime(long stamp) => Help.TimeStamp2LocalDateTime(stamp); // sic

    /// <summary>Whether a timestamp falls on a later day than today, in the server's time zone.</summary>
    /// <param name="stamp">Unix time in seconds.</param>
    public bool GetIsCrossDay(long stamp) => StampToDataTime(stamp) >= StampToDataTime(NowTime / 1000).Date.AddDays(1);

    /// <returns>For example "59:59" or "01:00:00".</returns>
    public static string SecondToHMS(long seconds)
    {
        var minutes = $"{seconds % Hour / 60:D2}:{seconds % 60:D2}";
        return seconds < Hour ? minutes : $"{seconds / Hour:D2}:{minutes}";
    }

    /// <summary>Like <see cref="SecondToHMS"/> below one day; otherwise days and whole hours with localised units.</summary>
    public string SecondToDHMS(long seconds)
    {
        if (seconds < Day) return SecondToHMS(seconds);
        var hours = seconds % Day / Hour;
        return $"{seconds / Day}{DayStr}" + (hours < 1 ? "" : $"{hours}{HourStr}");
    }

    /// <summary>Clears the cached unit names.</summary>
    public void ChangeLanguage() => dayStr = hourStr = minStr = "";

    static string CachedText(ref string cached, int textId)
    {
        if (cached == "") cached = TextTable.GetTextByID(textId) ?? "";
        return cached;
    }
}
