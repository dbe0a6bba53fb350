using System.Numerics;

namespace Vorn.Engine;

// Auto-layout controls. They stack downwards from the upper left corner of the screen, or follow the enclosing row, column
// or area. With width 0 a control is as wide as its text.
public sealed partial class Gui
{
    /// <summary>Lays out controls horizontally until the returned scope is disposed.</summary>
    /// <param name="width">Width reserved in the parent group; 0 fits the content.</param>
    public GuiScope Row(float width = 0) => Open(row: true, width);

    /// <summary>Lays out controls vertically until the returned scope is disposed.</summary>
    /// <inheritdoc cref="Row"/>
    public GuiScope Column(float width = 0) => Open(row: false, width);

    /// <summary>Starts a column at an absolute position, outside the parent group's flow.</summary>
    public GuiScope Area(Vector2 position)
    {
        var scope = new GuiScope(this);
        layout.OpenAt(position);
        return scope;
    }

    /// <summary>Adds space on top of the default four pixels between controls.</summary>
    public void Gap(float pixels) => layout.Skip(pixels);

    public void Label(string text, float width = 0, GuiStyle? style = null) =>
        Label(Reserve(text, style ?? Styles.Label, width), text, style);

    public bool Button(string text, float width = 0, GuiStyle? style = null) =>
        Button(Reserve(text, style ?? Styles.Button, width), text, style);

    public string TextField(string text, float width, GuiStyle? style = null, bool password = false) =>
        TextField(Reserve("", style ?? Styles.TextField, width), text, style, password);

    public bool Toggle(bool on, string text, float width = 0, GuiStyle? style = null)
    {
        style ??= Styles.Label;
        return Toggle(Reserve(text, style, width, style.Size + BoxGap), on, text, style);
    }

    public float Slider(float value, float from, float to, float width, float height) =>
        Slider(layout.Reserve(new Vector2(width, height)), value, from, to);

    /// <summary>Returns the size of a text, without padding.</summary>
    /// <param name="width">0 uses the text's own width.</param>
    internal Vector2 Measure(string text, GuiStyle style, float width) =>
        memory.StateOf(memory.NextId(ControlKind.Size)).Measure(text, style, width);

    GuiScope Open(bool row, float width)
    {
        var scope = new GuiScope(this);
        layout.Open(row, width);
        return scope;
    }

    Rect Reserve(string text, GuiStyle style, float width, float extraWidth = 0)
    {
        var sides = (2 * style.Padding) + new Vector2(extraWidth, 0);
        return layout.Reserve(Measure(text, style, Math.Max(0, width - sides.X)) + sides);
    }
}
