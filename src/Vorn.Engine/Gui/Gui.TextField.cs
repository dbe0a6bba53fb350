/*
 * Draws a single-line text field and edits its text. In the drawing pass a press or a pending Tab
 * moves the focus here, FieldFocus applies the typed input, and the result is laid out, clipped
 * and drawn. Caret and scroll offset live in the shared focus object, so only the focused field
 * scrolls.
 */
using System.Numerics;

namespace Vorn.Engine;

public sealed partial class Gui
{
    const float CaretWidth = 2;

    readonly List<string> dots = [];

    /// <summary>A single-line editable text field. Returns the new text.</summary>
    /// <param name="password">Masks the text with dots.</param>
    public string TextField(Rect area, string text, GuiStyle? style = null, bool password = false)
    {
        style ??= Styles.TextField;
        var control = memory.NextId(ControlKind.TextField);
        if (!drawing) return text;
        var press = Touch(control, area);
        var inside = Inset(area, style.Padding);
        var line = memory.StateOf(control).Text;
        if (press.Began)
        {
            focus.MoveTo(control);
            // The line still holds the layout from its last Populate, which is what the user
            // pressed on.
            focus.Caret = NearestIndex(press.Position.X - inside.X + focus.ScrollX, line);
        }
        else if (focus.TabPending)
        {
            focus.MoveTo(control);
            focus.Caret = text.Length;
        }
        if (focus.Control == control) text = focus.Edit(text, OnScreen(area));
        // Checked again because Edit drops the focus on Enter or Tab.
        var focused = focus.Control == control;
        var composed = focused ? app.Input.Composition : "";
        var shown = composed == "" ? text : text.Insert(Math.Min(focus.Caret, text.Length), composed);
        // One dot per UTF-16 unit keeps caret indices valid for the masked text.
        line.Populate(password ? Dots(shown.Length) : shown, style.For(inside.Size) with { Wrap = false });

        Box(area, style, active: focused);
        using var clipped = Clipped(inside);
        // Must precede drawing the text, as it updates ScrollX.
        if (focused) DrawCaret(line, inside, composed.Length, style.Color);
        batch.Text(line, inside.Min - new Vector2(focused ? focus.ScrollX : 0, 0), style.Color);
        return text;
    }

    /// <summary>Scrolls the caret into view, draws it blinking, and underlines the IME composition before it.</summary>
    void DrawCaret(TextGenerator line, Rect inside, int composed, Color color)
    {
        var from = line.LeftOf(focus.Caret);
        var caret = line.LeftOf(focus.Caret + composed);
        var overflow = line.LeftOf(line.Characters.Length) + CaretWidth - inside.Width;
        // Reduces the scroll when the text has become shorter, so no needless gap stays at the
        // right.
        var shift = Math.Min(focus.ScrollX, Math.Max(0, overflow));
        // With width 100 and scroll 0, a caret at 150 scrolls to 52; moving it to 10 then scrolls
        // back to 10.
        focus.ScrollX = Math.Min(Math.Max(shift, caret + CaretWidth - inside.Width), caret);
        var left = inside.X - focus.ScrollX;
        if (composed > 0) batch.Box(new Rect(left + from, inside.Max.Y - 2, caret - from, 1), 0, color);
        if (app.Clock.RealTime % 1 > 0.6f) return;
        batch.Box(new Rect(left + caret, inside.Y, CaretWidth, inside.Height), 0, Styles.Accent);
    }

    static int NearestIndex(float x, TextGenerator line)
    {
        var nearest = 0;
        for (var i = 1; i <= line.Characters.Length; i++)
        {
            // Indices inside and after a surrogate pair have the same x; <= picks the one after the pair.
            if (Math.Abs(line.LeftOf(i) - x) <= Math.Abs(line.LeftOf(nearest) - x)) nearest = i;
        }
        return nearest;
    }

    /// <summary>
    /// Flips y to a lower-left origin: on a 600-pixel screen, 10 to 40 becomes Y 560.
    /// </summary>
    Rect OnScreen(Rect area) => area with { Y = app.Screen.Height - area.Max.Y };

    /// <summary>
    /// Entry n caches a string of n dots.
    /// </summary>
    string Dots(int count)
    {
        while (dots.Count <= count) dots.Add(new string('•', dots.Count));
        return dots[count];
    }
}
