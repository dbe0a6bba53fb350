using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>A text element. The colour methods apply to the text.</summary>
public sealed class TextView : UIComponent
{
    /// <summary>Canvas grades from this value up are behind all panels.</summary>
    const int LowestGrade = 11;

    /// <summary>Nominal touch level; the element registers no touch area.</summary>
    const int level = 10;

    /// <summary>Null unless registered: only a rich text that is shown receives touches.</summary>
    BusHandlers? touchHandlers;

    InlineText? RichText => textComp.Exists() ? textComp as InlineText : null;

    public override void OnReuse()
    {
        base.OnReuse();
        AddListeners();
        if (RichText is { } rich) rich.Enabled = true;
    }

    public override void Recycle()
    {
        base.Recycle();
        RemoveListeners();
        if (RichText is not { } rich) return;
        rich.Enabled = false;
        rich.emojiSize = null;
    }

    public override void Destroy()
    {
        base.Destroy();
        RemoveListeners();
    }

    public override void Show()
    {
        base.Show();
        if (IsElemShowing) AddListeners();
    }

    public override void Hide()
    {
        base.Hide();
        RemoveListeners();
    }

    public override void OnFinishReadElemData()
    {
        base.OnFinishReadElemData();
        AddListeners();
        // A full-width character is one font size wide and counts as 2. Subtract one, since the last may not fit.
        if (rtComp != null && RichText is { Size: > 0 } rich) SetCharNumInLine(((int)(rtComp.SizeDelta.X / rich.Size) * 2) - 2);
    }

    /// <summary>Applies the description's presets for this state.</summary>
    public override void SetChangeState(int state)
    {
        foreach (var preset in PresetsOf(state)) SetTextPresetData(preset);
    }

    public override void UpdateColor(Color? assignColor)
    {
        if (!textComp.Exists()) return;
        textComp.Color = Tint(assignColor);
        if (textEffectComp.Exists()) textEffectComp.SetAlpha(textComp.Color.A);
    }

    public override Color GetColor(bool ignoreTemp) =>
        ignoreTemp || !hasReadElemData || !textComp.Exists() ? base.GetColor(ignoreTemp) : textComp.Color;

    public override void SetAlpha(float alpha)
    {
        if (!textComp.Exists()) return;
        textComp.Color = textComp.Color.WithAlpha(alpha);
        if (textEffectComp.Exists()) textEffectComp.SetAlpha(alpha);
    }

    [ForScripts]
    public void SetTextColor(Color color) => SetColor(color, isTemp: false);

    /// <param name="str">An HTML colour string; an invalid string is ignored.</param>
    [ForScripts]
    public void SetColorByString(string? str)
    {
        if (HtmlColor.TryParse(str, out var color)) SetColor(color, isTemp: false);
    }

    [ForScripts]
    public void SetAlignment(TextAnchor alignment)
    {
        if (textComp.Exists()) textComp.Anchor = alignment;
    }

    /// <param name="size">In 720 x 1280 reference pixels.</param>
    [ForScripts]
    public void SetFontSize(int size)
    {
        if (textComp.Exists()) textComp.Size = ElementText.ScaleFontSize(size);
    }

    [ForScripts]
    public int GetFontSize() => textComp.Exists() ? textComp.Size : 0;

    /// <summary>Returns the text including its markup.</summary>
    [ForScripts]
    public string GetTextContent() => textComp.Exists() ? textComp.Content : "";

    [ForScripts]
    public float GetTextPreferWidth() => textComp.Exists() ? textComp.PreferredWidth : 0;

    [ForScripts]
    public float GetTextPreferHeigth() => textComp.Exists() ? textComp.PreferredHeight : 0; // sic

    [ForScripts]
    public int GetTextLineCount() => textComp.Exists() ? textComp.PreferredLines : 0;

    /// <param name="id">Outline table id.</param>
    [ForScripts]
    public void SetOutline(uint id) => RequestOutline(id);

    /// <summary>Sets the gradient's corner colours. An empty or invalid string leaves its corner unchanged.</summary>
    [ForScripts]
    public void SetGradient(string? topLeftColor, string? topRightColor, string? bottomLeftColor, string? bottomRightColor)
    {
        if (textEffectComp.Exists()) textEffectComp.SetColors(topLeftColor, topRightColor, bottomLeftColor, bottomRightColor);
    }

    /// <inheritdoc cref="SetGradient(string?, string?, string?, string?)"/>
    public void SetGradient(string?[]? strColorArr)
    {
        SetGradient(At(0), At(1), At(2), At(3));

        string? At(int corner) => corner < strColorArr?.Length ? strColorArr[corner] : null;
    }

    /// <summary>Sets the line width of a text with emoji, in half-width characters.</summary>
    [ForScripts]
    public void SetCharNumInLine(int num) => RichText?.SetCharNumInLine(num);

    [ForScripts]
    public void SetEmojiSize(float size)
    {
        if (RichText is { } rich) rich.emojiSize = size;
    }

    /// <param name="content">A script table: { screen position }.</param>
    public void OnFingerPress(int messageID, object? content)
    {
        if (content is not ScriptTable args || RichText is not { } rich) return;
        if (IsInActiveDepthLayerRange()) rich.OnFingerPress(messageID, ReadPosition(args));
    }

    /// <param name="content">A script table: { screen position, sorting order of the target panel }.</param>
    public void OnFingerRelease(int messageID, object? content)
    {
        if (content is not ScriptTable args || RichText is not { } rich) return;
        var order = args[2] is double number ? (int)number : 0;
        if (IsInActiveDepthLayerRange()) rich.OnFingerRelease(messageID, ReadPosition(args), order, UiPanel?.PanelOrder ?? 0);
    }

    static Vector2 ReadPosition(ScriptTable args)
    {
        return args[1] is ScriptTable position
            ? new Vector2(Coordinate(position, "x", 1), Coordinate(position, "y", 2))
            : Vector2.Zero;

        static float Coordinate(ScriptTable position, string name, int index) =>
            (position[name] ?? position[index]) is double value ? (float)value : 0;
    }

    bool IsInActiveDepthLayerRange() => UISelectionDepth.GetCanvasGrade(level) < LowestGrade;

    void AddListeners()
    {
        if (touchHandlers != null || RichText == null) return;
        touchHandlers = new BusHandlers
        {
            Messages =
            [
                (ENotificationInfo.OnInlineTextFingerPress, OnFingerPress),
                (ENotificationInfo.OnInlineTextFingerRelease, OnFingerRelease),
            ],
        };
        touchHandlers.Register();
    }

    void RemoveListeners()
    {
        touchHandlers?.Remove();
        touchHandlers = null;
    }
}
