using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Which part of the text is seen.</summary>
public sealed partial class OverWriteInputField
{
    /// <summary>The label may show other characters than the text has.</summary>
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
            SetDrawRangeToContainCaretPosition(Math.Max(0, shown.Length - (Content.Length - Caret)));
            shown = shown[DrawStart..DrawEnd];
        }
        Label.Content = isPassowrd ? passwordContentArray[Math.Min(shown.Length, maxPasswordLength)] : shown;
        Rebuild();
    }

    void SetDrawRangeToContainCaretPosition(int caretPos)
    {
        DrawEnd = Math.Min(DrawEnd, Layout.VisibleCount);
        DrawStart = Math.Min(DrawStart, DrawEnd);
        if (MultiLine) DrawLines(caretPos, Layout.Area.Height);
        else DrawCharacters(caretPos, Layout.Area.Width);
    }

    void DrawCharacters(int caretPos, float room)
    {
        var characters = Layout.Characters;
        var width = 0f;
        if (caretPos > DrawEnd || (caretPos == DrawEnd && DrawStart > 0))
        {
            DrawStart = DrawEnd = caretPos;
            while (DrawStart > 0 && width + characters[DrawStart - 1].Width <= room) width += characters[--DrawStart].Width;
            // What has no width belongs to the character before it.
            while (DrawStart > 0 && DrawStart < DrawEnd && characters[DrawStart].Width == 0) DrawStart++;
        }
        else
        {
            DrawEnd = DrawStart = Math.Min(DrawStart, caretPos);
        }
        while (DrawEnd < Layout.VisibleCount && (width += characters[DrawEnd].Width) <= room) DrawEnd++;
    }

    void DrawLines(int caretPos, float room)
    {
        var lines = Layout.Lines;
        var first = DetermineCharacterLine(caretPos);
        var last = first;
        if (caretPos <= DrawEnd)
        {
            if (caretPos >= DrawStart) first = last = DetermineCharacterLine(DrawStart);
            while (last < lines.Length - 1 && HeightOf(first, last + 1) <= room) last++;
        }
        while (first > 0 && HeightOf(first - 1, last) <= room) first--;
        (DrawStart, DrawEnd) = (GetLineStartPosition(first), GetLineEndPosition(last));
    }

    float HeightOf(int firstLine, int lastLine) =>
        Layout.Lines[firstLine].Top - Layout.Lines[lastLine].Top + Layout.Lines[lastLine].Height;

    int DetermineCharacterLine(int charPos)
    {
        var line = 0;
        while (line < Layout.Lines.Length - 1 && Layout.Lines[line + 1].Start <= charPos) line++;
        return line;
    }

    int GetLineStartPosition(int line) => Layout.Lines[Math.Clamp(line, 0, Layout.Lines.Length - 1)].Start;

    /// <summary>Without the line break, which would begin a line that isn't there.</summary>
    int GetLineEndPosition(int line)
    {
        if (line >= Layout.Lines.Length - 1) return Layout.VisibleCount;
        var next = Layout.Lines[line + 1].Start;
        return Layout.Characters[next - 1].Width == 0 ? next - 1 : next;
    }
}
