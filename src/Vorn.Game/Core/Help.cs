using Vorn.Engine;

namespace Vorn.Core;

public static class Help
{
    static readonly DateTime Epoch = new(1970, 1, 1);

    public static void SetSeed(long se) => Shared.Of<RandomSequence>().Seed = se;

    public static int seed(int seed)
    {
        SetSeed(seed);
        return 0;
    }

    /// <summary>
    /// Returns the next value of the random sequence that all clients share. Each client seeds it with an action's timestamp
    /// before playing the action, so all get the same rolls.
    /// </summary>
    /// <returns>Ten-thousandths, from -20000 to 20000.</returns>
    public static long GetRandomByTime() => Shared.Of<RandomSequence>().Next();

    /// <summary>
    /// Milliseconds since 1970-01-01 in the device's local time. Uses the zone's UTC offset on that date, so the value does not
    /// jump with daylight saving time.
    /// </summary>
    public static long GetCurrentTimeStamp()
    {
        var clock = App.Current.Clock;
        return (clock.UtcNow - Epoch + clock.Zone.GetUtcOffset(Epoch)).Ticks / TimeSpan.TicksPerMillisecond;
    }

    /// <summary>Converts a timestamp to the server's time zone.</summary>
    /// <param name="timeStamp">Unix time in seconds.</param>
    public static DateTime TimeStamp2LocalDateTime(long timeStamp) =>
        Epoch.AddSeconds(timeStamp + ServerTimeZone.Current.Offset);
}
