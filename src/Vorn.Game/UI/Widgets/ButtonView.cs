using System.Collections.Immutable;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A button. The description's presets define its appearance in each state. If its material has state properties, those
/// determine the current state. A button of type "button_item" displays an item.
/// </summary>
public sealed class ButtonView : UIComponent
{
    /// <summary>Sentinel for <see cref="SetButtonStyleProp"/> that leaves a material property unchanged.</summary>
    public const float unUsedFloat = -10000;

    const string DisabledChannel = "_Float0", StatusChannel = "_Float1";

    static readonly ImmutableArray<string> matFPropNames =
        ["_Float0", "_Float1", "_Float2", "_Float3", "_Float4", "_Float5", "_Float6"];

    ButtonStatus btnStatus = ButtonStatus.none;
    BaseButton? baseButton;
    int textFontSize;
    string templateText = "";
    Color templateTextColor;

    /// <summary>The values are also the preset ids in descriptions.</summary>
    public enum ButtonStatus
    {
        none = -3,
        transparent = -2,
        disable = -1,
        normal = 0,
        selected = 1,
        hightLight = 2, // sic
    }

    public override bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        var isRead = base.ReadElemData(elemData, useAnchorPosition);
        if (!HasData) return false;
        btnStatus = ButtonStatus.none;
        if (Data.elemType == "button_item") baseButton ??= new ItemButton(this, Data);
        else if (Data.elemType != "button_0") ReadTemplateText();
        SetButtonStatus((int)ButtonStatus.normal);
        return isRead;
    }

    public override void OnReuse()
    {
        base.OnReuse();
        baseButton?.OnReuse();
    }

    public override void Recycle()
    {
        base.Recycle();
        baseButton?.OnRecycle();
    }

    public override void Destroy()
    {
        baseButton?.OnDestroy();
        baseButton = null;
        base.Destroy();
    }

    /// <summary>Applies the presets of a state without changing the button's stored status.</summary>
    [ForScripts]
    public void SetButtonStatus(int state)
    {
        foreach (var preset in PresetsOf(state))
        {
            SetImage(preset.spriteName);
            SetTextPresetData(preset);
        }
    }

    [ForScripts]
    public void SetGreyImage() => SetButtonStatus((int)ButtonStatus.disable);

    [ForScripts]
    public void SetNormalImage() => SetButtonStatus((int)ButtonStatus.normal);

    [ForScripts]
    public bool SetCheckBox(bool active)
    {
        if (HasMaterialValue(StatusChannel)) GetWritableMaterial()!.SetFloat(StatusChannel, active ? 1 : 0);
        return active;
    }

    /// <param name="values">Values for "_Float0", "_Float1" and so on.</param>
    [ForScripts]
    public void SetMatValue(int[] values)
    {
        for (var i = 0; i < values.Length; i++) SetMatValue($"_Float{i}", (float)values[i]);
    }

    /// <param name="color">An HTML colour string; an invalid string gives transparent black.</param>
    [ForScripts]
    public void SetMatValue(string name, string color) =>
        SetMatValue(name, HtmlColor.TryParse(color, out var parsed) ? parsed : Color.Clear);

    [ForScripts]
    public void SetMatValue(string name, Color color)
    {
        if (HasMaterialValue(name)) GetWritableMaterial()!.SetColor(name, color);
    }

    [ForScripts]
    public void SetMatValue(string name, int value) => SetMatValue(name, (float)value);

    /// <summary>Also updates the button's status if the property is a state property.</summary>
    public void SetMatValue(string name, float value)
    {
        if (GetImageMaterial() != null)
        {
            if (HasMaterialValue(name)) GetWritableMaterial()!.SetFloat(name, value);
            UpdateBtnStatus(ButtonStatus.none);
        }
        else if (name == (IsInDisableState() ? DisabledChannel : StatusChannel))
        {
            UpdateBtnStatus((ButtonStatus)(int)value);
        }
    }

    /// <param name="buttonProp">Values for "_Float0" to "_Float6"; see <see cref="unUsedFloat"/>.</param>
    public void SetButtonStyleProp(float[]? buttonProp)
    {
        for (var i = 0; i < buttonProp?.Length && i < matFPropNames.Length; i++)
        {
            if (buttonProp[i] != unUsedFloat) SetMatValue(matFPropNames[i], buttonProp[i]);
        }
    }

    public bool IsInDisableState() => HasMaterialValue(DisabledChannel)
        ? GetImageMaterial()!.GetFloat(DisabledChannel) == (int)ButtonStatus.disable
        : btnStatus == ButtonStatus.disable;

    [ForScripts]
    public void SetNativeSize()
    {
        if (imageComp.Exists()) imageComp.SetNativeSize();
    }

    [ForScripts]
    public void SetRightTopText(string? text) => baseButton?.SetRightTopText(text);

    [ForScripts]
    public void SetOrderText(string? text) => baseButton?.SetOrderText(text);

    /// <param name="isInDyn">True if the panel is a list or queue cell.</param>
    /// <inheritdoc cref="BaseButton.SetItemIcon"/>
    [ForScripts]
    public void SetItemIcons(int[]? iconProps, bool isInDyn) => baseButton?.SetItemIcon(iconProps, isInDyn);

    [ForScripts]
    public void SetItemIconsSelected(int selectedProp) => baseButton?.SetItemIconSelected(selectedProp);

    [ForScripts]
    public override void SetChangeState(int state)
    {
        base.SetChangeState(state);
        SetButtonStatus(state);
        baseButton?.SetChangeState(state);
    }

    [ForScripts]
    public override void SetText(string? str)
    {
        base.SetText(str);
        baseButton?.SetText(str);
    }

    public override void OnReleaseUp()
    {
        base.OnReleaseUp();
        PlaySound();
    }

    public void PlaySound()
    {
        var name = HasData ? Data.elemType : "";
        var sound = name == "button_1" ? "audio_sys_tap" : name == "button_4" ? "audio_sys_tab" : null;
        if (sound != null) AudioManager.Instance.PlaySound(sound, 0, default, isLooping: false);
    }

    bool HasMaterialValue(string name) => GetImageMaterial()?.Has(name) == true;

    /// <summary>
    /// Finds the template's label and scales its font size from reference pixels to the screen. On reuse, restores the label.
    /// </summary>
    void ReadTemplateText()
    {
        textComp ??= Object.GetAll<Text>().FirstOrDefault();
        if (textComp == null) return;
        if (textFontSize == 0)
        {
            textComp.Size = textFontSize = ElementText.ScaleFontSize(textComp.Size);
            templateText = textComp.Content;
            templateTextColor = textComp.Color;
        }
        else if (!HasTextCompData)
        {
            textComp.Content = templateText;
            textComp.Color = templateTextColor;
        }
        if (textComp.Font == null) RequestFont(UIAssetPaths.MainFont);
    }

    /// <param name="assignStatus">Used only if the button has no material.</param>
    void UpdateBtnStatus(ButtonStatus assignStatus)
    {
        if (GetImageMaterial() is { } material) btnStatus = StatusOf(material);
        else btnStatus = assignStatus;
        SetButtonStatus((int)btnStatus);
    }

    ButtonStatus StatusOf(Material material)
    {
        if (material.Has(DisabledChannel) && material.GetFloat(DisabledChannel) is -1 or -2)
        {
            return (ButtonStatus)(int)material.GetFloat(DisabledChannel);
        }
        return material.Has(StatusChannel) ? (ButtonStatus)(int)material.GetFloat(StatusChannel) : btnStatus;
    }
}
