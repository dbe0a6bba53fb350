/*
 * Keeps the player's graphics, sound and display options in one shared PlayerSettings object and
 * opens them to scripts. Loading has two stages: LoadSetting handles options that need no
 * constants table, and LoadSettingWhenLuaTableLoaded handles those whose defaults come from it.
 * Most script methods go through the static properties, which assign the setting's Value. The
 * auto-loot filters and actor states are set on PlayerSettings directly and have no load step
 * here. FPSManager calls ReduceDisplayLevel when frames stay slow even at the low rate.
 */
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Player settings, plus the current display state of the player's actor. A changed setting is saved and applied
/// immediately. Scripts use the Get and Set methods; for integer flags, 1 means enabled.
/// </summary>
public static class GameSetting
{
    const int LowerLevelText = 7060;

    static PlayerSettings Data => Shared.Of<PlayerSettings>();

    /// <summary>
    /// Assigning Value is the path that saves and applies a setting. New setters should use these
    /// properties, unless the change must not outlast the run, as in ReduceDisplayLevel.
    /// </summary>
    public static int DisplayEnemise { get => Data.Enemies.Value; set => Data.Enemies.Value = value; } // sic
    public static int DisplayLevel { get => Data.DisplayLevel.Value; set => Data.DisplayLevel.Value = value; }
    public static float BGMVolume { get => Data.MusicVolume.Value; set => Data.MusicVolume.Value = value; }
    public static float SFXVolume { get => Data.SoundVolume.Value; set => Data.SoundVolume.Value = value; }
    public static int isUseDynamicView { get => Data.DynamicView.Value; set => Data.DynamicView.Value = value; }
    public static int isShowFX { get => Data.OthersEffects.Value; set => Data.OthersEffects.Value = value; }
    public static int isShowOwnFX { get => Data.OwnEffects.Value; set => Data.OwnEffects.Value = value; }
    public static int isShowTitle { get => Data.Titles.Value; set => Data.Titles.Value = value; }
    public static int DisplayOtherPlayers { get => Data.OtherPlayers.Value; set => Data.OtherPlayers.Value = value; }
    public static int DisplayWildPlayers { get => Data.WildPlayers.Value; set => Data.WildPlayers.Value = value; }
    public static int DisplayOthersFollower { get => Data.OthersFollowers.Value; set => Data.OthersFollowers.Value = value; }
    public static int HangUpViewFieldOpened { get => Data.HangUpView.Value; set => Data.HangUpView.Value = value; }
    /// <summary>
    /// A marker rather than a flag: IsFirstTimeInstall asks only whether it was ever saved, not
    /// what it holds. Saving it before that call would make a new installation look like an old
    /// one.
    /// </summary>
    public static string? HotDownResFlag { get => Data.HotUpdate.Value; set => Data.HotUpdate.Value = value; }

    [ForScripts]
    public static void Init() => LoadSetting();

    public static void LoadSetting()
    {
        Data.Enemies.LoadAndApply(1);
        // The default is read from Config at this moment, initially 4. Changing it later doesn't
        // alter a level that is already loaded.
        Data.DisplayLevel.LoadAndApply(Config.defaltLODLevel);
        Data.MusicVolume.LoadAndApply(1);
        Data.SoundVolume.LoadAndApply(1);
        Data.DynamicView.LoadAndApply(0);
        Data.OthersEffects.LoadAndApply(0);
        Data.OwnEffects.LoadAndApply(1);
        Data.Titles.LoadAndApply(1);
        // No default is saved for this setting: the scripts set it when they need it.
        if (Data.HangUpView.Saved) Data.HangUpView.LoadAndApply(0);
    }

    /// <summary>Loads the settings whose defaults come from the constants table.</summary>
    public static void LoadSettingWhenLuaTableLoaded()
    {
        // Must come before the two loads below, which use the defaults that it stores.
        SetDefaultDisplayPlayers();
        Data.OtherPlayers.Load(Data.OtherPlayersByDefault);
        Data.WildPlayers.Load(Data.WildPlayersByDefault);
        // The same order applies here: the default first, then the load that reads it.
        SetDefaultOthersFollower();
        Data.OthersFollowers.Load(Data.OthersFollowersByDefault);
    }

    public static void SetDefaultDisplayPlayers()
    {
        // Option 1 shows other players but not wild ones, 2 hides both and 3 shows both. Any other
        // number keeps the defaults already stored, so calling this again is harmless.
        var (others, wild) = ConstTable.DisplayPlayerDefaultOption switch
        {
            1 => (1, 0),
            2 => (0, 0),
            3 => (1, 1),
            _ => (Data.OtherPlayersByDefault, Data.WildPlayersByDefault),
        };
        // Only the defaults change here. The settings themselves pick them up when
        // LoadSettingWhenLuaTableLoaded loads them.
        Data.OtherPlayersByDefault = others;
        Data.WildPlayersByDefault = wild;
    }

    /// <summary>
    /// The table's sense is reversed: option 0 gives the default 1, shown, and any other option
    /// gives 0, hidden.
    /// </summary>
    public static void SetDefaultOthersFollower() =>
        Data.OthersFollowersByDefault = ConstTable.DisplayOthersFollowerDefaultOption == 0 ? 1 : 0;

