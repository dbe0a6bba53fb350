using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>
/// The sprite that one image shows, ordered by its path. Orders are numbered: whatever the order in which their answers come,
/// none replaces a newer one, and what isn't shown is given back.
/// </summary>
sealed class OrderedSprite
{
    SpriteRes? imageSpriteRes;
    uint usingSpriteIndex, reqingSpriteIndex;

    /// <summary>The image shows one that was ordered.</summary>
    public bool IsShown => imageSpriteRes != null;

    static UITextureResFactory Factory => UITextureResFactory.Instance;

    /// <param name="path">"atlas/sprite".</param>
    /// <param name="onBack">Is to hand the answer on to <see cref="Take"/>.</param>
    public void Order(string path, OnSpriteBack onBack) => Factory.OrderSpriteRes(path, ++reqingSpriteIndex, onBack);

    /// <summary>Shows an answer, unless it comes too late. An answer with the number 0 never does.</summary>
    /// <param name="image">None when there is nothing any more that could show it.</param>
    public bool Take(uint resIndex, SpriteRes res, Image? image)
    {
        if (!image.Exists() || (resIndex != 0 && resIndex < usingSpriteIndex))
        {
            Factory.RecycleRes(res);
            return false;
        }
        var former = imageSpriteRes;
        (usingSpriteIndex, imageSpriteRes) = (resIndex, res);
        image.Sprite = res.Value;
        Factory.RecycleRes(former);
        return true;
    }

    public void GiveBack()
    {
        Factory.RecycleRes(imageSpriteRes);
        imageSpriteRes = null;
    }

    /// <summary>No answer that is still to come is wanted.</summary>
    public void Forget() => usingSpriteIndex = ++reqingSpriteIndex;
}
