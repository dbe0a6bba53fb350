using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;
using Vorn.Script;

namespace Vorn.UI;

// Image, text, colour, red dot and effects; the state is in ElementImage, ElementText, ElementBadge and ElementEffects.
public partial class UIComponent
{
    protected Image? imageComp => image.Graphic;

    protected internal Text? textComp { get => text.Graphic; protected set => text.Graphic = value; }

    protected TextEffect? textEffectComp => text.Gradient;

    public virtual bool ReadImageCompData()
    {
        if (!GetComponentImageComp()) return false;
        var data = Data.imageCompData!;
        SetColor(data.color, isTemp: false);
        image.Read(data, OnImageMaterialBack);
        SetImage(data.imageName);
        return true;
    }

    public virtual bool ReadTextCompData()
    {
        if (!GetComponentTextComp()) return false;
        text.Read(Data.textCompData!);
        SetColor(Data.textCompData!.fontColor, isTemp: false);
        return !HasTextEffectCompData || ReadTextEffectCompData();
    }

    public virtual bool ReadTextEffectCompData()
    {
        if (!GetComponentTextEffectComp()) return false;
        text.Read(Data.textEffectCompData!);
        return true;
    }

    public virtual bool ReadInputFieldCompData()
    {
        if (!GetComponentInputFieldComp()) return false;
        inputFieldComp!.ReadPlaceholder(Data.inputFieldCompData!);
        image.Graphic = inputFieldComp.Target as Image;
        return true;
    }

    /// <summary>Reloads the text, or an input field's placeholder, from the text table after a language change.</summary>
    public bool RereadTextCompText()
    {
        if (inputFieldComp is { Placeholder: Text placeholder } && Data.inputFieldCompData is { preTextId: > 0 } field)
        {
            placeholder.Content = ElementText.Localize(field.preTextId);
        }
        if (!HasTextCompData || !GetComponentTextComp()) return false;
        textComp!.Content = ElementText.Localize(Data.textCompData!.textId);
        return true;
    }

    public bool GetComponentImageComp() => imageComp.Exists() || (image.Graphic = GetOrAdd<Image>("Image")) != null;

    public bool GetComponentTextComp()
    {
        if (textComp.Exists()) return true;
        textComp = Data.textCompData is { supportEmoji: true } ? GetOrAddInlineText() : GetOrAdd<Text>("Text");
        if (textComp == null) return false;
        textComp.Markup = true;
        textComp.BestFit = false;
        return true;
    }

    public bool GetComponentTextEffectComp() =>
        textEffectComp.Exists() || (text.Gradient = GetOrAdd<TextEffect>("TextEffect")) != null;

    public bool GetComponentInputFieldComp()
    {
        if (inputFieldComp.Exists()) return true;
        inputFieldComp = GetOrAdd<OverWriteInputField>("OverWriteInputField");
        if (inputFieldComp == null) return false;
        inputFieldComp.Placeholder = Object.GetAll<Text>().FirstOrDefault() ?? inputFieldComp.Placeholder;
        inputFieldComp.Target = imageComp ?? inputFieldComp.Target;
        return true;
    }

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
    public virtual void SetAlpha(float alpha) => image.SetAlpha(alpha);

    /// <summary>The image is transparent until the sprite has loaded.</summary>
    /// <param name="spritePath">"atlas/sprite".</param>
    [ForScripts]
    public void SetImage(string? spritePath) => image.RequestSprite(spritePath, OnSpriteResBack);

    [ForScripts]
    public void SetImage(Sprite? sprite) => image.SetSprite(sprite);

    /// <param name="spriteId">An id in <see cref="UIIDTable"/>.</param>
    [ForScripts]
    public void SetImage(int spriteId) => SetImage(UIIDTable.GetImagePathByID(spriteId));

    public void OnSpriteResBack(uint resIndex, SpriteRes res)
    {
        if (image.TryApplySprite(resIndex, res)) UpdateColor(null);
    }

    public void RecycleSpriteRes() => image.ReleaseSprite();

    /// <summary>Switches the visual state. The base class only handles <see cref="STATE_GRAY"/>.</summary>
    [ForScripts]
    public virtual void SetChangeState(int state) => SetGray(state == STATE_GRAY);

