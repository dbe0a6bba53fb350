/*
 * Checks how FPSManager chooses the frame rate and how it lowers the settings when the game runs
 * slowly. Run plays frames of a given length and updates the manager once after each, so frame
 * counts in the tests equal updates. The manager keeps a moving average, and a long enough series
 * below the floor first gives up the high frame rate and then lowers the display level step by
 * step.
 */
using Vorn.Core;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

public sealed class FPSManagerTests : IDisposable
{
    /// <summary>
    /// Frame lengths in seconds, equal to 10 and 1000 frames per second.
    /// </summary>
    const double Slow = 0.1, Fast = 0.001;

    readonly GameStage stage = new();

    static FPSManager Manager => FPSManager.Instance;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Saved 1 means high and 2 means low, whatever the constant says; with nothing saved, the
    /// constant decides. The floor is 6 below the rate.
    /// </summary>
    [Theory]
    [InlineData(null, 0, false, 40, 34)]
    [InlineData(null, 1, true, 60, 54)]
    [InlineData(1, 0, true, 60, 54)]
    [InlineData(2, 1, false, 40, 34)]
    public void Saved_setting_overrides_the_constants(int? saved, int usual, bool high, int rate, int floor)
    {
        if (saved is { } choice) stage.App.Preferences.SetInt("GAME_FPS", choice);
        ConstTable.DefaultFrameRateMode = usual;
        Manager.Init();
        Assert.Equal((high, rate, floor, (float)rate), (Manager.IsHighFPS, Manager.DefaultFPS, Manager.LowFPS, Manager.CurFPS));
        Assert.Equal(rate, stage.App.TargetFrameRate);
        // Init must not store a rate taken from the constants, or it would later pass for the
        // player's choice.
        Assert.Equal(saved ?? -1, stage.App.Preferences.GetInt("GAME_FPS", -1));
    }

    [Fact]
    public void Sustained_low_frame_rate_lowers_one_setting_at_a_time()
    {
        GameSetting.Init();
        // Each frame moves the average by a twentieth: 60 * 0.95 + 10 * 0.05 = 57.5. The setting
        // drops on the 600th frame in a row below the floor, so 599 stay one short.
        Manager.SetFPS(toHighFPS: true, needSave: true);
        // The average hits the floor of 54 after two frames: 60, 57.5, 55.1, 52.9. A fast frame resets the count.
        Run(Slow, 2 + 599);
        // One fast frame lifts the average from about 10 to 59.5, above the floor, and it again
        // takes two slow frames to come back down.
        Run(Fast, 1);
        Run(Slow, 2 + 599);
        Assert.True(Manager.IsHighFPS);
        Run(Slow, 1);
        Assert.Equal((false, 40f), (Manager.IsHighFPS, Manager.CurFPS));

        // 40, 38.5, 37.1, 35.7, 34.4, 33.2.
        Run(Slow, 4 + 599);
        // The drop restarted the average at 40, and four frames stay above the new floor of 34
        // before counting begins.
        Assert.Equal(4, GameSetting.GetDisplayLevel());
        Run(Slow, 1);
        Assert.Equal(3, GameSetting.GetDisplayLevel());
        // Time enough for more than the two drops left, which shows that the level stops at 1.
        Run(Slow, 600 * 5);
        Assert.Equal((1, 40), (GameSetting.GetDisplayLevel(), Manager.DefaultFPS));

        // The next run starts with the player's own choice, which may also be the level that the guard has reached.
        var preferences = stage.App.Preferences;
        Assert.Equal((1, 4), (preferences.GetInt("GAME_FPS", -1), preferences.GetInt("DisplayLevelString", -1)));
        GameSetting.SetDisplayLevel(1);
        Assert.Equal(1, preferences.GetInt("DisplayLevelString", -1));
    }

    [Theory]
    [InlineData(2048, true)]
    [InlineData(2049, false)]
    public void Devices_up_to_2_GB_count_as_low_end(int memory, bool small)
    {
        // The stage from the field initialiser has the wrong device, so it is closed before
        // another is built. Dispose runs on it again after the test.
        stage.Dispose();
        using var device = new GameStage(setup => setup with { Device = new FakeDevice(memorySize: memory) });
        Assert.Equal(small, QualityUtils.IsLowMem);
    }

    void Run(double seconds, int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            stage.Step(seconds);
            Manager.Update();
        }
    }
}
