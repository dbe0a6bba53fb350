/*
 * Derives both the timestamp and the wall clock from one elapsed span, so Advance moves them
 * together.
 */
namespace Vorn.Engine.Headless;

/// <summary>A time source that advances only when <see cref="Advance"/> is called.</summary>
public sealed class ManualTime(DateTimeOffset? start = null) : TimeProvider
{
    readonly DateTimeOffset start = start ?? new DateTimeOffset(2026, 1, 1, 12, 0, 0, TimeSpan.Zero);
    TimeSpan elapsed;

    /// <summary>
    /// Must match the unit of GetTimestamp, which returns TimeSpan ticks: Advance(1.5) adds
    /// 15,000,000.
    /// </summary>
    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public void Advance(double seconds) => elapsed += TimeSpan.FromSeconds(seconds);

    public override long GetTimestamp() => elapsed.Ticks;

    public override DateTimeOffset GetUtcNow() => start + elapsed;
}
