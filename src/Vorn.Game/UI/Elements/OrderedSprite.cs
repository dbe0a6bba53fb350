using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>
/// Loads the sprite of one image by path. Requests are numbered, so a late result never replaces the result of a newer request.
/// Sprites that are not displayed are released.
/// </summary>
sealed class OrderedSprite
{
    SpriteRes? imageSpriteRes;
    uint usingSpriteIndex, reqingSpriteIndex;

    /// <summary>True while a loaded sprite is held.</summary>
    public bool IsShown => imageSpriteRes != null;

    static UITextureResFactory Factory => UITextureResFactory.Instance;

    /// <param name="path">"atlas/sprite".</param>
    /// <param name="onBack">Must pass the result to <see cref="Take"/>.</param>
    public void Order(string path, OnSpriteBack onBack) => Factory.OrderSpriteRes(path, ++reqingSpriteIndex, onBack);

    /// <summary>Assigns a loaded sprite to the image unless the result is stale. Index 0 is never stale.</summary>
    /// <param name="image">If null or destroyed, the sprite is released.</param>
    public bool Take(uint resIndex, SpriteRes res, Image? image)
    {
        if (!image.Exists() || (resIndex != 0 && resIndex < usingSpriteIndex))
        {
            Factory.RecycleRes(res);
            return false;
        }
        var previous = imageSpriteRes;
        (usingSpriteIndex, imageSpriteRes) = (resIndex, res);
        image.Sprite = res.Value;
        Factory.RecycleRes(previous);
        return true;
    }

    public void GiveBack()
    {
        Factory.RecycleRes(imageSpriteRes);
        imageSpriteRes = null;
    }

    /// <summary>Marks all pending requests as stale.</summary>
    public void Forget() => usingSpriteIndex = ++reqingSpriteIndex;
}
