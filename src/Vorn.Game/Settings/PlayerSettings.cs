/*
 * Ties each stored setting to the preference key it is saved under and, for most of them, to a
 * callback that passes a new value on. Assigning Value writes the preference, updates the field
 * and then runs the callback. The callbacks look up their manager only when they run, so creating
 * this object needs none of the managers. The plain integers at the end have neither a key nor a
 * callback.
 */
namespace Vorn.Core;

/// <summary>The storage behind <see cref="GameSetting"/>: each setting with its preference key and change callback.</summary>
sealed class PlayerSettings
{
    public IntSetting Enemies { get; } =
        new("DisplayEnemise", static shown => ActorManager.Instance.SetDisplayEnemies(shown == 1));
    /// <summary>
    /// Has its own type because loading clamps it: a saved 9 loads as 5, and a saved 0 as 1.
    /// </summary>
    public IntSetting DisplayLevel { get; } = new LevelSetting();
    public FloatSetting MusicVolume { get; } =
        new("BGMVolumeString", static volume => AudioManager.Instance.ChangeBGMVolume(volume));
    public FloatSetting SoundVolume { get; } =
        new("SFXVolumeString", static volume => AudioManager.Instance.ChangeAFXVolume(volume));
    /// <summary>
    /// Without a callback, a change is only saved, so its consumers have to read Value.
    /// </summary>
    public IntSetting DynamicView { get; } = new("UseDynamicView");
    public IntSetting OthersEffects { get; } = new("ShowFX");
    public IntSetting OwnEffects { get; } = new("ShowOwnFX");
    /// <summary>
    /// The message carries no value. Receivers that read the setting already see the new one,
    /// because it is stored before the callback runs.
    /// </summary>
    public IntSetting Titles { get; } =
        new("ShowTitleString", static _ => NotificationManager.Instance.PostMessage(ENotificationInfo.UpdateIfShowHonor, null));
    public IntSetting OtherPlayers { get; } =
        new("DisplayOtherPlayers", static shown => ActorManager.Instance.SetDisplayOtherPlayer(shown == 1));
    public IntSetting WildPlayers { get; } =
        new("DisplayWildPlayers", static shown => ActorManager.Instance.SetDisplayWildPlayer(shown == 1));
    public IntSetting OthersFollowers { get; } =
        new("DisplayOthersFollower", static shown => ActorManager.Instance.SetDisplayOthersFollower(shown == 1));
    public IntSetting HangUpView { get; } = new("HangUpViewField");
    public TextSetting HotUpdate { get; } = new("HotDownRes");

    // Visibility defaults; replaced by values from the constants table once it is loaded.
    public int OtherPlayersByDefault { get; set; } = 1;
    public int WildPlayersByDefault { get; set; } = 1;
    public int OthersFollowersByDefault { get; set; } = 1;

    // Never saved.
    public int WhiteAndBluePick { get; set; }
    public int PurplePick { get; set; }
    public int OtherPick { get; set; }
    public int Ride { get; set; }
    public int Morph { get; set; }
    public int CrossDress { get; set; }
}
