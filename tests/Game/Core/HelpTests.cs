/*
 * Pins down the results of static helpers: seeded draws, timestamps, list comparison, vector
 * arithmetic and the parsing of colours, names and lists. The tests of random numbers and time
 * open a GameStage before they touch the seed, clock or zone; the others call the helpers without
 * one. The clock at the end makes the local time zone part of the test data, so the machine's own
 * zone does not decide the result.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public class HelpTests
{
    /// <summary>The second value of the second seed would be 15070 if it were rounded only once.</summary>
    [Theory]
    [InlineData(5, new long[] { 0, 13202, 16129, -4291 })]
    [InlineData(1699340875671, new long[] { -13702, 15071, -7956 })]
    [InlineData(-1, new long[] { 0, -2640, 2111, 8380 })]
    public void Seeded_random_sequence_is_deterministic(long seed, long[] draws)
    {
        using var stage = new GameStage();
        Help.SetSeed(seed);
        // The expected array only sets how many numbers are drawn; its values are ignored by the
        // lambda.
        Assert.Equal(draws, draws.Select(_ => Help.GetRandomByTime()));
    }

    /// <summary>
    /// The zone is 2 hours ahead in January and 3 in July, yet both cases expect 2 * 3600 * 1000 =
    /// 7,200,000 ms on top of UTC.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(7)]
    public void Timestamps_use_the_zone_offset_of_1970(int month)
    {
        var clock = new DaylightSavingClock(new DateTimeOffset(2026, month, 1, 0, 0, 0, TimeSpan.Zero));
        using var stage = new GameStage(setup => setup with { Time = clock });
        var sinceUtc = clock.GetUtcNow().ToUnixTimeMilliseconds();
        Assert.Equal(sinceUtc + (2 * 3600 * 1000), Help.GetCurrentTimeStamp());
    }

    [Fact]
    public void Dates_use_the_server_time_zone()
    {
        using var stage = new GameStage();
        TimeManager.TimeZone = 8 * 3600;
        // 1767225599 is one second before midnight UTC on 1 January 2026; TimeZone, given in
        // seconds, moves it 8 hours on to 07:59:59.
        Assert.Equal(new DateTime(2026, 1, 1, 7, 59, 59), Help.TimeStamp2LocalDateTime(1767225599));
    }

    [Fact]
    public void Lists_are_equal_when_all_their_elements_are()
    {
        // Null counts as an empty list.
        Assert.True(CompareList<int>.compare(null, (int[])[]));
        // NaN == NaN is false, so elements have to be compared in the manner of Equals.
        Assert.True(CompareList<float>.compare((float[])[1, float.NaN], [1, float.NaN]));
        Assert.False(CompareList<float>.compare([1f], new float[] { 1, 2 }));
        // The second b is a separate string object, so a comparison by reference would fail here.
        Assert.True(CompareList<string>.compare((List<string>)["a", "b"], ["a", new string('b', 1)]));
        Assert.False(CompareList<string>.compare((List<string>)["a", "b"], ["b", "a"]));
        Assert.False(CompareList<string?>.compare((List<string?>)[null], ["a"]));
    }

    [Fact]
    public void Adding_or_subtracting_a_Vector2_changes_only_x_and_y()
    {
        var position = new Vector3(1, 2, 3);
        Assert.Equal(new Vector3(11, 22, 3), position.Add(new Vector2(10, 20)));
        Assert.Equal(new Vector3(-9, -18, 3), position.Dec(new Vector2(10, 20)));
        Assert.Equal(new Vector3(2, 6, 12), position.Mul(new Vector3(2, 3, 4)));
    }

    /// <summary>
    /// A channel that is missing or unreadable becomes 0 and parsing still succeeds. Null or empty
    /// text returns false and sets the colour to 1, 1, 1.
    /// </summary>
    [Theory]
    [InlineData("1,0.5,x", true, 1, 0.5f, 0)]
    [InlineData("0.25", true, 0.25f, 0, 0)]
    [InlineData("", false, 1, 1, 1)]
    [InlineData(null, false, 1, 1, 1)]
    public void Colours_are_parsed_per_channel(string? text, bool read, float red, float green, float blue)
    {
        Assert.Equal(read, text.TryPraseColor(out var color));
        Assert.Equal(new Color(red, green, blue), color);
    }

    [Theory]
    [InlineData("rock@low", "rock")]
    [InlineData("a@b@2", "a@b")]
    [InlineData("@2", "@2")]
    [InlineData("rock", "rock")]
    [InlineData(null, "")]
    public void Version_suffix_is_removed_at_the_last_separator(string? name, string plain) =>
        Assert.Equal(plain, name.GetNameWithoutVersionSign());

    /// <summary>
    /// A space after a comma stays in its part, and an empty pair of brackets gives null, not an
    /// empty array.
    /// </summary>
    [Theory]
    [InlineData("[1,2,3]", new[] { "1", "2", "3" })]
    [InlineData("[a, b]", new[] { "a", " b" })]
    [InlineData("[,]", new[] { "", "" })]
    [InlineData("[]", null)]
    [InlineData("[", null)]
    [InlineData(null, null)]
    public void Simple_lists_are_split_at_commas(string? text, string[]? parts) => Assert.Equal(parts, text.JsonSimpleDecode());

    [Fact]
    public void Loading_image_names_are_numbered_except_the_first()
    {
        Assert.Equal("Loading/nalvi_start", ResourcesPath.GetAdTextureName(0, isPackage: true));
        Assert.Equal("Loading/nalvi_start2", ResourcesPath.GetAdTextureName(2, isPackage: true));
        Assert.Equal("nalvi_start.png", ResourcesPath.GetAdTextureName(0, isPackage: false));
        Assert.Equal("nalvi_start3.png", ResourcesPath.GetAdTextureName(3, isPackage: false));
    }

    /// <summary>UTC+2, with one hour of daylight saving time since 2000.</summary>
    sealed class DaylightSavingClock(DateTimeOffset now) : TimeProvider
    {
        static readonly TimeZoneInfo.TransitionTime March = TimeZoneInfo.TransitionTime.CreateFixedDateRule(default, 3, 1);
        static readonly TimeZoneInfo.TransitionTime October = TimeZoneInfo.TransitionTime.CreateFixedDateRule(default, 10, 1);

        /// <summary>
        /// No rule covers the years before 2000, so 1970 has the bare 2 hours. Adjustment rules
        /// accept only dates without a time of day, hence MaxValue.Date.
        /// </summary>
        public override TimeZoneInfo LocalTimeZone { get; } = TimeZoneInfo.CreateCustomTimeZone(
            "summer", TimeSpan.FromHours(2), "summer", "summer", "summer",
            [TimeZoneInfo.AdjustmentRule.CreateAdjustmentRule(
                new DateTime(2000, 1, 1), DateTime.MaxValue.Date, TimeSpan.FromHours(1), March, October)]);

        public override DateTimeOffset GetUtcNow() => now;
    }
}