    /// <param name="setToGray">False removes any material, not only the grey material.</param>
    public virtual void SetGray(bool setToGray)
    {
        if (!imageComp.Exists()) return;
        if (setToGray)
        {
            image.RequestGray(OnImageMaterialBack);
            return;
        }
        image.CancelPendingGray();
        RecycleImageMateril();
    }

    public Material? GetImageMaterial() => image.Material;

    [ForScripts]
    public void SetMaterialValue(string name, float value) => image.SetMaterialValue(name, value);

    public virtual void OnImageMaterialBack(string resPath, object? obj) => image.ApplyMaterial(resPath, obj);

    public virtual void RecycleImageMateril() => image.ReleaseMaterial(); // sic

    [ForScripts]
    public virtual void SetText(string? str) => text.SetContent(str);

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
        RequestOutline(pdata.outlineId);
    }

    public void OnTextMaterialBack(Material mat) => text.ApplyOutline(mat);

    public void RecycleTextMaterialRes() => text.RemoveOutline();

    public void OnTextFontResBack(string name, object? obj) => text.ApplyFont(name, obj);

    public virtual void RecycleFontRes() => text.ReleaseFont();

    /// <summary>Shows a red dot badge with a count; 0 shows the dot without a number.</summary>
    [ForScripts]
    public void ShowPoint(int count) => badge.Show(Transform, count);

    [ForScripts]
    public void HidePoint() => badge.Hide();

    public virtual void EffectActive() => effects.SetVisible(true);

    public virtual void EffectDeactive() => effects.SetVisible(false);

    /// <summary>Replaces the standalone effect at the element's position.</summary>
    /// <param name="effectId">Below 1 only removes the current effect.</param>
    public void CreateEffect(int effectId) => effects.SetStandalone(
        effectId, GetPosition(false).Xy(), Transform.LocalScale * UIRoot.ScaleFactorBaseOn720, (UiPanel?.PanelOrder ?? 0) + 1);

    /// <summary>Replaces the set of dynamic effects. Listed effects that are already playing continue.</summary>
    public void CreateDynamicUIEffect(int[]? idArray)
    {
        if (idArray == null || UiPanel is not { } panel || !GetComponentRectTransform()) return;
        effects.SetDynamic(idArray, Transform, panel.PanelArea, panel.PanelOrder > 0 ? panel.PanelOrder + 1 : null);
    }

    public void UpdateDynDfffectArea() => effects.SetClipArea(UiPanel?.PanelArea); // sic

    public void SetCompEffectOrder(int order) => effects.SetOrder(order);

    /// <summary>Stops the dynamic effects.</summary>
    public void ClearEffect() => effects.StopDynamic();

    /// <summary>Multiplies the given colour (or the element's base colour, if null) by the panel colour.</summary>
    protected Color Tint(Color? assignColor)
    {
        var (own, panel) = (assignColor ?? cacheColor, UiPanel?.PanelColor ?? Color.White);
        return new Color(own.R * panel.R, own.G * panel.G, own.B * panel.B, own.A * panel.A);
    }

    /// <inheritdoc cref="ElementImage.GetWritableMaterial"/>
    protected Material? GetWritableMaterial() => image.GetWritableMaterial();

    /// <inheritdoc cref="ElementText.RequestOutline"/>
    protected void RequestOutline(uint id) => text.RequestOutline(id);

    /// <summary>The font is released when the element is destroyed.</summary>
    protected void RequestFont(string path) => text.RequestFont(path);

    /// <summary>An object can have only one Text, so this replaces the template's plain Text and takes over its font.</summary>
    InlineText? GetOrAddInlineText()
    {
        var plain = Object.Get<Text>();
        if (plain is not InlineText) plain?.DestroyNow();
        var rich = GetOrAdd<InlineText>("Text");
        rich?.Font ??= plain?.Font;
        return rich;
    }

    /// <summary>Logs an error and returns null if the element's object is destroyed.</summary>
    T? GetOrAdd<T>(string nameInLog) where T : Component, new()
    {
        var component = Object.Exists() ? Object.GetOrAdd<T>() : null;
        if (component == null) CustomDebug.LogErrorFormat("{0}添加{1}组件失败.", ElementName, nameInLog);
        else if (component is Graphic graphic) graphic.BlocksTouches = false;
        return component;
    }
}
