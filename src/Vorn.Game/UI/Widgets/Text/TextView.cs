using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>An element that shows a text. Its colour is that of the text.</summary>
public sealed class TextView : UIComponent
{
    /// <summary>Touch levels from this grade on lie behind all panels.</summary>
    const int LowestGrade = 11;

    /// <summary>At which it would take touches, if it took any.</summary>
    const int level = 10;

    bool addListenered; // sic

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
        if (RichText is { } rich) rich.Enabled = false;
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
        // Two letters are as wide as the font is high, and the last Chinese character of a line may not fit in.
        if (rtComp != null && RichText is { Size: > 0 } rich) SetCharNumInLine(((int)(rtComp.SizeDelta.X / rich.Size) * 2) - 2);
    }

    /// <summary>Shows what its description has for this state.</summary>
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

    /// <param name="str">As in web pages; anything else changes nothing.</param>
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

    /// <param name="size">On a screen 720 pixels wide.</param>
    [ForScripts]
    public void SetFontSize(int size)
    {
        if (textComp.Exists()) textComp.Size = ScaledFontSize(size);
    }

    [ForScripts]
    public int GetFontSize() => textComp.Exists() ? textComp.Size : 0;

    /// <summary>As it was set, with all markup.</summary>
    [ForScripts]
    public string GetTextContent() => textComp.Exists() ? textComp.Content : "";

    [ForScripts]
    public float GetTextPreferWidth() => textComp.Exists() ? textComp.PreferredWidth : 0;

    [ForScripts]
    public float GetTextPreferHeigth() => textComp.Exists() ? textComp.PreferredHeight : 0; // sic

    [ForScripts]
    public int GetTextLineCount() => textComp.Exists() ? textComp.PreferredLines : 0;

    /// <param name="id">A row of the table of outlines.</param>
    [ForScripts]
    public void SetOutline(uint id) => OrderOutline(id);

    /// <summary>Sets the colours of the corners. One that is empty or no colour leaves its corner as it is.</summary>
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

    /// <summary>How many letters a line of a text with emoji takes.</summary>
    [ForScripts]
    public void SetCharNumInLine(int num) => RichText?.SetCharNumInLine(num);

    [ForScripts]
    public void SetEmojiSize(float size)
    {
        if (RichText is { } rich) rich.emojiSize = size;
    }

    /// <param name="content">A table of a script: the place on the screen.</param>
    public void OnFingerPress(int messageID, object? content)
    {
        if (content is not ScriptTable told || RichText is not { } rich) return;
        if (IsInActiveDepthLayerRange()) rich.OnFingerPress(messageID, ReadPlace(told));
    }

    /// <param name="content">A table of a script: the place on the screen, and the order of the panel that is meant.</param>
    public void OnFingerRelease(int messageID, object? content)
    {
        if (content is not ScriptTable told || RichText is not { } rich) return;
        var order = told[2] is double number ? (int)number : 0;
        if (IsInActiveDepthLayerRange()) rich.OnFingerRelease(messageID, ReadPlace(told), order, UiPanel?.PanelOrder ?? 0);
    }

    static Vector2 ReadPlace(ScriptTable told)
    {
        return told[1] is ScriptTable place ? new Vector2(Part(place, "x", 1), Part(place, "y", 2)) : Vector2.Zero;

        static float Part(ScriptTable place, string name, int number) => (place[name] ?? place[number]) is double part ? (float)part : 0;
    }

    bool IsInActiveDepthLayerRange() => UISelectionDepth.GetCanvasGrade(level) < LowestGrade;

    void AddListeners()
    {
        if (addListenered || RichText == null) return;
        addListenered = true;
        NotificationManager.Instance.AddMessage(ENotificationInfo.OnInlineTextFingerPress, OnFingerPress);
        NotificationManager.Instance.AddMessage(ENotificationInfo.OnInlineTextFingerRelease, OnFingerRelease);
    }

    void RemoveListeners()
    {
        if (!addListenered) return;
        addListenered = false;
        NotificationManager.Instance.RemoveMessage(ENotificationInfo.OnInlineTextFingerPress, OnFingerPress);
        NotificationManager.Instance.RemoveMessage(ENotificationInfo.OnInlineTextFingerRelease, OnFingerRelease);
    }
}
