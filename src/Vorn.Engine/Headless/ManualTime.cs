namespace Vorn.Engine.Headless;

/// <summary>A clock that stands still until it is told how much time has passed.</summary>
public sealed class ManualTime(DateTimeOffset? start = null) : TimeProvider
{
    readonly DateTimeOffset start = start ?? new DateTimeOffset(2026, 1, 1, 12, 0, 0, TimeSpan.Zero);
    TimeSpan passed;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public void Advance(double seconds) => passed += TimeSpan.FromSeconds(seconds);

    public override long GetTimestamp() => passed.Ticks;

    public override DateTimeOffset GetUtcNow() => start + passed;
}
