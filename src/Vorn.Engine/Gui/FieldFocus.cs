namespace Vorn.Engine;

/// <summary>The text field that is typed into, if there is one.</summary>
sealed class FieldFocus(App app)
{
    Rect? entered;
    bool untouched, seen;

    /// <summary>0 for none.</summary>
    public ulong Control { get; private set; }

    /// <summary>The next field that is drawn takes the text from now on, the first one after the last.</summary>
    public bool MovesOn { get; private set; }

    /// <summary>How many characters stand before the caret.</summary>
    public int Caret { get; set; }

    /// <summary>How many pixels of the text have moved out at the left.</summary>
    public float Shift { get; set; }

    public void BeginFrame() => untouched = true;

    public void MoveTo(ulong control)
    {
        if (control == Control) return;
        Leave();
        (Control, Shift) = (control, 0);
    }

    /// <summary>Takes what was typed in this frame, once. Enter leaves the field, Tab for the next one.</summary>
    /// <param name="area">Of the field, in pixels of the picture from its lower left corner.</param>
    public string Edit(string text, Rect area)
    {
        seen = true;
        if (entered != area) app.Window.EnterText(entered = area);
        Caret = Math.Clamp(Caret, 0, text.Length);
        if (!untouched) return text;
        untouched = false;
        if (app.Input.WentDown(Key.LeftArrow)) Caret -= WidthBefore(text);
        if (app.Input.WentDown(Key.RightArrow)) Caret += WidthBehind(text);
        var typed = app.Input.Typed;
        if (typed == "\b")
        {
            var gone = WidthBefore(text);
            Caret -= gone;
            return text.Remove(Caret, gone);
        }
        if (typed.EndsWith('\r') || typed.EndsWith('\t')) Leave();
        MovesOn = typed.EndsWith('\t');
        var more = Readable(typed);
        if (more == "") return text;
        Caret += more.Length;
        return text.Insert(Caret - more.Length, more);
    }

    public void EndDrawing()
    {
        // Its component is hidden, or another field of the program has begun to take the text.
        if (!seen || (entered != null && app.Window.TextArea != entered)) Leave();
        seen = false;
    }

    public void Leave()
    {
        if (entered != null && app.Window.TextArea == entered) app.Window.EnterText(null);
        entered = null;
        Control = 0;
        MovesOn = false;
    }

    // Half a surrogate pair is no character.
    int WidthBefore(string text) => Caret > 1 && char.IsSurrogatePair(text, Caret - 2) ? 2 : Math.Min(1, Caret);

    int WidthBehind(string text) =>
        Caret + 1 < text.Length && char.IsSurrogatePair(text, Caret) ? 2 : Math.Min(1, text.Length - Caret);

    static string Readable(string typed)
    {
        foreach (var character in typed)
        {
            if (char.IsControl(character)) return string.Concat(typed.Where(static c => !char.IsControl(c)));
        }
        return typed;
    }
}
