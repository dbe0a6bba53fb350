/*
 * Turns an element's description into configured components. ReadElemData is the entry point: it
 * runs one reader for each section present, and a reader first obtains its component through a
 * GetComponent method, then copies the section's values to it. Components found are kept in
 * fields, so a second reading reuses them. Materials, fonts and outlines are only requested here
 * and are applied in callbacks. A reader needs its section to exist, so test the matching Has
 * property before calling one directly.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Sets up the element's components from its description.</summary>
public partial class UIComponent
{
    const int OverflowsWidth = 1, OverflowsHeight = 2;

    /// <param name="elemData">Null rereads the current description.</param>
    /// <param name="useAnchorPosition">Null leaves <see cref="UseAnchorPosition"/> unchanged.</param>
    /// <returns>False if any part could not be read; the element then ignores layout changes and tweens.</returns>
    public virtual bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        elementData = elemData ?? elementData;
        // Without any description, nothing has changed yet: the status and the flags keep their
        // values.
        if (elementData == null) return false;
        UseAnchorPosition = useAnchorPosition ?? UseAnchorPosition;
        // The chain stops at the first failure, so a failed image leaves text, input field and
        // position unread. The image must precede the input field, which uses imageComp as its
        // target.
        hasReadElemData = (!HasImageCompData || ReadImageCompData())
            && (!HasTextCompData || ReadTextCompData())
            && (!HasInputFieldCompData || ReadInputFieldCompData())
            && (!HasRectTransformCompData || ReadRectTransformCompData());
        // Clearing this flag makes AfterLoadProcess run OnFinishReadElemData again. ResLoading,
        // set even after a failed reading, is the state PlayEnterTween requires; after a failure
        // CanPlayTween is false, so the element finishes loading without a tween.
        finishReadElemData = false;
        IsElemShowing = Object.Active;
        Status = ElementStatus.ResLoading;
        return hasReadElemData;
    }

    public virtual bool ReadRectTransformCompData()
    {
        if (!GetComponentRectTransform()) return false;
        var data = Data.rtCompData!;
        var (anchorMin, anchorMax) = AnchorsOf(data);
        // The rest position goes to originPos and cacheData, not to the transform, which is offset
        // below. Enter and exit tweens take their resting values from cacheData.
        originPos = cacheData.position = PositionOf(data);
        (rtComp!.AnchorMin, rtComp.AnchorMax, rtComp.Pivot) = (anchorMin, anchorMax, data.pivot);
        Transform.Euler = cacheData.rotation = data.rotation;
        Transform.LocalScale = cacheData.localScale = data.scale;
        rtComp.SizeDelta = cacheData.sizeDelta = data.deltaSize * UIRoot.ScaleFactorBaseOn720;
        // Keep the element off screen until its enter tween starts.
        Transform.Position = originPos.Add(UIManager.UI_SHOW_HIDE_DETAL);
        hasCachePos = true;
        return true;
    }

    public virtual bool ReadImageCompData()
    {
        if (!GetComponentImageComp()) return false;
        var data = Data.imageCompData!;
        SetColor(data.color, isTemp: false);
        imageComp!.ImageType = (ImageType)data.imageType;
        imageComp.FillMethod = (FillMethod)data.fillMethod;
        imageComp.FillAmount = data.fillAmount;
        imageComp.FillCenter = data.fillCenter == 1;
        imageComp.FillOrigin = data.fillOrigin;
        imageComp.FillClockwise = data.fillClockWise;
        // A material already held is kept, so rereading does not request it again. For example,
        // "mat_image_gray" is requested as "ui/mat/mat_image_gray.bndl".
        if (imageMat == null && data.matName is not ("" or DEFAULT_MATERIAL_NAME))
        {
            RequestImageMaterial(MaterialPath(data.matName));
        }
        SetImage(data.imageName);
        return true;
    }

    public virtual bool ReadTextCompData()
    {
        if (!GetComponentTextComp()) return false;
        var data = Data.textCompData!;
        textComp!.Size = ScaledFontSize(data.fontSize);
        textComp.Style = (FontStyle)data.fontStyle;
        textComp.Color = data.fontColor;
        textComp.Content = TextOf(data.textId);
        textComp.LineSpacing = data.lineSpacing;
        textComp.Anchor = (TextAnchor)data.alignment;
        // A set bit turns a limit off: 0 wraps and truncates, 1 only truncates, 2 only wraps, and
        // 3 does neither.
        textComp.Wrap = (data.overflow & OverflowsWidth) == 0;
        textComp.Truncate = (data.overflow & OverflowsHeight) == 0;
        SetColor(data.fontColor, isTemp: false);
        if (data.outlineId != 0) RequestOutline(data.outlineId);
        // A font supplied by the template takes precedence over the described one.
        if (textComp.Font == null && data.fontName.Length > 0) RequestFont(PathManager.UIFontPath(data.fontName));
        // The text effect is read only as part of the text, so its failure also fails the text.
        return !HasTextEffectCompData || ReadTextEffectCompData();
    }

    public virtual bool ReadTextEffectCompData()
    {
        if (!GetComponentTextEffectComp()) return false;
        var data = Data.textEffectCompData!;
        textEffectComp!.topLeftColor = data.topLeftColor;
        textEffectComp.topRightColor = data.topRightColor;
        textEffectComp.bottomLeftColor = data.bottomLeftColor;
        textEffectComp.bottomRightColor = data.bottomRightColor;
        textEffectComp.gradientType = (TextEffect.GradientType)data.gradientType;
        return true;
    }

    public virtual bool ReadInputFieldCompData()
    {
        if (!GetComponentInputFieldComp()) return false;
        var data = Data.inputFieldCompData!;
        if (inputFieldComp!.Placeholder is Text placeholder)
        {
            placeholder.Anchor = (TextAnchor)data.preAlignment;
            placeholder.Size = ScaledFontSize(data.preFontSize);
            placeholder.Color = data.preFontColor;
            placeholder.Content = TextOf(data.preTextId);
        }
        // Without an image section, this adopts the template's target as the element's image; a
        // target that is not an Image leaves imageComp null.
        imageComp = inputFieldComp.Target as Image;
        return true;
    }

    /// <summary>Reloads the text, or an input field's placeholder, from the text table after a language change.</summary>
    public bool RereadTextCompText()
    {
        // The result covers only the main text: an input field without a text section gets its new
        // placeholder but returns false. A placeholder id below 1 leaves the placeholder as it is.
        if (inputFieldComp is { Placeholder: Text placeholder } && Data.inputFieldCompData is { preTextId: > 0 } field)
        {
            placeholder.Content = TextOf(field.preTextId);
        }
        if (!HasTextCompData || !GetComponentTextComp()) return false;
        textComp!.Content = TextOf(Data.textCompData!.textId);
        return true;
    }

    public bool GetComponentRectTransform()
    {
        if (Object.Exists()) rtComp = Transform.MakeRect();
        else CustomDebug.LogErrorFormat("{0}添加RectTransform组件失败.", ElementName);
        return rtComp != null;
    }

    public bool GetComponentImageComp() => EnsureComponent(ref imageComp, "Image");

    public bool GetComponentTextComp()
    {
        if (textComp.Exists()) return true;
        if (Data.textCompData is { supportEmoji: true })
        {
            // If the object already has an InlineText, it is kept, and EnsureComponent finds it
            // again.
            var plain = Object.Get<Text>();
            // An object can have only one Text, so replace the template's plain Text with an InlineText.
            if (plain is not InlineText) plain?.DestroyNow();
            InlineText? rich = null;
            // Passing on the old font also stops ReadTextCompData from requesting one.
            if (EnsureComponent(ref rich, "Text")) rich!.Font ??= plain?.Font;
            textComp = rich;
        }
        else
        {
            EnsureComponent(ref textComp, "Text");
        }
        // Both branches leave textComp null on failure, so this one check covers them.
        if (textComp == null) return false;
        (textComp.Markup, textComp.BestFit) = (true, false);
        return true;
    }

    public bool GetComponentTextEffectComp() => EnsureComponent(ref textEffectComp, "TextEffect");

    public bool GetComponentInputFieldComp()
    {
        if (inputFieldComp.Exists()) return true;
        if (!EnsureComponent(ref inputFieldComp, "OverWriteInputField")) return false;
        inputFieldComp!.Placeholder = Object.GetAll<Text>().FirstOrDefault() ?? inputFieldComp.Placeholder;
        // The element's own image wins over the template's target.
        inputFieldComp.Target = imageComp ?? inputFieldComp.Target;
        return true;
    }

    /// <summary>
    /// Ids below 1 mean no text and skip the table; an id missing from the table also gives an
    /// empty string.
    /// </summary>
    static string TextOf(int id) => id < 1 ? "" : TextTable.GetTextByID(id) ?? "";

    /// <summary>
    /// Halves round to the even number: at a factor of 1.5, size 15 gives 22.5 and becomes 22,
    /// while 25 gives 37.5 and becomes 38.
    /// </summary>
    protected static int ScaledFontSize(int size) => (int)MathF.Round(size * UIRoot.ScaleFactorBaseOn720);

    /// <summary>Gets or adds a component on the element's object, and logs an error on failure.</summary>
    bool EnsureComponent<T>(ref T? found, string name) where T : Component, new()
    {
        // A cached component returns early, so the touch setting below is applied only when the
        // component is first obtained. On failure the field becomes null.
        if (found.Exists()) return true;
        found = Object.Exists() ? Object.GetOrAdd<T>() : null;
        if (found == null) CustomDebug.LogErrorFormat("{0}添加{1}组件失败.", ElementName, name);
        else if (found is Graphic graphic) graphic.BlocksTouches = false;
        return found != null;
    }
}
