using Vorn.Engine;

namespace Vorn.Core;

public static class Help
{
    static readonly DateTime Start = new(1970, 1, 1);

    public static void SetSeed(long se) => Shared.Of<RandomSequence>().Seed = se;

    public static int seed(int seed)
    {
        SetSeed(seed);
        return 0;
    }

    /// <summary>
    /// The next draw of the sequence that all clients share: each seeds it with the time stamp of an action before it plays
    /// the action, so that all roll the same.
    /// </summary>
    /// <returns>Ten-thousandths, from -20000 to 20000.</returns>
    public static long GetRandomByTime() => Shared.Of<RandomSequence>().Next();

    /// <summary>
    /// Milliseconds since 1970 began on this device's clock. Its zone's offset is the one of that day, so that the count
    /// doesn't jump when summer time starts.
    /// </summary>
    public static long GetCurrentTimeStamp()
    {
        var clock = App.Current.Clock;
        return (clock.UtcNow - Start + clock.Zone.GetUtcOffset(Start)).Ticks / TimeSpan.TicksPerMillisecond;
    }

    /// <summary>The time that clocks in the server's zone show.</summary>
    /// <param name="timeStamp">Seconds since 1970 began in UTC.</param>
    public static DateTime TimeStamp2LocalDateTime(long timeStamp) =>
        Start.AddSeconds(timeStamp + ServerTimeZone.Current.Offset);
}
