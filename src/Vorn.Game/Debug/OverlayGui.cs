using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The debug overlay's immediate-mode controls, in its styles.</summary>
sealed class OverlayGui
{
    static readonly Color Green = new(0, 1, 0), Red = new(1, 0, 0);

    readonly Gui gui;
    readonly float scale;
    readonly GuiStyle text, button, field;

    /// <summary>For captions too long for their columns at the normal size.</summary>
    readonly GuiStyle smallText, smallButton;

    readonly GuiStyle highlight = new() { Size = 26, Color = Red };
    readonly GuiStyle invisible = new() { Color = Color.Clear };
    readonly GuiStyle backdrop = new() { Fill = Color.Black.WithAlpha(0.5f) };

    /// <param name="scale">The screen width divided by 720.</param>
    public OverlayGui(Gui gui, float scale)
    {
        this.gui = gui;
        this.scale = scale;
        var (size, smallSize) = ((int)(22 * scale), (int)(17 * scale));
        text = new GuiStyle { Size = size, Color = Green };
        button = gui.Styles.Button with { Size = size, Color = Green, Padding = new Vector2(4, 5) };
        field = gui.Styles.TextField with { Size = size };
        smallText = text with { Size = smallSize };
        smallButton = button with { Size = smallSize };
    }

    public GuiScope Row() => gui.Row();

    public void Backdrop(Rect area) => gui.Label(area, "", backdrop);

    public void Label(string caption) => gui.Label(caption, style: text);

    public void Label(string caption, float width) => gui.Label(caption, width, text);

    public void SmallLabel(string caption, float width) => gui.Label(caption, width, smallText);

    public void HighlightedLabel(string caption) => gui.Label(caption, style: highlight);

    public bool Button(string caption, float width = 100) => gui.Button(caption, width * scale, button);

    public bool ToolButton(string caption) => gui.Button(caption, 150 * scale, smallButton);

    /// <summary>An invisible button in the upper left corner.</summary>
    public bool CornerButton(string caption) => gui.Button(new Rect(0, 0, 100 * scale, 20), caption, invisible);

    public bool Toggle(bool isOn, string caption) => gui.Toggle(isOn, caption, style: text);

    public float Slider(float value, float min, float max) => gui.Slider(value, min, max, 400, 30);

    /// <param name="typed">The field's current text; null leaves a gap instead of a field.</param>
    public string? OptionalField(string? typed)
    {
        if (typed != null) return gui.TextField(typed, 120, field);
        gui.Gap(124);
        return null;
    }
}
