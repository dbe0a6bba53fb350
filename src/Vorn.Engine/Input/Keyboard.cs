namespace Vorn.Engine;

/// <summary>
/// Tracks key state and typed text. A method returns false if its event conflicts with this frame's state; the caller
/// must then retry the event in the next frame.
/// </summary>
sealed class Keyboard(IWindow window)
{
    /// <summary>The gameplay keys, which count as released while text input is active.</summary>
    static readonly ulong GameKeys = Bits(
        Key.D1, Key.D2, Key.D3, Key.D4, Key.D5, Key.D6, Key.D7, Key.D8, Key.W, Key.A, Key.S, Key.D, Key.F5, Key.Tab);

    static readonly ulong ControlKeys = Bits(Key.LeftControl, Key.RightControl);

    // One bit per key.
    ulong down, held, up;
    bool typingClosed;

    /// <summary>Includes control characters.</summary>
    public string TypedText { get; private set; } = "";

    public string Composition { get; set; } = "";

    bool TextInputActive => window.TextArea != null;

    public bool WentDown(Key key) => (down & Bits(key)) != 0;

    public bool IsHeld(Key key) => (held & Bits(key)) != 0;

    public bool WentUp(Key key) => (up & Bits(key)) != 0;

    public void BeginFrame()
    {
        down = up = 0;
        TypedText = "";
        typingClosed = false;
        if (TextInputActive) ReleaseKeys(GameKeys);
        else Composition = "";
    }

    public bool Press(Key key, bool repeated)
    {
        // The IME consumes keys while it composes. Repeats that pile up in a long frame count once.
        if (Composition != "" || (repeated && WentDown(key))) return true;
        if (WentDown(key) || WentUp(key)) return false;
        if (TextInputActive && !TypeSpecialKey(key)) return false;
        if ((Bits(key) & GameKeys) != 0 && (TextInputActive || repeated)) return true;
        down |= Bits(key);
        held |= Bits(key);
        return true;
    }

    public bool Release(Key key)
    {
        if (WentDown(key)) return false;
        ReleaseKeys(Bits(key));
        return true;
    }

    public bool ReleaseAll()
    {
        if (down != 0) return false;
        ReleaseKeys(held);
        Composition = "";
        return true;
    }

    public bool Type(string text)
    {
        if (typingClosed) return false;
        TypedText += text;
        return true;
    }

    /// <summary>Defers any further text to the next frame.</summary>
    public void CloseTyping() => typingClosed = true;

    /// <summary>Types the text of keys for which the window sends no text event.</summary>
    bool TypeSpecialKey(Key key)
    {
        var control = (held & ControlKeys) != 0;
        var paste = control && key == Key.V;
        // Code that handles a backspace or a paste ignores the frame's other characters, so each needs its own frame.
        var exclusive = paste || key == Key.Backspace;
        if (exclusive && TypedText != "") return false;
        var text = key switch
        {
            _ when paste => window.Clipboard,
            _ when control => "",
            Key.Backspace => "\b",
            Key.Tab => "\t",
            Key.Enter => "\r",
            _ => "",
        };
        if (text != "" && !Type(text)) return false;
        // Tab and Enter may move the focus, so the characters after them wait for the next frame.
        typingClosed |= exclusive || text is "\t" or "\r";
        return true;
    }

    void ReleaseKeys(ulong keys)
    {
        up |= held & keys;
        held &= ~keys;
    }

    static ulong Bits(params ReadOnlySpan<Key> keys)
    {
        var bits = 0ul;
        foreach (var key in keys) bits |= 1ul << (int)key;
        return bits;
    }
}
