using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>A picture of an item cell, or some that are always alike. It is clear until its sprite is there.</summary>
/// <param name="images">None when the template lacks it.</param>
sealed class ItemPicture(params Image[] images)
{
    readonly OrderedSprite sprite = new();
    string? path;

    public Image? First => images.Length > 0 ? images[0] : null;

    public bool HasSprite => sprite.IsShown;

    /// <summary>Shows as many of them as there are to be.</summary>
    public void Show(int count)
    {
        for (var i = 0; i < images.Length; i++) images[i].Enabled = i < count;
    }

    public void Show(bool isShown) => Show(isShown ? images.Length : 0);

    /// <param name="path">"atlas/sprite". What is shown or on its way already isn't ordered again.</param>
    public void Order(string? path)
    {
        if (path == this.path || First == null) return;
        this.path = path;
        SetAlpha(0);
        if (path != null) sprite.Order(path, OnSpriteBack);
    }

    /// <summary>Shows the picture of an id, if there is one.</summary>
    public void Order(int id)
    {
        Show(id > 0);
        if (id > 0) Order(Core.UIIDTable.GetImagePathByID(id));
    }

    /// <summary>Gives the sprite back and shows nothing.</summary>
    public void Release()
    {
        path = null;
        sprite.GiveBack();
        sprite.Forget();
        foreach (var image in images) image.Sprite = null;
        Show(false);
    }

    void OnSpriteBack(uint resIndex, SpriteRes res)
    {
        if (!sprite.Take(resIndex, res, First)) return;
        foreach (var image in images) image.Sprite = First!.Sprite;
        SetAlpha(1);
    }

    void SetAlpha(float alpha)
    {
        foreach (var image in images) image.Color = image.Color.WithAlpha(alpha);
    }
}
