using System.Numerics;

namespace Vorn.Engine;

// Scrolling of the visible text, and drawing of the caret and selection.
public partial class InputField
{
    // Seconds that the caret stays on, and then off.
    const float BlinkInterval = 0.5f;

    static readonly Color32 SelectionColor = new(80, 140, 255, 110);

    InputMarks? marks;
    string shownComposed = "";
    bool caretVisible;
    float changeTime;

    /// <summary>Index of the first character that the label shows.</summary>
    protected int DrawStart { get; set; }

    /// <summary>Index after the last character that the label shows.</summary>
    protected int DrawEnd { get; set; }

    /// <summary>Scratch layout that uses the label's settings.</summary>
    protected TextGenerator Layout { get; } = new();

    /// <summary>The current IME composition string; empty when not focused.</summary>
    protected string Composed => Focused ? App.Input.Composition : "";

    /// <summary>Caret index relative to the label's text.</summary>
    protected virtual int CaretInLabel => caret + Composed.Length - DrawStart;

    bool CaretIsOn => (int)((App.Clock.Time - changeTime) / BlinkInterval) % 2 == 0;

    /// <summary>Fills the label with as much of the text around the caret as fits.</summary>
    protected virtual void UpdateLabel()
    {
        if (!label.Exists()) return;
        var shown = content.Insert(caret, Composed);
        if (InputType == InputType.Password) shown = new string('*', shown.Length);
        if (Placeholder.Exists()) Placeholder.Enabled = shown == "";
        (DrawStart, DrawEnd) = (Math.Min(DrawStart, shown.Length), shown.Length);
        if (label.Font.Exists())
        {
            Layout.Populate(shown, label.SettingsFor(label.Transform.Rect!.Size) with { Truncate = false });
            var caretIndex = Focused ? caret + Composed.Length : 0;
            if (MultiLine) DrawLinesAround(caretIndex);
            else DrawCharactersAround(caretIndex);
            // Drop a trailing line break, which would add an empty line.
            if (DrawStart < DrawEnd && DrawEnd < shown.Length && shown[DrawEnd - 1] == '\n') DrawEnd--;
        }
        label.Content = shown[DrawStart..DrawEnd];
        changeTime = App.Clock.Time;
        Rebuild();
    }

    /// <summary>Rebuilds the caret and selection geometry.</summary>
    protected virtual void Rebuild()
    {
        if (!Focused || !label.Exists() || !label.Font.Exists())
        {
            marks?.Clear();
            return;
        }
        if (!marks.Exists()) marks = AddMarks(label);
        marks.Clear();
        LayOutLabel(label);
        var (from, to) = Selection;
        if (Composed == "") Mark(from, to, SelectionColor);
        else Mark(caret, caret + Composed.Length, label.Color, thickness: 1);
        caretVisible = CaretIsOn;
        if (caretVisible) MarkCaret(CaretInLabel);
    }

    static InputMarks AddMarks(Text label)
    {
        var marksObject = label.Object.World.Create("Marks", label.Transform);
        marksObject.Layer = label.Object.Layer;
        var rect = marksObject.Transform.MakeRect();
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (Vector2.Zero, Vector2.One, label.Transform.Rect!.Pivot);
        (rect.Position, rect.SizeDelta) = (Vector2.Zero, Vector2.Zero);
        return marksObject.Add<InputMarks>();
    }

    void UpdateMarks()
    {
        if (!Focused) return;
        if (shownComposed != Composed)
        {
            shownComposed = Composed;
            UpdateLabel();
        }
        else if (caretVisible != CaretIsOn)
        {
            Rebuild();
        }
    }

    void SetUpLabel()
    {
        if (!label.Exists()) return;
        label.Markup = false;
        label.Wrap = MultiLine;
        if (Object is { ActiveInHierarchy: true }) UpdateLabel();
    }

