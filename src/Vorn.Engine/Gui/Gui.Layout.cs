using System.Numerics;

namespace Vorn.Engine;

// The controls without an area of their own: they follow each other downwards from the upper left corner of the screen, or as
// rows, columns and areas lead them. Without a width they are as wide as their text.
public sealed partial class Gui
{
    /// <summary>Places controls side by side until the result is disposed.</summary>
    /// <param name="width">What the row takes of the group around it; 0 for as much as is in it.</param>
    public GuiScope Row(float width = 0) => Open(row: true, width);

    /// <summary>Places controls below each other until the result is disposed.</summary>
    /// <inheritdoc cref="Row"/>
    public GuiScope Column(float width = 0) => Open(row: false, width);

    /// <summary>Places controls below each other from a place of its own on.</summary>
    public GuiScope Area(Vector2 place)
    {
        var scope = new GuiScope(this);
        layout.OpenAt(place);
        return scope;
    }

    /// <summary>Leaves room free, in addition to the four pixels between two controls.</summary>
    public void Gap(float pixels) => layout.Skip(pixels);

    public void Label(string text, float width = 0, GuiStyle? style = null) =>
        Label(Place(text, style ?? Styles.Label, width), text, style);

    public bool Button(string text, float width = 0, GuiStyle? style = null) =>
        Button(Place(text, style ?? Styles.Button, width), text, style);

    public string TextField(string text, float width, GuiStyle? style = null, bool password = false) =>
        TextField(Place("", style ?? Styles.TextField, width), text, style, password);

    public bool Toggle(bool on, string text, float width = 0, GuiStyle? style = null)
    {
        style ??= Styles.Label;
        return Toggle(Place(text, style, width, style.Size + BoxGap), on, text, style);
    }

    public float Slider(float value, float from, float to, float width, float height) =>
        Slider(layout.Take(new Vector2(width, height)), value, from, to);

    /// <summary>The room that a text takes, without its box.</summary>
    /// <param name="width">0 for as wide as the text is.</param>
    internal Vector2 Measure(string text, GuiStyle style, float width) =>
        memory.Of(memory.Next(ControlKind.Size)).Measure(text, style, width);

    GuiScope Open(bool row, float width)
    {
        var scope = new GuiScope(this);
        layout.Open(row, width);
        return scope;
    }

    Rect Place(string text, GuiStyle style, float width, float more = 0)
    {
        var sides = (2 * style.Padding) + new Vector2(more, 0);
        return layout.Take(Measure(text, style, Math.Max(0, width - sides.X)) + sides);
    }
}