    [ForScripts] public static void SetDisplayEnemise(bool shown) => DisplayEnemise = shown ? 1 : 0;
    /// <summary>
    /// Any non-zero value counts as shown, although the setter writes only 0 or 1.
    /// </summary>
    [ForScripts] public static bool GetDisplayEnemise() => DisplayEnemise != 0;
    [ForScripts] public static void SetDisplayOtherPlayers(bool shown) => DisplayOtherPlayers = shown ? 1 : 0;
    [ForScripts] public static bool GetDisplayOtherPlayers() => DisplayOtherPlayers != 0;
    [ForScripts] public static void SetDisplayWildPlayers(bool shown) => DisplayWildPlayers = shown ? 1 : 0;
    [ForScripts] public static bool GetDisplayWildPlayers() => DisplayWildPlayers != 0;
    /// <summary>
    /// Takes the integer flag as it is, unlike the bool setters above, so scripts must pass 1 or 0
    /// themselves.
    /// </summary>
    [ForScripts] public static void SetDisplayOthersFollower(int shown) => DisplayOthersFollower = shown;
    [ForScripts] public static int GetDisplayOthersFollower() => DisplayOthersFollower;

    /// <summary>An out-of-range level reapplies the current one.</summary>
    [ForScripts]
    public static void SetDisplayLevel(int level)
    {
        // A level in range goes through the property and is saved. Otherwise nothing is written,
        // and GlobalLOD is given the level in force, which may be one that ReduceDisplayLevel has
        // lowered.
        if (level is >= LevelSetting.Lowest and <= LevelSetting.Highest) DisplayLevel = level;
        else GlobalLOD.ChangeLODLevel(DisplayLevel);
    }

    [ForScripts] public static int GetDisplayLevel() => DisplayLevel;

    /// <summary>
    /// Lowers the display level by one for the rest of this run, and notifies the player. The saved level remains.
    /// </summary>
    public static void ReduceDisplayLevel()
    {
        // At the lowest level this returns without a message. That matters because FPSManager
        // starts counting again after each call and comes back after another 600 slow frames.
        if (DisplayLevel <= LevelSetting.Lowest) return;
        // Override leaves the saved level alone, whereas the property setter would carry the lower
        // level into the next run. Repeated calls build on each other: level 4 becomes 3, then 2,
        // as far as Lowest allows.
        Data.DisplayLevel.Override(DisplayLevel - 1);
        WarningTextManager.Instance.Show(LowerLevelText);
    }

    [ForScripts] public static void SetBGMVolume(float volume) => BGMVolume = volume;
    [ForScripts] public static float GetBGMVolume() => BGMVolume;
    [ForScripts] public static void SetSFXVolume(float volume) => SFXVolume = volume;
    [ForScripts] public static float GetSFXVolume() => SFXVolume;
    /// <summary>
    /// LoadSetting skips this setting until a value has been saved, so before that its state
    /// depends on scripts calling this.
    /// </summary>
    [ForScripts] public static void SetHangUpViewFieldOpened(int opened) => HangUpViewFieldOpened = opened;
    [ForScripts] public static int GetHangUpViewFieldOpened() => HangUpViewFieldOpened;
    [ForScripts] public static void SetUseDynamicView(int used) => isUseDynamicView = used;
    [ForScripts] public static int GetUseDynamicView() => isUseDynamicView;
    [ForScripts] public static void SetShowFX(int shown) => isShowFX = shown;
    [ForScripts] public static int GetShowFX() => isShowFX;
    [ForScripts] public static void SetShowOwnFX(int shown) => isShowOwnFX = shown;
    [ForScripts] public static int GetShowOwnFX() => isShowOwnFX;
    [ForScripts] public static void SetShowTitle(int shown) => isShowTitle = shown;
    [ForScripts] public static int GetShowTitle() => isShowTitle;

    // Auto-loot filters.
    [ForScripts] public static void SetWhiteAndBluePickState(int enable) => Data.WhiteAndBluePick = enable;
    [ForScripts] public static int GetWhiteAndBluePickState() => Data.WhiteAndBluePick;
    [ForScripts] public static void SetPurplePickState(int enable) => Data.PurplePick = enable;
    [ForScripts] public static int GetPurplePickState() => Data.PurplePick;
    [ForScripts] public static void SetOtherPickState(int enable) => Data.OtherPick = enable;
    [ForScripts] public static int GetOtherPickState() => Data.OtherPick;

    // Display state of the player's actor.
    public static void SetRideState(int enable) => Data.Ride = enable;
    public static int GetRideState() => Data.Ride;
    public static void SetMorph(int enable) => Data.Morph = enable;
    public static int GetMorphState() => Data.Morph;
    public static void SetCrossDess(int enable) => Data.CrossDress = enable; // sic
    public static int GetCrossDessState() => Data.CrossDress;

    /// <summary>True for the first call after an installation.</summary>
    [ForScripts]
    public static bool IsFirstTimeInstall()
    {
        // Has to be read before Load, which leaves a saved marker behind. On a new installation
        // the first call sees false and returns true; the next sees true and returns false.
        var wasSaved = Data.HotUpdate.Saved;
        CustomDebug.Log($"*************** hotRes 是否有热更过:{wasSaved}");
        Data.HotUpdate.Load("HotDownRes");
        return !wasSaved;
    }

    /// <summary>
    /// Script keys share the store with the game's own, such as "GAME_FPS" of FPSManager, so
    /// scripts need names that don't clash with those.
    /// </summary>
    [ForScripts] public static void SetPlayerPref(string key, string val) => App.Current.Preferences.SetString(key, val);

    /// <summary>Returns "" for a missing key.</summary>
    [ForScripts] public static string GetPlayerPref(string key) => App.Current.Preferences.GetString(key);
}
