namespace Vorn.Engine;

/// <summary>Tracks which immediate-GUI text field has keyboard focus, and applies typed input to it.</summary>
sealed class FieldFocus(App app)
{
    Rect? inputArea;
    bool inputPending, wasDrawn;

    /// <summary>Id of the focused field; 0 for none.</summary>
    public ulong Control { get; private set; }

    /// <summary>Tab was pressed: the next field drawn takes the focus, wrapping from the last to the first.</summary>
    public bool TabPending { get; private set; }

    /// <summary>Caret position as an index into the text.</summary>
    public int Caret { get; set; }

    /// <summary>Horizontal scroll offset of the text, in pixels.</summary>
    public float ScrollX { get; set; }

    public void BeginFrame() => inputPending = true;

    public void MoveTo(ulong control)
    {
        if (control == Control) return;
        Leave();
        Control = control;
        ScrollX = 0;
    }

    /// <summary>Applies this frame's typed input, once. Enter drops the focus; Tab moves it to the next field.</summary>
    /// <param name="area">The field's bounds in screen pixels, origin at the lower left.</param>
    public string Edit(string text, Rect area)
    {
        wasDrawn = true;
        if (inputArea != area) app.Window.SetTextInput(inputArea = area);
        Caret = Math.Clamp(Caret, 0, text.Length);
        if (!inputPending) return text;
        inputPending = false;
        if (app.Input.WentDown(Key.LeftArrow)) Caret = Characters.Previous(text, Caret);
        if (app.Input.WentDown(Key.RightArrow)) Caret = Characters.Next(text, Caret);
        var typed = app.Input.TypedText;
        if (typed == "\b")
        {
            var end = Caret;
            Caret = Characters.Previous(text, end);
            return text.Remove(Caret, end - Caret);
        }
        if (typed.EndsWith('\r') || typed.EndsWith('\t')) Leave();
        TabPending = typed.EndsWith('\t');
        var inserted = StripControlChars(typed);
        if (inserted == "") return text;
        Caret += inserted.Length;
        return text.Insert(Caret - inserted.Length, inserted);
    }

    public void EndDrawing()
    {
        // Drop the focus if the field was not drawn, or if another text field has taken over text input.
        if (!wasDrawn || (inputArea != null && app.Window.TextArea != inputArea)) Leave();
        wasDrawn = false;
    }

    public void Leave()
    {
        if (inputArea != null && app.Window.TextArea == inputArea) app.Window.SetTextInput(null);
        inputArea = null;
        Control = 0;
        TabPending = false;
    }

    static string StripControlChars(string typed)
    {
        foreach (var character in typed)
        {
            if (char.IsControl(character)) return string.Concat(typed.Where(static c => !char.IsControl(c)));
        }
        return typed;
    }
}
