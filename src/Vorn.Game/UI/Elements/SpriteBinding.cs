using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>
/// Loads the sprite of one image by path. Requests are numbered, so a late result never replaces the result of a newer request.
/// Sprites that are not displayed are released.
/// </summary>
sealed class SpriteBinding
{
    SpriteRes? imageSpriteRes;
    uint usingSpriteIndex, requestedSpriteIndex;

    /// <summary>True while a loaded sprite is held.</summary>
    public bool HasSprite => imageSpriteRes != null;

    static UITextureResFactory Factory => UITextureResFactory.Instance;

    /// <param name="path">"atlas/sprite".</param>
    /// <param name="onLoaded">Must pass the result to <see cref="TryApply"/>.</param>
    public void Request(string path, OnSpriteBack onLoaded) => Factory.OrderSpriteRes(path, ++requestedSpriteIndex, onLoaded);

    /// <summary>Assigns a loaded sprite to the image unless the result is stale. Index 0 is never stale.</summary>
    /// <param name="image">If null or destroyed, the sprite is released.</param>
    public bool TryApply(uint resIndex, SpriteRes res, Image? image)
    {
        if (!image.Exists() || (resIndex != 0 && resIndex < usingSpriteIndex))
        {
            Factory.RecycleRes(res);
            return false;
        }
        var previous = imageSpriteRes;
        usingSpriteIndex = resIndex;
        imageSpriteRes = res;
        image.Sprite = res.Value;
        Factory.RecycleRes(previous);
        return true;
    }

    public void Release()
    {
        Factory.RecycleRes(imageSpriteRes);
        imageSpriteRes = null;
    }

    /// <summary>Marks all pending requests as stale.</summary>
    public void CancelPending() => usingSpriteIndex = ++requestedSpriteIndex;
}
