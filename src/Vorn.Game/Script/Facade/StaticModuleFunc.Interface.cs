/*
 * Serves the scripts' UI needs: sprites from image data, sounds, effects, overhead names and
 * health bars. GetSpriteFromBytes and GetSpriteFromPersistentDataPath share a cache in
 * BytesTextureManager, keyed by name; on a miss MakeSprite decodes the image and registers it, and
 * RemoveBytesTexture drops it by the same name. Sounds go through AudioManager, which returns the
 * ids that StopUISound takes. Visibility switches are written into the HUD, health bar and battle
 * input managers, so none of that state is kept here.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

// Sprites, sounds and other UI helpers.
public static partial class StaticModuleFunc
{
    /// <summary>Decodes a sprite from image bytes, or returns the cached sprite of that name.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Sprite GetSpriteFromBytes(ByteArray bytes, int width, int height, string? spriteName)
    {
        // Without a name the data's length forms the cache key: 2048 bytes give
        // "SpriteFromBytes2048". That is also the name to pass to RemoveBytesTexture.
        var name = string.IsNullOrEmpty(spriteName) ? $"SpriteFromBytes{bytes.Data.Length}" : spriteName;
        // Decodes only when the cache has no sprite of this name; on a hit the bytes and the size
        // are ignored.
        return BytesTextureManager.Instance.GetSpriteFromDic(name) ?? MakeSprite(bytes.Data, width, height, name);
    }

    /// <summary>
    /// The name is appended to the path with no separator added, just as in
    /// GetSpriteFromPersistentDataPath, so the same name reaches the same file in both.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsFileExistInPersistentDataPath(string fileName) =>
        App.Current.Files.Exists(PathManager.PersistentDataPath + fileName);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Sprite GetSpriteFromPersistentDataPath(string fileName, int width, int height)
    {
        // The file is read before the cache is asked, so a missing file raises the script error
        // even if a sprite of that name is cached.
        var imageBytes = App.Current.Files.Read(PathManager.PersistentDataPath + fileName)
            ?? throw new ScriptError($"There is no image '{fileName}'.");
        // The key is the bare file name, not the full path, in the same cache that
        // GetSpriteFromBytes uses; equal names there and here mean the same sprite.
        return BytesTextureManager.Instance.GetSpriteFromDic(fileName) ?? MakeSprite(imageBytes, width, height, fileName);
    }

    /// <summary>Loads a downloaded image, falling back to the one in the package.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void GetSpriteFromAndroidResources(
        string fileName, int width, int height, BaseDelegate<string, Sprite?> callback) =>
        ResFileManager.Instance.LoadResTexture(fileName, width, height, callback);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void RemoveBytesTexture(string name) => BytesTextureManager.Instance.DestroyTexture(name);

    /// <summary>
    /// Returns no id, so StopUISound cannot be used on the music. If the manager returns null,
    /// there is no sound to mark and the call ends quietly.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void PlayBGSound(string name) => AudioManager.Instance.PlayBGSound(name)?.EndWhenReplaced();

    /// <param name="delay">Seconds.</param>
    /// <returns>An id for <see cref="StopUISound"/>; -1 if the sound is not played.</returns>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int PlayUISound(string name, int delay, bool isLoop) => AudioManager.Instance.PlayUISound(name, delay, isLoop);

    /// <returns>An id for <see cref="StopUISound"/>; -1 if the sound is not played.</returns>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int PlaySpeechSound(string name) => AudioManager.Instance.PlaySpeechSound(name);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void StopUISound(int id) => AudioManager.Instance.StopUISound(id);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void PauseAllSound() => AudioManager.Instance.PauseAllSound();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ResumeAllSound() => AudioManager.Instance.ResumeAllSound();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void StopUIFX(SceneObject effect) => EffectManager.Instance.StopEffect(effect);

    /// <summary>The screen position of a UI effect.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Vector2 GetPosByFxId(int id) =>
        FxTable.GetBaseInfoByTypeID(id) is { } info ? FxTable.ChangeInfoToPos(info, null, null) : Vector2.Zero;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void DestoryHUDName() => HUDManager.Instance.DestoryHUDName(); // sic

    /// <summary>Shows or hides the name over the player's own head.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    internal static void ShowOwnName(bool shown)
    {
        // Without a player the request is dropped, not remembered, so it has to be repeated once
        // the player exists.
        if (ActorManager.Instance.Player is not { } player) return;
        if (shown) HUDManager.Instance.ShowHUDName(player, EHUDType.PlayerOverheadName);
        else HUDManager.Instance.HideHUDName(player);
    }

    /// <summary>Allows or hides both the health bars and the combat controls.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetUICanShow(bool canShow) =>
        BloodUIManager.Instance.CanShow = BattleInputManager.Instance.CanShow = canShow;

    /// <summary>
    /// Separate from the CanShow flag that SetUICanShow writes: changing one leaves the other as it
    /// was.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetDupCanShowBlood(bool canShow) => BloodUIManager.Instance.dupCanShow = canShow;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetCrossServerTerritoryId(int id) => BloodUIManager.Instance.BossBloodPnl.SetCrossServerTerritoryId(id);

    /// <summary>
    /// Can be null, so scripts have to check the result before using it.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static ActorData? BloodPlayerActorData() => BloodUIManager.Instance.playerActorData;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Camera? GetUICam() => UIRoot.Instance.UICam;

    /// <param name="point">In screen pixels.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Vector2 ScreenPointToLocalPoint(Transform rect, Vector2 point) =>
        rect.ToLocalPoint(UIRoot.Instance.UICam.ScreenToWorld(new Vector3(point, rect.Position.Z))).Xy();

    /// <summary>
    /// Expects the caller to have checked the cache, since it decodes and registers each time. The
    /// size matters only for the blank texture and is clamped to 1 to 4096 per side: 0 becomes 1
    /// and 9000 becomes 4096, so a script's numbers can ask for neither an empty nor a huge
    /// texture.
    /// </summary>
    static Sprite MakeSprite(byte[] imageBytes, int width, int height, string name)
    {
        // Undecodable data gives a blank texture.
        var texture = App.Current.Images.Decode(imageBytes, name)
            ?? new Texture2D(Math.Clamp(width, 1, 4096), Math.Clamp(height, 1, 4096));
        // Registering the sprite lets the next request for this name skip decoding. A blank
        // texture is registered in the same way.
        return BytesTextureManager.Instance.AddSprite(name, texture);
    }
}
