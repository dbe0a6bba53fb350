using System.Globalization;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The timer on a main screen icon.</summary>
/// <param name="type">0: a countdown. 1: the time at which the function opens.</param>
/// <param name="time">In seconds of the server's clock; 0 for no timer.</param>
public readonly record struct TimeInfo(int type, long time)
{
    /// <summary>An opening time turns from a clock time into a countdown this many seconds before it comes.</summary>
    const int CountdownLead = 1800;

    const int AfterCountdownText = 6099999, AfterClockText = 273303;

    internal bool IsSet => time > 0;

    internal bool IsOpeningTime => type == 1;

    internal long SecondsLeft => time - (Clock.NowTime / 1000);

    static TimeManager Clock => TimeManager.Instance;

    /// <summary>The hour and minute of an opening time later today, or null if the timer shows a countdown.</summary>
    internal string? ClockText()
    {
        if (!IsOpeningTime || SecondsLeft <= CountdownLead || Clock.GetIsCrossDay(time)) return null;
        var (moment, suffix) = (Clock.StampToDataTime(time), TextTable.GetTextByID(AfterClockText));
        return string.Format(CultureInfo.InvariantCulture, "{0:D2}:{1:D2}{2}", moment.Hour, moment.Minute, suffix);
    }

    /// <summary>Null while the timer shows a clock time.</summary>
    internal string? CountdownText()
    {
        var left = SecondsLeft;
        if (type == 0) return Clock.SecondToDHMS(left);
        if (left >= CountdownLead && !Clock.GetIsCrossDay(time)) return null;
        return TimeManager.SecondToHMS(left) + TextTable.GetTextByID(AfterCountdownText);
    }
}
