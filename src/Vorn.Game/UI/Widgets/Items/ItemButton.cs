/*
 * Turns an item's property array into the images, labels and effect inside a button. The
 * constructor binds the template's images by position; SetItemIcon later reads the array and hands
 * it to the Show helpers, which toggle images and request sprites through ItemImage. Recycling
 * releases the sprites and the grey icon material, so OnReuse must run before the cell is filled
 * again. Teardown sets isDestroyed and reuse clears it; SetGray and the outline callback check it
 * before applying a material.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Displays an item in a button: icon, quality frame, stars, badges and labels.</summary>
public class ItemButton : BaseButton
{
    const string UP_ARROW_SPRITE_NAME = "rtex_item/item_arrow_up";
    const string DOWN_ARROW_SPRITE_NAME = "rtex_item/item_arrow_down";
    const string SQUARE_SELECT_SPRITE_NAME = "rtex_item/item_selected_square";
    const string CIRCLE_SELECT_SPRITE_NAME = "rtex_item/item_selected_circle";
    const string BAN_SPRITE_NAME = "rtex_item/item_ban";
    const string LOCK_SPRITE_NAME = "rtex_item/item_lock";
    const string STAR_SPRITE_NAME = "rtex_item/item_star";
    const string STAR_SPRITE_NAME2 = "rtex_item/item_star2";
    const string UNKNOWN_NAME = "rtex_common/spcard_unidentify_question"; // sic
    const string GLASS_MASK_NAME = "rtex_common/commom_glass_mask"; // sic
    const string GLASS_BG_NAME = "rtex_common/tex_honor_not_owned";

    /// <summary>Outside lists, the UI effect id is the item's effect number multiplied by this.</summary>
    const int EffectIdMultiplier = 100;

    // The template's image order matters; the constructor maps these fields to image indices.
    readonly ItemImage bgComp, selectComp, iconComp, banComp, lockComp, starComp, orderComp, arrowComp;
    readonly ItemImage linghukaPartComp, leftTopComp, unknownComp, glassComp, glassBgComp;
    /// <summary>
    /// OnRecycle releases exactly these images, so a new image field must be added here too or it
    /// would keep its sprite and stay visible after recycling.
    /// </summary>
    readonly ItemImage[] all;
    readonly ItemTexts texts;
    readonly AssetBinding<MaterialLab, Material> imageMat = new();
    bool isDestroyed;

    public ItemButton(ButtonView bv, ElementData elemData) : base(bv, elemData)
    {
        var images = bv.Object.GetAll<Image>();
        bgComp = ImageAt(0);
        selectComp = ImageAt(1);
        iconComp = ImageAt(2);
        banComp = ImageAt(3);
        lockComp = ImageAt(4);
        // Images 5 to 8 form one ItemImage, so they share a sprite and Show(count) can enable just
        // the first few.
        starComp = new ItemImage([.. images.Skip(5).Take(4)]);
        orderComp = ImageAt(9);
        arrowComp = ImageAt(10);
        linghukaPartComp = ImageAt(11);
        leftTopComp = ImageAt(12);
        unknownComp = ImageAt(13);
        glassComp = ImageAt(14);
        glassBgComp = ImageAt(15);
        all =
        [
            lockComp, selectComp, starComp, iconComp, linghukaPartComp, orderComp, leftTopComp, bgComp, banComp, arrowComp,
            unknownComp, glassComp, glassBgComp,
        ];
        // Skip the frame: it is the button's own image, already sized from the description.
        foreach (var image in images.Skip(1).Take(15)) image.Transform.Rect!.SizeDelta *= UIRoot.ScaleFactorBaseOn720;
        // Must follow the scaling above, because the stars copy the first star's size and are
        // spaced by its width.
        LayOutStars([.. images.Skip(5).Take(4)]);
        texts = new ItemTexts(bv.Object.GetAll<Text>());
        // The inherited SetText writes to this label.
        textComp = texts.Main;
        lockComp.RequestSprite(LOCK_SPRITE_NAME);
        SetItemIconSelected(0);

        // An index past the end gives an ItemImage without images, whose methods then have nothing
        // to act on, so a template with fewer images still works.
        ItemImage ImageAt(int index) => index < images.Count ? new ItemImage(images[index]) : new ItemImage();
    }

    public override void OnReuse()
    {
        isDestroyed = false;
        OnReset();
        // The frame is the button's own image, which shows the described sprite until an item is set.
        bgComp.Show(true);
        // Recycling released both sprites. ShowBadges only toggles the lock and never requests its
        // sprite, so it has to be restored here; the stars get a default that ShowBadges may
        // replace.
        if (!lockComp.HasSprite) lockComp.RequestSprite(LOCK_SPRITE_NAME);
        if (!starComp.HasSprite) starComp.RequestSprite(STAR_SPRITE_NAME);
    }

    public override void OnReset()
    {
        SetItemIconSelected(0);
        texts.Clear();
    }

    public override void OnRecycle()
    {
        foreach (var image in all) image.Release();
        SetGray(false);
    }

    public override void OnDestroy()
    {
        // Set before the cleanup, so that an outline material arriving later is not put on the
        // label.
        isDestroyed = true;
        texts.Destroy();
        textComp = null;
        OnRecycle();
        base.OnDestroy();
    }

    /// <remarks>An array shorter than <see cref="ItemProps.Count"/> is ignored.</remarks>
    /// <inheritdoc/>
    public override void SetItemIcon(int[]? iconProps, bool isInDyn)
    {
        if (iconProps is not { Length: >= ItemProps.Count }) return;
        var item = new ItemProps(iconProps);
        // Only picks the shape of the selection mark; whether it is visible is left to
        // SetItemIconSelected.
        selectComp.RequestSprite(item.ItemType == 0 ? SQUARE_SELECT_SPRITE_NAME : CIRCLE_SELECT_SPRITE_NAME);
        ShowIcon(item.Icon);
        ShowBadges(item);
        // Runs before the two names are set, because it blanks those labels for an item without
        // corners.
        ShowCorners(item);
        if (item.GlassName > 0) SetGlassName(TextTable.GetTextByID(item.GlassName));
        if (item.TickName > 0) SetTickName(TextTable.GetTextByID(item.TickName), item.TickStyle);
        ShowEffect(item.Effect, isInDyn);
    }

    /// <summary>
    /// Only the value 1 shows the mark; 0, 2 or a negative number hides it.
    /// </summary>
    public override void SetItemIconSelected(int selectedProp) => selectComp.Show(selectedProp == 1);

    /// <summary>
    /// Call this after SetItemIcon, which blanks the level and order labels when the item has no
    /// corners.
    /// </summary>
    public override void SetRightTopText(string? textContent) => ItemTexts.Set(texts.Level, textContent);

    public override void SetOrderText(string? textContent) => ItemTexts.Set(texts.Order, textContent);

    public void SetGlassName(string? textContent) => ItemTexts.Set(texts.GlassName, textContent);

    /// <param name="tickConfigId">Id in the font style table; 0 keeps the current style.</param>
    public void SetTickName(string? textContent, uint tickConfigId)
    {
        ItemTexts.Set(texts.TickName, textContent);
        if (texts.TickName is not { } tick || string.IsNullOrEmpty(textContent) || tickConfigId == 0) return;
        var size = FontInfoTable.GetFontInfoUIntByID((int)tickConfigId, "side");
        if (size > 0) tick.Size = ElementText.ScaleFontSize(size);
        var corners = FontInfoTable.GetFontConfigGradient(tickConfigId);
        tick.Object.GetOrAdd<TextEffect>().SetColors(corners[0], corners[1], corners[2], corners[3]);
        var outline = FontInfoTable.GetFontInfoUIntByID((int)tickConfigId, "outlineColor");
        // The material is delivered through a callback, possibly after the button is gone, hence
        // the check inside it.
        OutLineManager.Instance.OrderMaterialRes(outline, material =>
        {
            if (!isDestroyed) tick.Material = material;
        });
    }

    public override void SetChangeState(int state) => SetGray(state == UIComponent.STATE_GRAY);

    /// <summary>Greys out only the icon; the <see cref="ButtonView"/> handles the frame.</summary>
    public void SetGray(bool setToGray)
    {
        // A grey request on a destroyed button is treated as a release, so no new load starts.
        if (!setToGray || isDestroyed) RecycleIconMaterial();
        else if (iconComp.First != null) imageMat.Request(UIAssetPaths.GrayMaterial, OnIconMaterialBack);
    }

    public virtual void OnIconMaterialBack(string resPath, object? obj)
    {
        // First is not null here because SetGray requests the material only when the icon has an
        // image. A result that is not a Material is ignored.
        if (obj is Material material) iconComp.First!.Material = material;
    }

    public virtual void RecycleIconMaterial()
    {
        // Detach the material before releasing it, so the icon does not go on using a released
        // asset. IsLoaded has to be read before Release.
        if (imageMat.IsLoaded && iconComp.First.Exists()) iconComp.First.Material = null;
        imageMat.Release();
    }

    static void LayOutStars(Image[] stars)
    {
        for (var i = 1; i < stars.Length; i++)
        {
            var (first, star) = (stars[0].Transform, stars[i].Transform);
            star.Rect!.SizeDelta = first.Rect!.SizeDelta;
            // Offsets are counted from the first star: with a width of 20, the others sit 20, 40
            // and 60 to its right.
            star.Position = first.Position + new Vector3(i * first.Rect.Size.X, 0, 0);
        }
    }

    void ShowIcon(int id)
    {
        iconComp.Show(id > 0);
        if (id < 1) return;
        var path = UIIDTable.GetImagePathByID(id);
        if (string.IsNullOrEmpty(path)) CustomDebug.LogErrorFormat("[表格]找不到对应物品图标路径！(UIID:{0})", id);
        else iconComp.RequestSprite(path);
    }

    void ShowBadges(in ItemProps item)
    {
        bgComp.Show(item.Frame != null);
        if (item.Frame != null) bgComp.RequestSprite(item.Frame);
        lockComp.Show(item.IsLocked);
        banComp.Show(item.IsBanned);
        if (item.IsBanned) banComp.RequestSprite(BAN_SPRITE_NAME);
        arrowComp.Show(item.PointsUp || item.PointsDown);
        if (item.PointsUp || item.PointsDown)
        {
            // Up wins if both flags are set.
            arrowComp.RequestSprite(item.PointsUp ? UP_ARROW_SPRITE_NAME : DOWN_ARROW_SPRITE_NAME);
        }
        starComp.Show(item.Stars);
        starComp.RequestSprite(item.IsOfHighQuality ? STAR_SPRITE_NAME : STAR_SPRITE_NAME2);
        glassComp.Show(item.IsInGlass);
        glassBgComp.Show(item.IsInGlass);
        if (!item.IsInGlass) return;
        glassComp.RequestSprite(GLASS_MASK_NAME);
        glassBgComp.RequestSprite(GLASS_BG_NAME);
    }

    void ShowCorners(in ItemProps item)
    {
        orderComp.RequestSprite(item.OrderImage);
        // An id of 0 hides the image, which is how an item without corners loses its part and
        // top-left images. The order image above does not depend on HasCorners.
        linghukaPartComp.RequestSprite(item.HasCorners ? item.PartImage : 0);
        leftTopComp.RequestSprite(item.HasCorners ? item.LeftTopImage : 0);
        unknownComp.Show(item.IsUnknown);
        if (item.HasCorners && item.IsUnknown) unknownComp.RequestSprite(UNKNOWN_NAME);
        if (texts.TickName is { } tick) tick.Enabled = item.TickName > 0;
        if (item.HasCorners) return;
        foreach (var text in new[] { texts.Level, texts.Order, texts.GlassName, texts.TickName }) ItemTexts.Set(text, "");
    }

    void ShowEffect(int effect, bool isInDyn)
    {
        // Effect 7 becomes id 700 outside a list but is passed as 7 inside one, where a value
        // below 1 clears the effect instead.
        if (!isInDyn) buttonView.CreateEffect(effect * EffectIdMultiplier);
        else if (effect < 1) buttonView.ClearEffect();
        else buttonView.CreateDynamicUIEffect([effect]);
    }
}
