namespace Vorn.Engine;

public enum WindowEventKind
{
    /// <summary>The pointer moved to X, Y.</summary>
    PointerMoved,
    PointerPressed,
    PointerReleased,

    /// <summary>The wheel turned by Y notches, upwards positive.</summary>
    Wheel,
    KeyPressed,
    KeyRepeated,
    KeyReleased,

    /// <summary>Finished text, from the keyboard or an input method.</summary>
    TextTyped,

    /// <summary>Text that an input method is still composing; empty when it ends.</summary>
    TextComposed,
    Focused,
    Unfocused,
    Minimised,
    Restored,
    MemoryLow,
    CloseRequested,
}

/// <summary>What a window tells the program. Places are pixels of the picture, from its lower left corner.</summary>
/// <param name="Finger">0 is the mouse's left button or the first finger.</param>
public readonly record struct WindowEvent(
    WindowEventKind Kind, float X = 0, float Y = 0, int Finger = 0, Key Key = Key.None, string Text = "");
