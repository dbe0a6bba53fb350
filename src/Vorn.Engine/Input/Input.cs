using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// The touch, mouse and keyboard state of the current frame. A long frame loses no input: an event that would hide an
/// earlier one, such as a release after a press, is deferred to the next frame together with all later events.
/// </summary>
public sealed class Input
{
    readonly Queue<WindowEvent> pending = new();
    readonly TouchTracker fingers = new();
    readonly Keyboard keyboard;
    readonly IWindow window;

    internal Input(App app)
    {
        window = app.Window;
        keyboard = new Keyboard(window);
    }

    public string Clipboard
    {
        get => window.Clipboard;
        set => window.Clipboard = value;
    }

    /// <summary>The active touches, oldest first. Valid for the current frame only.</summary>
    public ReadOnlySpan<Touch> Touches => fingers.Touches;

    /// <summary>In screen pixels, with the origin at the lower left.</summary>
    public Vector2 MousePosition => fingers.MousePosition;

    /// <summary>True if the left button was pressed in this frame.</summary>
    public bool MouseDown => MousePhase == TouchPhase.Began;

    public bool MouseHeld => MousePhase is TouchPhase.Began or TouchPhase.Moved or TouchPhase.Stationary;

    public bool MouseUp => MousePhase is TouchPhase.Ended or TouchPhase.Canceled;

    /// <summary>The wheel movement in this frame, in notches; up is positive.</summary>
    public float Wheel { get; private set; }

    /// <summary>
    /// The characters typed in this frame while text input is active. Backspace, Tab and Enter arrive as \b, \t and \r, and
    /// Ctrl+V as the clipboard's text. A backspace or a paste is always the only input of its frame.
    /// </summary>
    public string TypedText => keyboard.TypedText;

    /// <summary>The IME's uncommitted text, to be shown at the caret.</summary>
    public string Composition => keyboard.Composition;

    TouchPhase? MousePhase
    {
        get
        {
            foreach (var touch in Touches)
            {
                if (touch.Finger == 0) return touch.Phase;
            }
            return null;
        }
    }

    /// <summary>True if the key was pressed in this frame. Auto-repeat counts as a press, except for gameplay keys.</summary>
    public bool WentDown(Key key) => keyboard.WentDown(key);

    /// <summary>Gameplay keys count as released while text input is active.</summary>
    public bool IsHeld(Key key) => keyboard.IsHeld(key);

    public bool WentUp(Key key) => keyboard.WentUp(key);

    /// <summary>Queues an event for the next frame.</summary>
    internal void Enqueue(in WindowEvent windowEvent) => pending.Enqueue(windowEvent);

    /// <summary>Builds the new frame's state from the queued events.</summary>
    internal void BeginFrame()
    {
        Wheel = 0;
        fingers.BeginFrame();
        keyboard.BeginFrame();
        while (pending.TryPeek(out var next) && TryApply(next)) pending.Dequeue();
    }

    /// <summary>Returns false to defer this event, and all later ones, to the next frame.</summary>
    bool TryApply(in WindowEvent windowEvent)
    {
        var position = new Vector2(windowEvent.X, windowEvent.Y);
        switch (windowEvent.Kind)
        {
            case WindowEventKind.PointerMoved: return fingers.Move(windowEvent.Finger, position);
            case WindowEventKind.PointerPressed: return TryPress(windowEvent.Finger, position, windowEvent.IsDoubleClick);
            case WindowEventKind.PointerReleased: return fingers.Release(windowEvent.Finger, position);
            case WindowEventKind.KeyPressed: return keyboard.Press(windowEvent.Key, repeated: false);
            case WindowEventKind.KeyRepeated: return keyboard.Press(windowEvent.Key, repeated: true);
            case WindowEventKind.KeyReleased: return keyboard.Release(windowEvent.Key);
            case WindowEventKind.TextTyped: return keyboard.Type(windowEvent.Text);
            case WindowEventKind.Unfocused: return fingers.CancelAll() && keyboard.ReleaseAll();
            case WindowEventKind.TextComposed: keyboard.Composition = windowEvent.Text; break;
            case WindowEventKind.Wheel: Wheel += windowEvent.Y; break;
        }
        return true;
    }

    /// <summary>A press may move the focus or end the edit, so it never shares a frame with typed text.</summary>
    bool TryPress(int finger, Vector2 position, bool isDoubleClick)
    {
        if (keyboard.TypedText != "" || !fingers.Press(finger, position, isDoubleClick)) return false;
        keyboard.CloseTyping();
        return true;
    }
}
