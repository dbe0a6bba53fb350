/*
 * Checks that GameSetting stores, restores, limits and announces the player's settings. Run builds
 * a stage over the shared `preferences`, subscribes to the title notification and then calls
 * GameSetting.Init, so calling it twice in a test imitates a restart. Constants supply defaults
 * once the tables are loaded, but they must not override a choice the player has made.
 */
using Vorn.Core;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

public sealed class GameSettingTests
{
    /// <summary>
    /// Belongs to the test instance, not to a stage, so it outlives the first run; xUnit creates a
    /// new instance for each test.
    /// </summary>
    readonly MemoryFiles preferences = new("/preferences");
    int titleChanges;

    [Fact]
    public void Settings_persist_across_runs()
    {
        using (var stage = Run())
        {
            // The first call records the installation as seen, so the second already returns
            // false, as does the next run.
            Assert.True(GameSetting.IsFirstTimeInstall());
            Assert.False(GameSetting.IsFirstTimeInstall());
            Assert.Equal((true, 4), (GameSetting.GetDisplayEnemise(), GameSetting.GetDisplayLevel()));
            Assert.Equal((1, 1), (GameSetting.GetBGMVolume(), GameSetting.GetSFXVolume()));
            Assert.Equal((0, 1, 1), (GameSetting.GetShowFX(), GameSetting.GetShowOwnFX(), GameSetting.GetShowTitle()));
            GameSetting.SetDisplayEnemise(false);
            GameSetting.SetBGMVolume(0.25f);
            GameSetting.SetSFXVolume(0);
            GameSetting.SetShowOwnFX(0);
            GameSetting.SetHangUpViewFieldOpened(1);
            GameSetting.SetDisplayOthersFollower(2);
            GameSetting.SetPurplePickState(1);
            GameSetting.SetPlayerPref("hint", "seen");
            stage.Step();
        }
        using (Run())
        {
            // The saved choices checked below must survive this second loading step, which applies
            // the constants.
            GameSetting.LoadSettingWhenLuaTableLoaded();
            Assert.False(GameSetting.IsFirstTimeInstall());
            Assert.Equal((0.25f, 0), (GameSetting.GetBGMVolume(), GameSetting.GetSFXVolume()));
            Assert.Equal((false, 0), (GameSetting.GetDisplayEnemise(), GameSetting.GetShowOwnFX()));
            Assert.Equal((1, 2), (GameSetting.GetHangUpViewFieldOpened(), GameSetting.GetDisplayOthersFollower()));
            // This state was set to 1 in the first run but is not kept across runs.
            Assert.Equal(0, GameSetting.GetPurplePickState());
            Assert.Equal(("seen", ""), (GameSetting.GetPlayerPref("hint"), GameSetting.GetPlayerPref("other")));
        }
    }

    [Fact]
    public void Listeners_are_notified_when_a_setting_loads_or_changes()
    {
        using var stage = Run();
        // The 1 comes from Init itself, as Run subscribes before calling it.
        Assert.Equal(1, titleChanges);
        GameSetting.SetShowTitle(1);
        // Assigning the current value notifies nobody; only the real change to 0 does.
        Assert.Equal(1, titleChanges);
        GameSetting.SetShowTitle(0);
        Assert.Equal(2, titleChanges);
    }

    /// <summary>
    /// A request outside the range is ignored, not clamped: 0 and 6 both leave the default 4.
    /// Reducing takes one step down and stops at 1.
    /// </summary>
    [Theory]
    [InlineData(3, 3, 2)]
    [InlineData(1, 1, 1)]
    [InlineData(0, 4, 3)]
    [InlineData(6, 4, 3)]
    public void The_display_level_stays_between_1_and_5(int requested, int level, int reduced)
    {
        using var stage = Run();
        GameSetting.SetDisplayLevel(requested);
        Assert.Equal(level, GameSetting.GetDisplayLevel());
        GameSetting.ReduceDisplayLevel();
        Assert.Equal(reduced, GameSetting.GetDisplayLevel());
    }

    [Fact]
    public void Invalid_saved_level_is_corrected()
    {
        using var stage = Run();
        stage.App.Preferences.SetInt("DisplayLevelString", 9);
        GameSetting.LoadSetting();
        // A saved value that is too high is clamped to the nearest limit, unlike a request through
        // SetDisplayLevel, which would be dropped.
        Assert.Equal(5, GameSetting.GetDisplayLevel());
    }

    // Until the player chooses, the constants set which actors are visible; an unknown value is ignored.
    [Theory]
    [InlineData(1, 0, true, false, 1)]
    [InlineData(2, 1, false, false, 0)]
    [InlineData(3, 0, true, true, 1)]
    [InlineData(5, 0, true, true, 1)]
    public void Constants_set_the_default_actor_visibility(int players, int followers, bool others, bool wild, int followersShown)
    {
        using var stage = Run();
        // Before the constants are applied, other players are hidden.
        Assert.False(GameSetting.GetDisplayOtherPlayers());
        ConstTable.DisplayPlayerDefaultOption = players;
        ConstTable.DisplayOthersFollowerDefaultOption = followers;
        GameSetting.LoadSettingWhenLuaTableLoaded();
        // Option 1 shows other players but not wild ones, 2 hides both and 3 shows both; 5 ends up
        // like 3. The follower constant is inverted: 0 gives 1 and 1 gives 0.
        Assert.Equal(
            (others, wild, followersShown),
            (GameSetting.GetDisplayOtherPlayers(), GameSetting.GetDisplayWildPlayers(), GameSetting.GetDisplayOthersFollower()));

        // The opposite of the default is chosen, so the second load would visibly undo it if the
        // constants still took part.
        GameSetting.SetDisplayOtherPlayers(!others);
        GameSetting.LoadSettingWhenLuaTableLoaded();
        Assert.Equal(!others, GameSetting.GetDisplayOtherPlayers());
    }

    /// <summary>Simulates one run of the game; saved settings carry over to the next run.</summary>
    GameStage Run()
    {
        var stage = new GameStage(setup => setup with { Preferences = preferences });
        // Must come before Init, or the notification sent while loading would be missed.
        NotificationManager.Instance.AddMessage(ENotificationInfo.UpdateIfShowHonor, (_, _) => titleChanges++);
        GameSetting.Init();
        return stage;
    }
}
