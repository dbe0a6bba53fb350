/*
 * Builds a badge from an image and a count text that is created only when first needed, and keeps
 * both objects across pooling. The constructor orders the sprite, SetParent attaches the badge to
 * an element, and Show or Hide switches it. Recycle parks the objects under the pool and gives the
 * sprite back, so the next SetParent orders it again. The sprite and the font arrive through
 * callbacks, which may come after the state has changed.
 */
using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>A notification badge at the upper right corner of an element, with an optional count.</summary>
public sealed class UIRedDot
{
    public const string PICTURE_NAME = "rtex_main/common_img_tippoint";

    /// <summary>Id of the dot's size in the constants table.</summary>
    const int SizeConstId = 80000;

    const float DefaultSize = 20, CountFontSize = 15;
    /// <summary>
    /// The count's index follows the image's, which places the number after the dot among the
    /// siblings.
    /// </summary>
    const int ImageSiblingIndex = 900, CountSiblingIndex = 901;

    readonly AssetBinding<FontLab, Font> font = new();
    readonly Image imageComp;
    Text? textComp;
    Transform? parent;
    SpriteRes? spriteRes;
    /// <summary>
    /// True from the order until the release, so it also covers the time in which the sprite is
    /// held.
    /// </summary>
    bool isSpriteRequested;

    public UIRedDot()
    {
        imageComp = CreateGraphic<Image>("img_red");
        RequestSprite();
    }

    static Vector2 GO_ANCHOR => Vector2.One;

    static Vector2 GO_ANCHOR_POSITION => new Vector2(-10) * UIRoot.ScaleFactorBaseOn720;

    /// <summary>
    /// Read when a graphic is created. If the constant is not a number, a scale factor of 1.5 gives
    /// 20 * 1.5 = 30 per side.
    /// </summary>
    static Vector2 GO_SIZE_DELTA
    {
        get
        {
            var isNumber = float.TryParse(ConstTable.GetContentByID(SizeConstId), CultureInfo.InvariantCulture, out var size);
            return new Vector2(isNumber ? size : DefaultSize) * UIRoot.ScaleFactorBaseOn720;
        }
    }

    /// <param name="parent">The element's transform.</param>
    public void SetParent(Transform parent)
    {
        this.parent = parent;
        RequestSprite();
        Attach(imageComp, ImageSiblingIndex);
        if (textComp != null) Attach(textComp, CountSiblingIndex);
    }

    /// <param name="count">Displayed only if positive.</param>
    public void Show(int count)
    {
        imageComp.Enabled = true;
        if (count > 0) textComp ??= CreateCountGameObject();
        if (textComp != null) textComp.Content = count > 0 ? count.ToString(CultureInfo.InvariantCulture) : "";
    }

    public void Hide()
    {
        imageComp.Enabled = false;
        if (textComp != null) textComp.Content = "";
    }

    /// <summary>
    /// The image's enabled state and the count's content carry over to the next use, so Show or
    /// Hide has to be called again then.
    /// </summary>
    public void Recycle()
    {
        ReleaseSprite();
        var pool = UIPool.Instance.UIRedDotPool;
        imageComp.Transform.SetParent(pool);
        textComp?.Transform.SetParent(pool);
        parent = null;
    }

    public void Destory() // sic
    {
        font.Release();
        imageComp.Object.DestroyNow();
        textComp?.Object.DestroyNow();
        ReleaseSprite();
    }

    public void OnSpriteResBack(uint resIndex, SpriteRes res)
    {
        // An order cannot be withdrawn here, so a sprite that arrives after a release is handed
        // back. If the dot was reused meanwhile, two orders are pending: the first arrival is kept
        // and the second returned.
        if (!isSpriteRequested || spriteRes != null)
        {
            UITextureResFactory.Instance.RecycleRes(res);
            return;
        }
        spriteRes = res;
        imageComp.Sprite = res.Value;
    }

    public void OnTextFontResBack(string name, object? obj)
    {
        if (obj is Font loaded) textComp!.Font = loaded;
    }

    static T CreateGraphic<T>(string name) where T : Graphic, new()
    {
        var graphic = App.Current.World.Create(name).Add<T>();
        var rect = graphic.Transform.Rect!;
        rect.AnchorMin = rect.AnchorMax = GO_ANCHOR;
        rect.SizeDelta = GO_SIZE_DELTA;
        return graphic;
    }

    /// <summary>Also needed on reuse: a pooled dot has released its sprite, and the atlas may have been unloaded.</summary>
    void RequestSprite()
    {
        if (isSpriteRequested) return;
        isSpriteRequested = true;
        UITextureResFactory.Instance.OrderSpriteRes(PICTURE_NAME, 0, OnSpriteResBack);
    }

    void ReleaseSprite()
    {
        // Clearing the flag lets the next RequestSprite order again and makes a late callback
        // return its sprite.
        isSpriteRequested = false;
        UITextureResFactory.Instance.RecycleRes(spriteRes);
        spriteRes = null;
    }

    void Attach(Graphic graphic, int siblingIndex)
    {
        graphic.Transform.SetParent(parent);
        graphic.Transform.LocalScale = Vector3.One;
        graphic.Transform.Rect!.Position = GO_ANCHOR_POSITION;
        graphic.Transform.SiblingIndex = siblingIndex;
    }

    Text CreateCountGameObject()
    {
        var text = CreateGraphic<Text>("tet_red");
        text.Size = ElementText.ScaleFontSize(CountFontSize);
        text.Wrap = false;
        text.Markup = false;
        text.Anchor = TextAnchor.MiddleCenter;
        // With no parent yet, SetParent attaches the text later.
        if (parent != null) Attach(text, CountSiblingIndex);
        // Assigned before the font is requested, because the callback dereferences this field and
        // would fail if it ran during the request.
        textComp = text;
        font.Request(UIAssetPaths.MainFont, OnTextFontResBack);
        return text;
    }
}
