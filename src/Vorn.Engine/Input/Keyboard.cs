namespace Vorn.Engine;

/// <summary>
/// The keys, and the text that is typed with them. As with fingers, an event answers false when it doesn't fit with what this
/// frame shows already: it has to come again with the next.
/// </summary>
sealed class Keyboard(IWindow window)
{
    /// <summary>The keys that steer the game: up while text is entered.</summary>
    static readonly ulong GameKeys = Bits(
        Key.D1, Key.D2, Key.D3, Key.D4, Key.D5, Key.D6, Key.D7, Key.D8, Key.W, Key.A, Key.S, Key.D, Key.F5, Key.Tab);

    static readonly ulong Controls = Bits(Key.LeftControl, Key.RightControl);

    // One bit for each key.
    ulong down, held, up;
    bool full;

    /// <summary>Control characters included.</summary>
    public string Typed { get; private set; } = "";

    public string Composed { get; set; } = "";

    bool Writing => window.TextArea != null;

    public bool WentDown(Key key) => (down & Bits(key)) != 0;

    public bool IsHeld(Key key) => (held & Bits(key)) != 0;

    public bool WentUp(Key key) => (up & Bits(key)) != 0;

    public void BeginFrame()
    {
        down = up = 0;
        Typed = "";
        full = false;
        if (Writing) LetGo(GameKeys);
        else Composed = "";
    }

    public bool Press(Key key, bool repeated)
    {
        // While an input method composes, the keys are its own. Repeats that pile up in a long frame count once.
        if (Composed != "" || (repeated && WentDown(key))) return true;
        if (WentDown(key) || WentUp(key)) return false;
        if (Writing && !TypeWith(key)) return false;
        if ((Bits(key) & GameKeys) != 0 && (Writing || repeated)) return true;
        down |= Bits(key);
        held |= Bits(key);
        return true;
    }

    public bool Release(Key key)
    {
        if (WentDown(key)) return false;
        LetGo(Bits(key));
        return true;
    }

    public bool ReleaseAll()
    {
        if (down != 0) return false;
        LetGo(held);
        Composed = "";
        return true;
    }

    public bool Type(string text)
    {
        if (full) return false;
        Typed += text;
        return true;
    }

    /// <summary>Adds what keys type that a window sends no text for.</summary>
    bool TypeWith(Key key)
    {
        var control = (held & Controls) != 0;
        var paste = control && key == Key.V;
        // Whoever takes a backspace or a paste looks at no other character of that frame.
        var alone = paste || key == Key.Backspace;
        if (alone && Typed != "") return false;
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
        full |= alone;
        return true;
    }

    void LetGo(ulong keys)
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
