using System.Numerics;

namespace Vorn.Engine;

/// <summary>How keys, pointer and keyboards on the screen change the text and the selection.</summary>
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

    /// <summary>Takes over what was typed on a keyboard on the screen.</summary>
    protected virtual void TakeFrom(ITouchKeyboard keyboard)
    {
        if (keyboard.Text != content)
        {
            if (!ReadOnly) Content = keyboard.Text;
            // The limit may have cut it.
            keyboard.Text = content;
            MoveToEnd();
            UpdateLabel();
        }
        if (keyboard.Status != TouchKeyboardStatus.Visible) Deselect();
    }

    /// <summary>Moves the caret to where the pointer or a key wants it.</summary>
    /// <param name="keepStart">Selects what lies between.</param>
    protected virtual void SelectTo(int place, bool keepStart)
    {
        if (caret == place && (keepStart || selected == place)) return;
        caret = place;
        if (!keepStart) selected = place;
        UpdateLabel();
    }

    /// <summary>A press on the field focuses it and places the caret, a drag selects, a press elsewhere ends the edit.</summary>
    void FollowPointer()
    {
        var input = App.Input;
        if (input.MouseDown) Press(input.MousePlace);
        else if (!input.MouseHeld) dragging = false;
        else if (dragging && Focused) SelectTo(IndexAt(input.MousePlace), keepStart: true);
    }

    void Press(Vector2 point)
    {
        dragging = Interactable && Transform.MakeRect().Area.Contains(Transform.ToLocal(new Vector3(point, 0)).Xy())
            && !App.Gui.Takes(point) && !App.Canvases.IsCovered(Transform, point);
        if (!dragging)
        {
            Deselect();
            return;
        }
        // Taking the focus scrolls to the end, but what was pressed is what was seen.
        var (start, place) = (DrawStart, IndexAt(point));
        if (!Focused) Activate();
        if (!Focused) return;
        DrawStart = start;
        SelectTo(place, keepStart: false);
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

    /// <summary>One character to the left; the halves of a pair are one.</summary>
    int Before(int place) => place > 1 && char.IsSurrogatePair(content, place - 2) ? place - 2 : Math.Max(0, place - 1);

    int After(int place) =>
        place < content.Length - 1 && char.IsSurrogatePair(content, place) ? place + 2 : Math.Min(content.Length, place + 1);

    string Fit(string text)
    {
        if (!MultiLine) text = text.ReplaceLineEndings("");
        if (Limit <= 0 || text.Length <= Limit) return text;
        return text[..(char.IsHighSurrogate(text[Limit - 1]) ? Limit - 1 : Limit)];
    }
}
