/*
 * Checks the Config values that depend on the constants table or on the device's memory. Each test
 * builds its own stage first, and Tune then replaces the whole table with one row or none before
 * the value is read.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

public sealed class ConfigTests
{
    /// <summary>
    /// Each bound falls back on its own: in "[4000,fast]" only the upper one becomes 15000. Without
    /// the brackets the whole text is rejected and both defaults apply.
    /// </summary>
    [Theory]
    [InlineData(null, 5000, 15000)]
    [InlineData("[4000,16000]", 4000, 16000)]
    [InlineData("[4000,fast]", 4000, 15000)]
    [InlineData("[4000]", 4000, 15000)]
    [InlineData("4000,16000", 5000, 15000)]
    public void Attack_speed_range_comes_from_the_constants(string? row, float lowest, float highest)
    {
        using var stage = new GameStage();
        Tune(2009, row);
        Assert.Equal([lowest, highest], Config.AttackSpeedRange);
    }

    /// <summary>
    /// For example, 6000 / 10000 = 0.6. A negative value is refused in favour of the default 0.5.
    /// </summary>
    [Theory]
    [InlineData(null, 0.5f)]
    [InlineData("6000", 0.6f)]
    [InlineData("-1", 0.5f)]
    public void Attack_speed_power_is_in_ten_thousandths(string? row, float power)
    {
        using var stage = new GameStage();
        Tune(2010, row);
        Assert.Equal(power, Config.AttackSpeedPowNum, 1e-6f);
    }

    [Theory]
    [InlineData(2048, 80, 5)]
    [InlineData(4096, 100, 15)]
    public void Low_memory_device_clears_pools_sooner(int megabytes, float actors, float things)
    {
        using var stage = new GameStage(setup => setup with { Device = new FakeDevice(memorySize: megabytes) });
        Assert.Equal((actors, things), (Config.ActorInPoolClearTime, Config.GoInSceneClearTime));
    }

    static void Tune(uint id, string? content)
    {
        var rows = new OrderedDictionary<int, ConstECont>();
        // A null content leaves the table empty, which stands for a missing row.
        if (content != null) rows[(int)id] = new ConstECont { id = id, content = content };
        Shared.Of<ConstValues>().contents = rows;
    }
}
