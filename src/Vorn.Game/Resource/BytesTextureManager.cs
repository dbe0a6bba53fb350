using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Owns textures that don't come from a bundle, such as images chosen by players or sent by servers. A texture is destroyed
/// as soon as it is replaced or removed.
/// </summary>
public sealed class BytesTextureManager
{
    readonly Dictionary<string, (Texture? Texture, Sprite? Sprite)> entries = [];

    public static BytesTextureManager Instance => Shared.Of<BytesTextureManager>();

    /// <param name="sprite">The texture's sprite, if the UI displays it.</param>
    public void AddToTextureDic(string texName, Texture? texture, Sprite? sprite)
    {
        var (oldTexture, oldSprite) = entries.GetValueOrDefault(texName);
        if (oldTexture != texture) oldTexture?.Destroy();
        if (oldSprite != sprite) oldSprite?.Destroy();
        entries[texName] = (texture, sprite);
    }

    /// <summary>Adds the texture with a new sprite that covers it.</summary>
    internal Sprite AddSprite(string name, Texture2D texture)
    {
        var sprite = new Sprite(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f)) { Name = name };
        AddToTextureDic(name, texture, sprite);
        return sprite;
    }

    public Texture? GetTextureFromDic(string texName) => entries.GetValueOrDefault(texName).Texture;

    public Sprite? GetSpriteFromDic(string name) => entries.GetValueOrDefault(name).Sprite;

    public void DestroyTexture(string texName)
    {
        AddToTextureDic(texName, null, null);
        entries.Remove(texName);
    }

    public void Destroy()
    {
        foreach (var name in entries.Keys.ToArray()) DestroyTexture(name);
    }
}
