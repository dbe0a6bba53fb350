using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

// Pictures, sounds and what else the interface needs.
public static partial class StaticModuleFunc
{
    /// <summary>A picture out of bytes. One that is known by the name is taken as it is.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Sprite GetSpriteFromBytes(ByteArray bytes, int width, int height, string? spriteName)
    {
        var name = string.IsNullOrEmpty(spriteName) ? $"SpriteFromBytes{bytes.Data.Length}" : spriteName;
        return BytesTextureManager.Instance.GetSpriteFromDic(name) ?? MakeSprite(bytes.Data, width, height, name);
    }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsFileExistInPersistentDataPath(string fileName) =>
        App.Current.Files.Exists(PathManager.PersistentDataPath + fileName);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Sprite GetSpriteFromPersistentDataPath(string fileName, int width, int height)
    {
        var picture = App.Current.Files.Read(PathManager.PersistentDataPath + fileName)
            ?? throw new ScriptError($"There is no picture '{fileName}'.");
        return BytesTextureManager.Instance.GetSpriteFromDic(fileName) ?? MakeSprite(picture, width, height, fileName);
    }

    /// <summary>A downloaded picture, or else one of the package.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void GetSpriteFromAndroidResources(
        string fileName, int width, int height, BaseDelegate<string, Sprite?> callback) =>
        ResFileManager.Instance.LoadResTexture(fileName, width, height, callback);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void RemoveBytesTexture(string name) => BytesTextureManager.Instance.DestroyTexture(name);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void PlayBGSound(string name) => AudioManager.Instance.PlayBGSound(name);

    /// <param name="delay">Seconds.</param>
    /// <returns>For <see cref="StopUISound"/>; -1 when it isn't played.</returns>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int PlayUISound(string name, int delay, bool isLoop) => AudioManager.Instance.PlayUISound(name, delay, isLoop);

    /// <returns>For <see cref="StopUISound"/>; -1 when it isn't played.</returns>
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

    /// <summary>Where an effect of the interface stands on the screen.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Vector2 GetPosByFxId(int id) =>
        FxTable.GetBaseInfoByTypeID(id) is { } info ? FxTable.ChangeInfoToPos(info, null, null) : Vector2.Zero;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void DestoryHUDName() => HUDManager.Instance.DestoryHUDName(); // sic

    /// <summary>Also the controls of a fight.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetUICanShow(bool canShow) =>
        BloodUIManager.Instance.CanShow = BattleInputManager.Instance.CanShow = canShow;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetDupCanShowBlood(bool canShow) => BloodUIManager.Instance.dupCanShow = canShow;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetCrossServerTerritoryId(int id) => BloodUIManager.Instance.BossBloodPnl.SetCrossServerTerritoryId(id);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static object? BloodPlayerActorData() => BloodUIManager.Instance.playerActorData;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Camera? GetUICam() => UIRoot.Instance.UICam;

    /// <param name="point">In pixels of the screen.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Vector2 ScreenPointToLocalPoint(Transform rect, Vector2 point) =>
        rect.ToLocal(UIRoot.Instance.UICam.FromScreen(new Vector3(point, rect.Position.Z))).Xy();

    static Sprite MakeSprite(byte[] picture, int width, int height, string name)
    {
        // What is no picture is shown empty.
        var texture = App.Current.Pictures.Decode(picture, name)
            ?? new Texture2D(Math.Clamp(width, 1, 4096), Math.Clamp(height, 1, 4096));
        var sprite = new Sprite(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f)) { Name = name };
        BytesTextureManager.Instance.AddToTextureDic(name, texture, sprite);
        return sprite;
    }
}
