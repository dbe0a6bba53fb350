using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Colour, text and picture of an element. Kinds that show text override what is about colour.</summary>
public partial class UIComponent
{
    readonly OrderedSprite sprite = new();
    Color cacheColor;

    /// <summary>What shows its text.</summary>
    internal Text? TextGraphic => textComp;

    /// <param name="isTemp">Until the next <see cref="UpdateColor"/>.</param>
    [ForScripts]
    public virtual void SetColor(Color col, bool isTemp)
    {
        if (!isTemp) cacheColor = col;
        UpdateColor(col);
    }

    /// <summary>Shows a colour, or its own one, through that of the panel.</summary>
    public virtual void UpdateColor(Color? assignColor)
    {
        if (imageComp.Exists()) imageComp.Color = Tint(assignColor);
    }

    /// <param name="ignoreTemp">Its own colour, whatever it shows now.</param>
    public virtual Color GetColor(bool ignoreTemp)
    {
        if (!hasReadElemData) return HasImageCompData ? Data.imageCompData!.color : Color.White;
        return ignoreTemp || !imageComp.Exists() ? cacheColor : imageComp.Color;
    }

    /// <summary>Until the next <see cref="UpdateColor"/>.</summary>
    [ForScripts]
    public virtual void SetAlpha(float alpha)
    {
        if (imageComp.Exists()) imageComp.Color = imageComp.Color.WithAlpha(alpha);
    }

    [ForScripts]
    public virtual void SetText(string? str)
    {
        if (str == null || !textComp.Exists()) return;
        // Lines don't break at the other kind of blank.
        textComp.Content = Config.isReplaceBlank ? str.Replace(' ', '\u00A0') : str;
    }

    /// <param name="id">Of the text table.</param>
    [ForScripts]
    public virtual void SetText(int id) => SetText(TextTable.GetTextByID(id));

    public void SetTextPresetData(ElemPresetData pdata)
    {
        if (!hasReadElemData || !textComp.Exists()) return;
        if (pdata.textId > 0) SetText(pdata.textId);
        if (pdata.textColor != Color.Clear)
        {
            // The colour of a button is that of its picture; its words came with the template.
            if (HasTextCompData && !imageComp.Exists()) SetColor(pdata.textColor, isTemp: false);
            else textComp.Color = pdata.textColor;
        }
        if (pdata.outlineId == 0) RecycleTextMaterialRes();
        else OrderOutline(pdata.outlineId);
    }

    /// <summary>The image is clear until its sprite is there.</summary>
    /// <param name="spritePath">"atlas/sprite".</param>
    [ForScripts]
    public void SetImage(string? spritePath)
    {
        if (!imageComp.Exists() || string.IsNullOrEmpty(spritePath)) return;
        imageComp.Color = imageComp.Color.WithAlpha(0);
        sprite.Order(spritePath, OnSpriteResBack);
    }

    [ForScripts]
    public void SetImage(Sprite? sprite)
    {
        if (!imageComp.Exists()) return;
        this.sprite.GiveBack();
        imageComp.Sprite = sprite;
    }

    /// <param name="spriteId">Of the table of interface ids.</param>
    [ForScripts]
    public void SetImage(int spriteId) => SetImage(UIIDTable.GetImagePathByID(spriteId));

    public void OnSpriteResBack(uint resIndex, SpriteRes res)
    {
        if (sprite.Take(resIndex, res, imageComp)) UpdateColor(null);
    }

    public void RecycleSpriteRes()
    {
        if (imageComp.Exists() && sprite.IsShown) imageComp.Sprite = null;
        sprite.GiveBack();
    }

    /// <summary>A colour, or else the element's own, as it looks in this panel.</summary>
    protected Color Tint(Color? assignColor)
    {
        var (own, panel) = (assignColor ?? cacheColor, UiPanel?.PanelColor ?? Color.White);
        return new Color(own.R * panel.R, own.G * panel.G, own.B * panel.B, own.A * panel.A);
    }
}
