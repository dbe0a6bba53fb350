using System.Numerics;

namespace Vorn.Engine;

/// <summary>Which part of the text is seen, and the marks on it.</summary>
public partial class InputField
{
    // Seconds that the caret is seen, and then is not.
    const float Blink = 0.5f;

    static readonly Color32 SelectionColor = new(80, 140, 255, 110);

    InputMarks? marks;
    string shownComposed = "";
    bool caretSeen;
    float changeTime;

    /// <summary>Where the part of the text begins that the label shows.</summary>
    protected int DrawStart { get; set; }

    /// <summary>Behind its last character.</summary>
    protected int DrawEnd { get; set; }

    /// <summary>Lays out texts as the label does.</summary>
    protected TextGenerator Layout { get; } = new();

    /// <summary>What an input method is composing for this field.</summary>
    protected string Composed => Focused ? App.Input.Composed : "";

    /// <summary>Before which character of the label the caret stands.</summary>
    protected virtual int CaretInLabel => caret + Composed.Length - DrawStart;

    bool CaretIsOn => (int)((App.Clock.Time - changeTime) / Blink) % 2 == 0;

    /// <summary>Shows the text, or as much of it around the caret as fits in.</summary>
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
            var place = Focused ? caret + Composed.Length : 0;
            if (MultiLine) DrawLinesAround(place);
            else DrawCharactersAround(place);
            // A line break at its end would begin a line that isn't there.
            if (DrawStart < DrawEnd && DrawEnd < shown.Length && shown[DrawEnd - 1] == '\n') DrawEnd--;
        }
        label.Content = shown[DrawStart..DrawEnd];
        changeTime = App.Clock.Time;
        Rebuild();
    }

    /// <summary>Draws caret and selection anew.</summary>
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
        caretSeen = CaretIsOn;
        if (caretSeen) MarkCaret(CaretInLabel);
    }

    static InputMarks AddMarks(Text label)
    {
        var thing = label.Object.World.Create("Marks", label.Transform);
        thing.Layer = label.Object.Layer;
        var rect = thing.Transform.MakeRect();
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (Vector2.Zero, Vector2.One, label.Transform.Rect!.Pivot);
        (rect.Position, rect.SizeDelta) = (Vector2.Zero, Vector2.Zero);
        return thing.Add<InputMarks>();
    }

    void UpdateMarks()
    {
        if (!Focused) return;
        if (shownComposed != Composed)
        {
            shownComposed = Composed;
            UpdateLabel();
        }
        else if (caretSeen != CaretIsOn)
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

    void DrawCharactersAround(int place)
    {
        var length = Layout.Characters.Length;
        var room = Layout.Area.Width;
        var start = Math.Min(DrawStart, place);
        while (start > 0 && LeftOf(length) - LeftOf(start - 1) <= room) start--;
        // What has no width belongs to the character before it.
        while (start < place && (LeftOf(place) - LeftOf(start) > room || Layout.Characters[start].Width == 0)) start++;
        var end = start;
        while (end < length && LeftOf(end + 1) - LeftOf(start) <= room) end++;
        (DrawStart, DrawEnd) = (start, end);
    }

    void DrawLinesAround(int place)
    {
        var lines = Layout.Lines;
        var step = lines.Length > 1 ? lines[0].Top - lines[1].Top : lines[0].Height;
        var fitting = Math.Clamp(1 + (int)((Layout.Area.Height - lines[0].Height) / step), 1, lines.Length);
        var line = LineOf(place);
        var first = Math.Clamp(LineOf(DrawStart), line - fitting + 1, line);
        first = Math.Clamp(first, 0, lines.Length - fitting);
        DrawStart = lines[first].Start;
        if (first + fitting < lines.Length) DrawEnd = lines[first + fitting].Start;
    }

    /// <summary>The left edge of a character, or the right one of the last.</summary>
    float LeftOf(int character) =>
        character < Layout.Characters.Length ? Layout.Characters[character].Position.X : Layout.Vertices[^1].Position.X;

    int LineOf(int character)
    {
        var line = Layout.Lines.Length - 1;
        while (line > 0 && Layout.Lines[line].Start > character) line--;
        return line;
    }

    /// <summary>The character of the whole text before which a point of the screen lies.</summary>
    int IndexAt(Vector2 point)
    {
        if (!label.Exists() || !label.Font.Exists()) return content.Length;
        LayOutLabel(label);
        var place = label.Transform.ToLocal(new Vector3(point, 0)).Xy() * label.PixelsPerUnit;
        var line = 0;
        while (line < Layout.Lines.Length - 1 && place.Y < Layout.Lines[line + 1].Top) line++;
        var index = Layout.Lines[line].Start;
        var end = line < Layout.Lines.Length - 1 ? Layout.Lines[line + 1].Start - 1 : Layout.Characters.Length;
        while (index < end && place.X > Layout.Characters[index].Position.X + (Layout.Characters[index].Width / 2)) index++;
        return Math.Min(DrawStart + index, content.Length);
    }

    void LayOutLabel(Text label) => Layout.Populate(label.Content, label.SettingsFor(label.Transform.Rect!.Size));

    /// <summary>Marks characters of the whole text, as far as the label shows them.</summary>
    /// <param name="thickness">Of a line below them; 0 covers them.</param>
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

    void MarkCaret(int place)
    {
        if (place < 0 || place > Layout.Characters.Length) return;
        var line = Layout.Lines[LineOf(place)];
        Mark(LeftOf(place), line.Top - line.Height, Math.Max(1, line.Height / 16), line.Height, label!.Color);
    }

    void Mark(float x, float y, float width, float height, Color32 color)
    {
        // Whole pixels from the text's first corner, as its glyphs are, so that both stay together.
        var (scale, corner) = (1 / label!.PixelsPerUnit, Layout.Vertices[0].Position.Xy());
        var place = corner + Vector2.Round(new Vector2(x, y) - corner);
        var size = Vector2.Max(Vector2.One, Vector2.Round(new Vector2(width, height)));
        marks!.Add(Rect.Between(place * scale, (place + size) * scale), color, corner * scale);
    }
}
