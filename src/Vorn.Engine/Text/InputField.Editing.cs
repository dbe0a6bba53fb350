using System.Numerics;

namespace Vorn.Engine;

// Editing of the text and selection by keys, pointer and on-screen keyboard.
public partial class InputField
{
    bool dragging;

    (int From, int To) Selection => (Math.Min(caret, selected), Math.Max(caret, selected));

    /// <summary>Removes the selection, or else the character before the caret.</summary>
    protected virtual void Backspace()
    {
        if (ReadOnly) return;
        var (from, to) = Selection;
        Replace(from == to ? Before(from) : from, to, "");
    }

    /// <summary>Syncs the field with the on-screen keyboard's text and status.</summary>
    protected virtual void SyncWithKeyboard(ITouchKeyboard keyboard)
    {
        if (keyboard.Text != content)
        {
            if (!ReadOnly) Content = keyboard.Text;
            // Write back, because Limit may have truncated the text.
            keyboard.Text = content;
            MoveToEnd();
            UpdateLabel();
        }
        if (keyboard.Status != TouchKeyboardStatus.Visible) Deselect();
    }

    /// <summary>Moves the caret to an index.</summary>
    /// <param name="keepStart">Keeps the selection anchor, extending the selection.</param>
    protected virtual void SelectTo(int index, bool keepStart)
    {
        if (caret == index && (keepStart || selected == index)) return;
        caret = index;
        if (!keepStart) selected = index;
        UpdateLabel();
    }

    /// <summary>A press on the field focuses it and sets the caret, a drag selects, a press elsewhere ends the edit.</summary>
    void FollowPointer()
    {
        var input = App.Input;
        if (input.MouseDown) Press(input.MousePosition);
        else if (!input.MouseHeld) dragging = false;
        else if (dragging && Focused) SelectTo(IndexAt(input.MousePosition), keepStart: true);
    }

    void Press(Vector2 point)
    {
        dragging = Interactable && Transform.MakeRect().Area.Contains(Transform.ToLocalPoint(new Vector3(point, 0)).Xy())
            && !App.Gui.HitTest(point) && !App.Canvases.IsCovered(Transform, point);
        if (!dragging)
        {
            Deselect();
            return;
        }
        // Activate scrolls to the end, so resolve the press against the text that was visible first.
        var (start, index) = (DrawStart, IndexAt(point));
        if (!Focused) Activate();
        if (!Focused) return;
        DrawStart = start;
        SelectTo(index, keepStart: false);
    }

    void MoveWithKeys()
    {
        if (App.Input.WentDown(Key.LeftArrow)) SelectTo(Before(caret), keepStart: false);
        if (App.Input.WentDown(Key.RightArrow)) SelectTo(After(caret), keepStart: false);
    }

    void Replace(int from, int to, string text)
    {
        if (from == to && text == "") return;
        Store(content[..from] + text + content[to..]);
        caret = selected = from + text.Length;
        ValueChanged?.Invoke(content);
        UpdateLabel();
    }

    /// <summary>Index of the previous character; a surrogate pair counts as one.</summary>
    int Before(int index) => index > 1 && char.IsSurrogatePair(content, index - 2) ? index - 2 : Math.Max(0, index - 1);

    int After(int index) =>
        index < content.Length - 1 && char.IsSurrogatePair(content, index) ? index + 2 : Math.Min(content.Length, index + 1);

    string Fit(string text)
    {
        if (!MultiLine) text = text.ReplaceLineEndings("");
        if (Limit <= 0 || text.Length <= Limit) return text;
        return text[..(char.IsHighSurrogate(text[Limit - 1]) ? Limit - 1 : Limit)];
    }
}