    void DrawCharactersAround(int caretIndex)
    {
        var length = Layout.Characters.Length;
        var maxWidth = Layout.Area.Width;
        var start = Math.Min(DrawStart, caretIndex);
        while (start > 0 && LeftOf(length) - LeftOf(start - 1) <= maxWidth) start--;
        // Never start on a zero-width character: it belongs to the preceding one.
        while (start < caretIndex && (LeftOf(caretIndex) - LeftOf(start) > maxWidth || Layout.Characters[start].Width == 0))
        {
            start++;
        }
        var end = start;
        while (end < length && LeftOf(end + 1) - LeftOf(start) <= maxWidth) end++;
        (DrawStart, DrawEnd) = (start, end);
    }

    void DrawLinesAround(int caretIndex)
    {
        var lines = Layout.Lines;
        var step = lines.Length > 1 ? lines[0].Top - lines[1].Top : lines[0].Height;
        var fitting = Math.Clamp(1 + (int)((Layout.Area.Height - lines[0].Height) / step), 1, lines.Length);
        var line = LineOf(caretIndex);
        var first = Math.Clamp(LineOf(DrawStart), line - fitting + 1, line);
        first = Math.Clamp(first, 0, lines.Length - fitting);
        DrawStart = lines[first].Start;
        if (first + fitting < lines.Length) DrawEnd = lines[first + fitting].Start;
    }

    /// <summary>X of a character's left edge; for the index past the end, the right edge of the text.</summary>
    float LeftOf(int character) =>
        character < Layout.Characters.Length ? Layout.Characters[character].Position.X : Layout.Vertices[^1].Position.X;

    int LineOf(int character)
    {
        var line = Layout.Lines.Length - 1;
        while (line > 0 && Layout.Lines[line].Start > character) line--;
        return line;
    }

    /// <summary>Returns the caret index in the full text for a screen position.</summary>
    int IndexAt(Vector2 point)
    {
        if (!label.Exists() || !label.Font.Exists()) return content.Length;
        LayOutLabel(label);
        var local = label.Transform.ToLocalPoint(new Vector3(point, 0)).Xy() * label.PixelsPerUnit;
        var line = 0;
        while (line < Layout.Lines.Length - 1 && local.Y < Layout.Lines[line + 1].Top) line++;
        var index = Layout.Lines[line].Start;
        var end = line < Layout.Lines.Length - 1 ? Layout.Lines[line + 1].Start - 1 : Layout.Characters.Length;
        while (index < end && local.X > Layout.Characters[index].Position.X + (Layout.Characters[index].Width / 2)) index++;
        return Math.Min(DrawStart + index, content.Length);
    }

    void LayOutLabel(Text label) => Layout.Populate(label.Content, label.SettingsFor(label.Transform.Rect!.Size));

    /// <summary>Highlights the visible part of a range of the full text.</summary>
    /// <param name="thickness">Underline thickness; 0 highlights the full line height.</param>
    void Mark(int from, int to, Color32 color, float thickness = 0)
    {
        var lines = Layout.Lines;
        for (var i = 0; i < lines.Length; i++)
        {
            var end = i + 1 < lines.Length ? lines[i + 1].Start : Layout.Characters.Length;
            var (first, last) = (Math.Max(from - DrawStart, lines[i].Start), Math.Min(to - DrawStart, end) - 1);
            if (first > last) continue;
            var (left, right) = (LeftOf(first), LeftOf(last) + Layout.Characters[last].Width);
            Mark(left, lines[i].Top - lines[i].Height, right - left, thickness > 0 ? thickness : lines[i].Height, color);
        }
    }

    void MarkCaret(int caretIndex)
    {
        if (caretIndex < 0 || caretIndex > Layout.Characters.Length) return;
        var line = Layout.Lines[LineOf(caretIndex)];
        Mark(LeftOf(caretIndex), line.Top - line.Height, Math.Max(1, line.Height / 16), line.Height, label!.Color);
    }

    void Mark(float x, float y, float width, float height, Color32 color)
    {
        // Snap relative to the text's first vertex, as the glyphs do, so that marks and glyphs stay aligned.
        var (scale, corner) = (1 / label!.PixelsPerUnit, Layout.Vertices[0].Position.Xy());
        var snapped = corner + Vector2.Round(new Vector2(x, y) - corner);
        var size = Vector2.Max(Vector2.One, Vector2.Round(new Vector2(width, height)));
        marks!.Add(Rect.Between(snapped * scale, (snapped + size) * scale), color, corner * scale);
    }
}
