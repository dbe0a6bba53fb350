using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// What the player has set, and how the own actor is shown just now. A change is saved and reaches at once whoever acts on
/// it. Scripts use the Get and Set methods; where these take or answer a number, 1 is on.
/// </summary>
public static class GameSetting
{
    static PlayerSettings Own => Shared.Of<PlayerSettings>();

    public static int DisplayEnemise { get => Own.Enemies.Value; set => Own.Enemies.Value = value; } // sic
    public static int DisplayLevel { get => Own.DisplayLevel.Value; set => Own.DisplayLevel.Value = value; }
    public static float BGMVolume { get => Own.MusicVolume.Value; set => Own.MusicVolume.Value = value; }
    public static float SFXVolume { get => Own.SoundVolume.Value; set => Own.SoundVolume.Value = value; }
    public static int isUseDynamicView { get => Own.DynamicView.Value; set => Own.DynamicView.Value = value; }
    public static int isShowFX { get => Own.OthersEffects.Value; set => Own.OthersEffects.Value = value; }
    public static int isShowOwnFX { get => Own.OwnEffects.Value; set => Own.OwnEffects.Value = value; }
    public static int isShowTitle { get => Own.Titles.Value; set => Own.Titles.Value = value; }
    public static int DisplayOtherPlayers { get => Own.OtherPlayers.Value; set => Own.OtherPlayers.Value = value; }
    public static int DisplayWildPlayers { get => Own.WildPlayers.Value; set => Own.WildPlayers.Value = value; }
    public static int DisplayOthersFollower { get => Own.OthersFollowers.Value; set => Own.OthersFollowers.Value = value; }
    public static int HangUpViewFieldOpened { get => Own.HangUpView.Value; set => Own.HangUpView.Value = value; }
    public static string? HotDownResFlag { get => Own.HotUpdate.Value; set => Own.HotUpdate.Value = value; }

    public static void Init() => LoadSetting();

    public static void LoadSetting()
    {
        Own.Enemies.LoadAndApply(1);
        Own.DisplayLevel.LoadAndApply(Config.defaltLODLevel);
        Own.MusicVolume.LoadAndApply(1);
        Own.SoundVolume.LoadAndApply(1);
        Own.DynamicView.LoadAndApply(0);
        Own.OthersEffects.LoadAndApply(0);
        Own.OwnEffects.LoadAndApply(1);
        Own.Titles.LoadAndApply(1);
        // It has no default to save: scripts set it when they need it.
        if (Own.HangUpView.Saved) Own.HangUpView.LoadAndApply(0);
    }

    /// <summary>Loads what has its defaults in the constants table.</summary>
    public static void LoadSettingWhenLuaTableLoaded()
    {
        SetDefaultDisplayPlayers();
        Own.OtherPlayers.Load(Own.OtherPlayersByDefault);
        Own.WildPlayers.Load(Own.WildPlayersByDefault);
        SetDefaultOthersFollower();
        Own.OthersFollowers.Load(Own.OthersFollowersByDefault);
    }

    public static void SetDefaultDisplayPlayers() =>
        (Own.OtherPlayersByDefault, Own.WildPlayersByDefault) = ConstTable.DisplayPlayerDefaultOption switch
        {
            1 => (1, 0),
            2 => (0, 0),
            3 => (1, 1),
            _ => (Own.OtherPlayersByDefault, Own.WildPlayersByDefault),
        };

    public static void SetDefaultOthersFollower() =>
        Own.OthersFollowersByDefault = ConstTable.DisplayOthersFollowerDefaultOption == 0 ? 1 : 0;

    [ForScripts] public static void SetDisplayEnemise(bool shown) => DisplayEnemise = shown ? 1 : 0;
    [ForScripts] public static bool GetDisplayEnemise() => DisplayEnemise != 0;
    [ForScripts] public static void SetDisplayOtherPlayers(bool shown) => DisplayOtherPlayers = shown ? 1 : 0;
    [ForScripts] public static bool GetDisplayOtherPlayers() => DisplayOtherPlayers != 0;
    [ForScripts] public static void SetDisplayWildPlayers(bool shown) => DisplayWildPlayers = shown ? 1 : 0;
    [ForScripts] public static bool GetDisplayWildPlayers() => DisplayWildPlayers != 0;
    [ForScripts] public static void SetDisplayOthersFollower(int shown) => DisplayOthersFollower = shown;
    [ForScripts] public static int GetDisplayOthersFollower() => DisplayOthersFollower;

    /// <summary>A level that there isn't leaves the present one, which is applied again.</summary>
    [ForScripts]
    public static void SetDisplayLevel(int level)
    {
        if (level is >= LevelSetting.Lowest and <= LevelSetting.Highest) DisplayLevel = level;
        else GlobalLOD.ChangeLODLevel(DisplayLevel);
    }

    [ForScripts] public static int GetDisplayLevel() => DisplayLevel;

    /// <summary>One level down, if there is one.</summary>
    public static void ReduceDisplayLevel()
    {
        if (DisplayLevel > LevelSetting.Lowest) DisplayLevel--;
    }

    [ForScripts] public static void SetBGMVolume(float volume) => BGMVolume = volume;
    [ForScripts] public static float GetBGMVolume() => BGMVolume;
    [ForScripts] public static void SetSFXVolume(float volume) => SFXVolume = volume;
    [ForScripts] public static float GetSFXVolume() => SFXVolume;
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

    // What the automatic pick-up takes.
    [ForScripts] public static void SetWhiteAndBluePickState(int enable) => Own.WhiteAndBluePick = enable;
    [ForScripts] public static int GetWhiteAndBluePickState() => Own.WhiteAndBluePick;
    [ForScripts] public static void SetPurplePickState(int enable) => Own.PurplePick = enable;
    [ForScripts] public static int GetPurplePickState() => Own.PurplePick;
    [ForScripts] public static void SetOtherPickState(int enable) => Own.OtherPick = enable;
    [ForScripts] public static int GetOtherPickState() => Own.OtherPick;

    // How the own actor is shown.
    public static void SetRideState(int enable) => Own.Ride = enable;
    public static int GetRideState() => Own.Ride;
    public static void SetMorph(int enable) => Own.Morph = enable;
    public static int GetMorphState() => Own.Morph;
    public static void SetCrossDess(int enable) => Own.CrossDress = enable; // sic
    public static int GetCrossDessState() => Own.CrossDress;

    /// <summary>True for the first call after an installation.</summary>
    [ForScripts]
    public static bool IsFirstTimeInstall()
    {
        var known = Own.HotUpdate.Saved;
        CustomDebug.Log($"*************** hotRes 是否有热更过:{known}");
        Own.HotUpdate.Load("HotDownRes");
        return !known;
    }

    [ForScripts] public static void SetPlayerPref(string key, string val) => App.Current.Preferences.SetString(key, val);

    /// <summary>Empty when there is none.</summary>
    [ForScripts] public static string GetPlayerPref(string key) => App.Current.Preferences.GetString(key);
}
