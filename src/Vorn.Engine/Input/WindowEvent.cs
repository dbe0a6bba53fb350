namespace Vorn.Engine;

public enum WindowEventKind
{
    /// <summary>The pointer moved to X, Y.</summary>
    PointerMoved,
    PointerPressed,
    PointerReleased,

    /// <summary>The wheel turned by Y notches; up is positive.</summary>
    Wheel,
    KeyPressed,
    KeyRepeated,
    KeyReleased,

    /// <summary>Committed text from the keyboard or an IME.</summary>
    TextTyped,

    /// <summary>An IME's uncommitted text; empty when composition ends.</summary>
    TextComposed,
    Focused,
    Unfocused,
    Minimised,
    Restored,
    MemoryLow,
    CloseRequested,
}

/// <summary>An event from the window. Positions are in screen pixels, with the origin at the lower left.</summary>
/// <param name="Finger">0 is the left mouse button or the first finger.</param>
/// <param name="IsDoubleClick">The press is the second one of a double click.</param>
public readonly record struct WindowEvent(
    WindowEventKind Kind, float X = 0, float Y = 0, int Finger = 0, Key Key = Key.None, string Text = "",
    bool IsDoubleClick = false);
