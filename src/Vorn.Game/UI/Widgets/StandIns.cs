/*
 * Defines panel elements that leave almost all their behaviour to UIComponent. Methods with empty
 * bodies accept a call and change nothing. ButtonView and InputFieldView extend ReadElemData: they
 * let the base read the description first, stop if it returns false, and then set up their texts.
 */
using System.Numerics;
using Vorn.Engine;

// The kinds of elements that panels are made of, until they are built: they show what their descriptions say, and no more.
namespace Vorn.UI;

public sealed class ImageView : UIComponent
{
    public void SetNativeSize() => imageComp?.SetNativeSize();

    public void SetLocalPercent(float percent) { }

    public void SetPercentSize(float? percent) { }

    public void SetLerpFrontColor(Color topColor, Color mainColor, Color downColor) { }
}

public sealed class ButtonView : UIComponent
{
    /// <summary>The button's words, which its template brings along.</summary>
    public override bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        if (!base.ReadElemData(elemData, useAnchorPosition)) return false;
        // A template without a Text leaves textComp null, and then no font is ordered.
        textComp = Object.GetAll<Text>().FirstOrDefault();
        if (textComp != null) OrderFont(Core.PathManager.UIFontPath("fnt_main"));
        // Only presets with id 0 are applied, in list order, so a later one is applied on top of
        // an earlier one.
        foreach (var preset in Data.presetDataList.FindAll(static preset => preset.presetId == 0)) SetTextPresetData(preset);
        return true;
    }

    public void SetItemIcons(int[]? iconPorps, bool isInDyn) { } // sic

    public void SetItemIconsSelected(int selectedProp) { }

    public void SetButtonStyleProp(float[]? buttonProp) { }

    public void SetRightTopText(string? text) { }

    public void SetOrderText(string? text) { }
}

public sealed class RawImageView : UIComponent
{
    public void SetRawImageProp(int[]? props) { }
}

public sealed class ScrollView : UIComponent;

public sealed class ProgressBarElem : UIComponent
{
    public void SetPercent(float percent, bool gently) { }
}

public sealed class InputFieldView : UIComponent
{
    public override bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        if (!base.ReadElemData(elemData, useAnchorPosition)) return false;
        // The texts are looked up when the font arrives, not when it is requested. The method's
        // result does not depend on the font.
        Core.FontLab.Instance.RequestRes(Core.PathManager.UIFontPath("fnt_main"), (_, font) =>
        {
            foreach (var text in Object.GetAll<Text>()) text.Font = font as Font;
        });
        return true;
    }
}

/// <summary>
/// Gives InputField a distinct type and leaves its behaviour unchanged.
/// </summary>
public sealed class OverWriteInputField : InputField;
