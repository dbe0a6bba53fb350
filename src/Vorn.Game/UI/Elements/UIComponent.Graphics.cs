using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Colour, text and sprite of an element. Text elements override the colour methods.</summary>
public partial class UIComponent
{
    readonly SpriteBinding sprite = new();
    Color cacheColor;

    internal Text? TextGraphic => textComp;

    /// <param name="isTemp">If true, the colour lasts only until the next <see cref="UpdateColor"/>.</param>
    [ForScripts]
    public virtual void SetColor(Color col, bool isTemp)
    {
        if (!isTemp) cacheColor = col;
        UpdateColor(col);
    }

    /// <summary>Applies the given colour (or the element's base colour, if null), tinted by the panel colour.</summary>
    public virtual void UpdateColor(Color? assignColor)
    {
        if (imageComp.Exists()) imageComp.Color = Tint(assignColor);
    }

    /// <param name="ignoreTemp">Returns the base colour instead of the displayed colour.</param>
    public virtual Color GetColor(bool ignoreTemp)
    {
        if (!hasReadElemData) return HasImageCompData ? Data.imageCompData!.color : Color.White;
        return ignoreTemp || !imageComp.Exists() ? cacheColor : imageComp.Color;
    }

    /// <summary>The alpha lasts only until the next <see cref="UpdateColor"/>.</summary>
    [ForScripts]
    public virtual void SetAlpha(float alpha)
    {
        if (imageComp.Exists()) imageComp.Color = imageComp.Color.WithAlpha(alpha);
    }

    [ForScripts]
    public virtual void SetText(string? str)
    {
        if (str == null || !textComp.Exists()) return;
        // Non-breaking spaces prevent wrapping at spaces.
        textComp.Content = Config.isReplaceBlank ? str.Replace(' ', '\u00A0') : str;
    }

    /// <param name="id">Text table id.</param>
    [ForScripts]
    public virtual void SetText(int id) => SetText(TextTable.GetTextByID(id));

    public void SetTextPresetData(ElemPresetData pdata)
    {
        if (!hasReadElemData || !textComp.Exists()) return;
        if (pdata.textId > 0) SetText(pdata.textId);
        if (pdata.textColor != Color.Clear)
        {
            // On a button, SetColor would tint the image, so colour the template's label directly.
            if (HasTextCompData && !imageComp.Exists()) SetColor(pdata.textColor, isTemp: false);
            else textComp.Color = pdata.textColor;
        }
        if (pdata.outlineId == 0) RecycleTextMaterialRes();
        else RequestOutline(pdata.outlineId);
    }

    /// <summary>The image is transparent until the sprite has loaded.</summary>
    /// <param name="spritePath">"atlas/sprite".</param>
    [ForScripts]
    public void SetImage(string? spritePath)
    {
        if (!imageComp.Exists() || string.IsNullOrEmpty(spritePath)) return;
        imageComp.Color = imageComp.Color.WithAlpha(0);
        sprite.Request(spritePath, OnSpriteResBack);
    }

    [ForScripts]
    public void SetImage(Sprite? sprite)
    {
        if (!imageComp.Exists()) return;
        this.sprite.Release();
        imageComp.Sprite = sprite;
    }

    /// <param name="spriteId">An id in <see cref="UIIDTable"/>.</param>
    [ForScripts]
    public void SetImage(int spriteId) => SetImage(UIIDTable.GetImagePathByID(spriteId));

    public void OnSpriteResBack(uint resIndex, SpriteRes res)
    {
        if (sprite.TryApply(resIndex, res, imageComp)) UpdateColor(null);
    }

    public void RecycleSpriteRes()
    {
        if (imageComp.Exists() && sprite.HasSprite) imageComp.Sprite = null;
        sprite.Release();
    }

    /// <summary>Multiplies the given colour (or the element's base colour, if null) by the panel colour.</summary>
    protected Color Tint(Color? assignColor)
    {
        var (own, panel) = (assignColor ?? cacheColor, UiPanel?.PanelColor ?? Color.White);
        return new Color(own.R * panel.R, own.G * panel.G, own.B * panel.B, own.A * panel.A);
    }
}
