/*
 * Cuts the field's text down to the part that fits its label. UpdateLabel lays out the whole text,
 * moves DrawStart and DrawEnd so that they take in the caret, and shows that slice. Single-line
 * fields fit characters by width, multi-line fields fit whole lines by height. The range carries
 * over between calls as the starting point for the next one, and the helpers read Layout, so
 * Populate must run first.
 */
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Selects the range of the text that the label displays.</summary>
public sealed partial class OverWriteInputField
{
    /// <summary>Always the end of the label, whose characters may differ from the field's content.</summary>
    protected override int CaretInLabel => Label!.Content.Length;

    protected override void UpdateLabel()
    {
        if (!Label.Exists() || !Label.Font.Exists()) return;
        var shown = Content + Composed;
        if (onKeypress != null) shown = onKeypress(shown) ?? "";
        if (PlaceHolder.Exists()) PlaceHolder.Enabled = shown == "";
        if (shown != "")
        {
            Layout.Populate(shown, Label.SettingsFor(Label.Transform.Rect!.Size) with { Truncate = false });
            // Keeps the caret's distance from the end, since onKeypress may change the length:
            // content of 3 with the caret at 3, shown as 5 characters, gives 5.
            SetDrawRangeToContainCaretPosition(Math.Max(0, shown.Length - (Content.Length - Caret)));
            shown = shown[DrawStart..DrawEnd];
        }
        Label.Content = isPassowrd ? passwordContentArray[Math.Min(shown.Length, maxPasswordLength)] : shown;
        Rebuild();
    }

    void SetDrawRangeToContainCaretPosition(int caretPos)
    {
        // The old range may reach past a text that has since become shorter.
        DrawEnd = Math.Min(DrawEnd, Layout.VisibleCount);
        DrawStart = Math.Min(DrawStart, DrawEnd);
        if (MultiLine) DrawLines(caretPos, Layout.Area.Height);
        else DrawCharacters(caretPos, Layout.Area.Width);
    }

    void DrawCharacters(int caretPos, float available)
    {
        var characters = Layout.Characters;
        var width = 0f;
        // The caret has passed the right edge, so refit leftwards from it: with widths of 10, 35
        // available and the caret at 6, the range becomes 3 to 6.
        if (caretPos > DrawEnd || (caretPos == DrawEnd && DrawStart > 0))
        {
            DrawStart = DrawEnd = caretPos;
            while (DrawStart > 0 && width + characters[DrawStart - 1].Width <= available) width += characters[--DrawStart].Width;
            // Skip leading zero-width characters: they belong to the previous character.
            while (DrawStart > 0 && DrawStart < DrawEnd && characters[DrawStart].Width == 0) DrawStart++;
        }
        else
        {
            DrawEnd = DrawStart = Math.Min(DrawStart, caretPos);
        }
        while (DrawEnd < Layout.VisibleCount && (width += characters[DrawEnd].Width) <= available) DrawEnd++;
    }

    void DrawLines(int caretPos, float available)
    {
        var lines = Layout.Lines;
        var first = DetermineCharacterLine(caretPos);
        var last = first;
        if (caretPos <= DrawEnd)
        {
            // With the caret still in range, keep the top line; otherwise start from the caret's
            // line.
            if (caretPos >= DrawStart) first = last = DetermineCharacterLine(DrawStart);
            while (last < lines.Length - 1 && HeightOf(first, last + 1) <= available) last++;
        }
        while (first > 0 && HeightOf(first - 1, last) <= available) first--;
        (DrawStart, DrawEnd) = (GetLineStartPosition(first), GetLineEndPosition(last));
    }

    /// <summary>
    /// Tops decrease down the text: tops 0 and -20 with height 20 give 40.
    /// </summary>
    float HeightOf(int firstLine, int lastLine) =>
        Layout.Lines[firstLine].Top - Layout.Lines[lastLine].Top + Layout.Lines[lastLine].Height;

    int DetermineCharacterLine(int charPos)
    {
        var line = 0;
        while (line < Layout.Lines.Length - 1 && Layout.Lines[line + 1].Start <= charPos) line++;
        return line;
    }

    int GetLineStartPosition(int line) => Layout.Lines[Math.Clamp(line, 0, Layout.Lines.Length - 1)].Start;

    /// <summary>Excludes a trailing line break, which would add an empty line.</summary>
    int GetLineEndPosition(int line)
    {
        if (line >= Layout.Lines.Length - 1) return Layout.VisibleCount;
        var next = Layout.Lines[line + 1].Start;
        return Layout.Characters[next - 1].Width == 0 ? next - 1 : next;
    }
}
