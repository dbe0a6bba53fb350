using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Owns pictures that come from no bundle: what players choose and what servers send. Replaced or removed, a picture is
/// destroyed at once.
/// </summary>
public sealed class BytesTextureManager
{
    readonly Dictionary<string, (Texture? Texture, Sprite? Sprite)> pictures = [];

    public static BytesTextureManager Instance => Shared.Of<BytesTextureManager>();

    /// <param name="sprite">Shows the texture, if it's to be shown by the interface.</param>
    public void AddToTextureDic(string texName, Texture? texture, Sprite? sprite)
    {
        var (oldTexture, oldSprite) = pictures.GetValueOrDefault(texName);
        if (oldTexture != texture) oldTexture?.Destroy();
        if (oldSprite != sprite) oldSprite?.Destroy();
        pictures[texName] = (texture, sprite);
    }

    public Texture? GetTextureFromDic(string texName) => pictures.GetValueOrDefault(texName).Texture;

    public Sprite? GetSpriteFromDic(string name) => pictures.GetValueOrDefault(name).Sprite;

    public void DestroyTexture(string texName)
    {
        AddToTextureDic(texName, null, null);
        pictures.Remove(texName);
    }

    public void Destroy()
    {
        foreach (var name in pictures.Keys.ToArray()) DestroyTexture(name);
    }
}
