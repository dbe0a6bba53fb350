using System.Numerics;

namespace Vorn.Engine;

/// <summary>The range of an <see cref="InputField"/>'s text that its label shows, scrolled to keep the caret visible.</summary>
sealed class InputViewport
{
    /// <summary>Index of the first visible character.</summary>
    public int Start { get; set; }

    /// <summary>Index after the last visible character.</summary>
    public int End { get; set; }

    /// <summary>Scratch layout: of the whole text while scrolling, and of the visible range after <see cref="LayOut"/>.</summary>
    public TextGenerator Layout { get; } = new();

    /// <summary>Scrolls no further than needed to show the caret, and returns as much of the text as fits the label.</summary>
    public string ScrollTo(int caret, string text, Text label, bool multiLine)
    {
        Start = Math.Min(Start, text.Length);
        End = text.Length;
        if (!label.Font.Exists()) return text[Start..];
        Layout.Populate(text, label.SettingsFor(label.Transform.Rect!.Size) with { Truncate = false });
        if (multiLine) ScrollLines(caret);
        else ScrollCharacters(caret);
        // Drop a trailing line break, which would add an empty line.
        if (Start < End && End < text.Length && text[End - 1] == '\n') End--;
        return text[Start..End];
    }

    /// <summary>Lays out the text that the label shows. The label must have a font.</summary>
    public void LayOut(Text label) => Layout.Populate(label.Content, label.SettingsFor(label.Transform.Rect!.Size));

    /// <summary>Returns the caret index in the whole text for a screen position. The label must have a font.</summary>
    public int IndexAt(Vector2 point, Text label)
    {
        LayOut(label);
        var local = label.Transform.ToLocalPoint(new Vector3(point, 0)).Xy() * label.PixelsPerUnit;
        var line = 0;
        while (line < Layout.Lines.Length - 1 && local.Y < Layout.Lines[line + 1].Top) line++;
        var index = Layout.Lines[line].Start;
        var end = line < Layout.Lines.Length - 1 ? Layout.Lines[line + 1].Start - 1 : Layout.Characters.Length;
        while (index < end && local.X > Layout.Characters[index].Position.X + (Layout.Characters[index].Width / 2)) index++;
        return Start + index;
    }

    void ScrollCharacters(int caret)
    {
        var length = Layout.Characters.Length;
        var maxWidth = Layout.Area.Width;
        var start = Math.Min(Start, caret);
        while (start > 0 && Layout.LeftOf(length) - Layout.LeftOf(start - 1) <= maxWidth) start--;
        var caretX = Layout.LeftOf(caret);
        // Never start on a zero-width character: it belongs to the preceding character.
        while (start < caret && (caretX - Layout.LeftOf(start) > maxWidth || Layout.Characters[start].Width == 0)) start++;
        var end = start;
        while (end < length && Layout.LeftOf(end + 1) - Layout.LeftOf(start) <= maxWidth) end++;
        Start = start;
        End = end;
    }

    void ScrollLines(int caret)
    {
        var lines = Layout.Lines;
        var step = lines.Length > 1 ? lines[0].Top - lines[1].Top : lines[0].Height;
        var fitting = Math.Clamp(1 + (int)((Layout.Area.Height - lines[0].Height) / step), 1, lines.Length);
        var line = Layout.LineOf(caret);
        var first = Math.Clamp(Layout.LineOf(Start), line - fitting + 1, line);
        first = Math.Clamp(first, 0, lines.Length - fitting);
        Start = lines[first].Start;
        if (first + fitting < lines.Length) End = lines[first + fitting].Start;
    }
}
