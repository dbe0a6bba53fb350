#pragma warning disable IDE0060 // Callers pass the size they expect, but the image file determines the actual size.
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

// Loads loose image files, from the download folder if present and otherwise from the package.
public sealed partial class ResFileManager
{
    /// <param name="callback">Receives the name and the sprite, which is null if the image doesn't exist.</param>
    public void LoadResTexture(string name, int width, int height, BaseDelegate<string, Sprite?> callback) =>
        Load(name, isLocal: true, texture => callback(name, GetOrCreateSprite(name, texture)));

    /// <param name="callback">Receives the name and the texture, which is null if the image doesn't exist.</param>
    /// <param name="loadLocal">Also searches the download folder.</param>
    public void LoadResTexture(string name, int width, int height, BaseDelegate<string, Texture2D?> callback, bool loadLocal) =>
        Load(name, loadLocal, texture =>
        {
            BytesTextureManager.Instance.AddToTextureDic(name, texture, null);
            callback(name, texture);
        });

    static void Load(string name, bool isLocal, Action<Texture2D?> next)
    {
        var file = isLocal ? App.Current.Files.Read(PathManager.PersistentDataPath + name) : null;
        var builtIn = PathManager.GetResourcesDownPath(name);
        if (file != null) next(App.Current.Images.Decode(file, name));
        else LoadController.Instance.LoadTextureFileAsset(builtIn, (_, loaded) => next(loaded as Texture2D));
    }

    /// <summary>Returns the cached sprite if there is one (destroying the new texture), otherwise creates the sprite.</summary>
    static Sprite? GetOrCreateSprite(string name, Texture2D? texture)
    {
        var cache = BytesTextureManager.Instance;
        if (cache.GetSpriteFromDic(name) is { } known)
        {
            texture?.Destroy();
            return known;
        }
        if (texture == null) return null;
        var sprite = new Sprite(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f)) { Name = name };
        cache.AddToTextureDic(name, texture, sprite);
        return sprite;
    }
}
