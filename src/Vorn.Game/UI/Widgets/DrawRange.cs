using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The characters of an <see cref="OverWriteInputField"/>'s text that its label displays. End is exclusive.</summary>
readonly record struct DrawRange(int Start, int End)
{
    /// <summary>Returns the range scrolled so that it contains the caret and fills the label.</summary>
    /// <param name="layout">The whole text, laid out in the label's rect without truncation.</param>
    public DrawRange Containing(int caret, TextGenerator layout, bool isMultiLine)
    {
        var end = Math.Min(End, layout.VisibleCount);
        var clamped = new DrawRange(Math.Min(Start, end), end);
        return isMultiLine ? clamped.ScrollLines(caret, layout) : clamped.ScrollCharacters(caret, layout);
    }

    static float HeightOf(TextGenerator layout, int firstLine, int lastLine) =>
        layout.Lines[firstLine].Top - layout.Lines[lastLine].Top + layout.Lines[lastLine].Height;

    static int DetermineCharacterLine(TextGenerator layout, int charPos)
    {
        var line = 0;
        while (line < layout.Lines.Length - 1 && layout.Lines[line + 1].Start <= charPos) line++;
        return line;
    }

    /// <summary>Excludes a trailing line break, which would add an empty line.</summary>
    static int GetLineEndPosition(TextGenerator layout, int line)
    {
        if (line >= layout.Lines.Length - 1) return layout.VisibleCount;
        var next = layout.Lines[line + 1].Start;
        return layout.Characters[next - 1].Width == 0 ? next - 1 : next;
    }

    DrawRange ScrollCharacters(int caret, TextGenerator layout)
    {
        var characters = layout.Characters;
        var (width, available) = (0f, layout.Area.Width);
        int start, end;
        if (caret > End || (caret == End && Start > 0))
        {
            start = end = caret;
            while (start > 0 && width + characters[start - 1].Width <= available) width += characters[--start].Width;
            // Skip leading zero-width characters: they belong to the previous character.
            while (start > 0 && start < end && characters[start].Width == 0) start++;
        }
        else
        {
            start = end = Math.Min(Start, caret);
        }
        while (end < layout.VisibleCount && (width += characters[end].Width) <= available) end++;
        return new DrawRange(start, end);
    }

    DrawRange ScrollLines(int caret, TextGenerator layout)
    {
        var available = layout.Area.Height;
        var first = DetermineCharacterLine(layout, caret);
        var last = first;
        if (caret <= End)
        {
            if (caret >= Start) first = last = DetermineCharacterLine(layout, Start);
            while (last < layout.Lines.Length - 1 && HeightOf(layout, first, last + 1) <= available) last++;
        }
        while (first > 0 && HeightOf(layout, first - 1, last) <= available) first--;
        return new DrawRange(layout.Lines[first].Start, GetLineEndPosition(layout, last));
    }
}
