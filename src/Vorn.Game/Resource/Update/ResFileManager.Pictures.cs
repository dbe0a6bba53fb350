#pragma warning disable IDE0060 // Callers name the size that they expect; a picture has the one in its file.
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

// Loose pictures: downloaded ones, else those of the package.
public sealed partial class ResFileManager
{
    /// <param name="callback">Gets the name and the sprite, which is none when there is no such picture.</param>
    public void LoadResTexture(string name, int width, int height, BaseDelegate<string, Sprite?> callback) =>
        Load(name, isLocal: true, picture => callback(name, FindSprite(name, picture)));

    /// <param name="callback">Gets the name and the texture, which is none when there is no such picture.</param>
    /// <param name="loadLocal">Downloaded ones count, too.</param>
    public void LoadResTexture(string name, int width, int height, BaseDelegate<string, Texture2D?> callback, bool loadLocal) =>
        Load(name, loadLocal, picture =>
        {
            BytesTextureManager.Instance.AddToTextureDic(name, picture, null);
            callback(name, picture);
        });

    static void Load(string name, bool isLocal, Action<Texture2D?> next)
    {
        var file = isLocal ? App.Current.Files.Read(PathManager.PersistentDataPath + name) : null;
        var builtIn = PathManager.GetResourcesDownPath(name);
        if (file != null) next(App.Current.Pictures.Decode(file, name));
        else LoadController.Instance.LoadTextureFileAsset(builtIn, (_, loaded) => next(loaded as Texture2D));
    }

    /// <summary>One that was shown before is shown again.</summary>
    static Sprite? FindSprite(string name, Texture2D? picture)
    {
        var cache = BytesTextureManager.Instance;
        if (cache.GetSpriteFromDic(name) is { } known)
        {
            picture?.Destroy();
            return known;
        }
        if (picture == null) return null;
        var sprite = new Sprite(picture, new Rect(0, 0, picture.Width, picture.Height), new Vector2(0.5f)) { Name = name };
        cache.AddToTextureDic(name, picture, sprite);
        return sprite;
    }
}
