using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

// Pictures, fonts and what else the interface needs.
public static partial class StaticModuleFunc
{
    static FontCharacters Characters => State.Characters;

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

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void RemoveBytesTexture(string name) => BytesTextureManager.Instance.DestroyTexture(name);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void LoadCNText() => Characters.LoadCNText();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void UpdateFontTexture() => Characters.UpdateFontTexture();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void AppendText(string text) => Characters.Append(text);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Camera? GetUICam() => UIRoot.Instance.UICam;

    /// <param name="point">In pixels of the screen.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Vector2 ScreenPointToLocalPoint(Transform rect, Vector2 point) =>
        rect.ToLocal(UIRoot.Instance.UICam.FromScreen(new Vector3(point, rect.Position.Z))).Xy();

    static Sprite MakeSprite(byte[] picture, int width, int height, string name)
    {
        // What is no picture is shown empty.
        var texture = App.Current.Pictures.Decode(picture, name) ?? new Texture2D(Math.Clamp(width, 1, 4096), Math.Clamp(height, 1, 4096));
        var sprite = new Sprite(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f)) { Name = name };
        BytesTextureManager.Instance.AddToTextureDic(name, texture, sprite);
        return sprite;
    }
}
