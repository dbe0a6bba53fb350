using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>One image of an item cell, or several that share a sprite. Transparent until the sprite has loaded.</summary>
/// <param name="images">Empty if the template lacks this image.</param>
sealed class ItemImage(params Image[] images)
{
    readonly SpriteBinding sprite = new();
    string? path;

    public Image? First => images.Length > 0 ? images[0] : null;

    public bool HasSprite => sprite.HasSprite;

    /// <summary>Enables the first <paramref name="count"/> images and disables the rest.</summary>
    public void Show(int count)
    {
        for (var i = 0; i < images.Length; i++) images[i].Enabled = i < count;
    }

    public void Show(bool isShown) => Show(isShown ? images.Length : 0);

    /// <param name="path">"atlas/sprite". A path that is already displayed or loading is not requested again.</param>
    public void RequestSprite(string? path)
    {
        if (path == this.path || First == null) return;
        this.path = path;
        SetAlpha(0);
        if (path != null) sprite.Request(path, OnSpriteBack);
    }

    /// <summary>Shows the sprite with this UI id; an id below 1 hides the images.</summary>
    public void RequestSprite(int id)
    {
        Show(id > 0);
        if (id > 0) RequestSprite(UIIDTable.GetImagePathByID(id));
    }

    /// <summary>Releases the sprite and hides the images.</summary>
    public void Release()
    {
        path = null;
        sprite.Release();
        sprite.CancelPending();
        foreach (var image in images) image.Sprite = null;
        SetAlpha(0);
        Show(false);
    }

    void OnSpriteBack(uint resIndex, SpriteRes res)
    {
        if (!sprite.TryApply(resIndex, res, First)) return;
        foreach (var image in images) image.Sprite = First!.Sprite;
        SetAlpha(1);
    }

    void SetAlpha(float alpha)
    {
        foreach (var image in images) image.Color = image.Color.WithAlpha(alpha);
    }
}
