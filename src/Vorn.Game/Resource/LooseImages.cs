using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Loads image files that are in no bundle. <see cref="BytesTextureManager"/> owns the results.</summary>
static class LooseImages
{
    static BytesTextureManager Cache => BytesTextureManager.Instance;

    /// <param name="loaded">Receives the cached sprite if there is one, and null if the image doesn't exist.</param>
    public static void LoadSprite(string name, Action<Sprite?> loaded) => Load(name, searchDownloads: true, texture =>
    {
        var cached = Cache.GetSpriteFromDic(name);
        if (cached != null) texture?.Destroy();
        loaded(cached ?? (texture == null ? null : Cache.AddSprite(name, texture)));
    });

    /// <param name="loaded">Receives null if the image doesn't exist.</param>
    public static void LoadTexture(string name, bool searchDownloads, Action<Texture2D?> loaded) =>
        Load(name, searchDownloads, texture =>
        {
            Cache.AddToTextureDic(name, texture, null);
            loaded(texture);
        });

    static void Load(string name, bool searchDownloads, Action<Texture2D?> loaded)
    {
        var file = searchDownloads ? App.Current.Files.Read(PathManager.PersistentDataPath + name) : null;
        var builtIn = PathManager.GetResourcesDownPath(name);
        if (file != null) loaded(App.Current.Images.Decode(file, name));
        else LoadController.Instance.LoadTextureFileAsset(builtIn, (_, texture) => loaded(texture as Texture2D));
    }
}
