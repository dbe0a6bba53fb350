using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// What fingers, mouse and keyboard did, as one picture for each frame. Nothing is lost in a long frame: what would hide
/// behind something else, as a press behind its release, moves on to the next frame with all that came after it.
/// </summary>
public sealed class Input
{
    readonly Queue<WindowEvent> waiting = new();
    readonly Fingers fingers = new();
    readonly Keyboard keyboard;
    readonly IWindow window;

    internal Input(App app)
    {
        window = app.Window;
        keyboard = new Keyboard(window);
    }

    /// <summary>The text that this program and others last copied.</summary>
    public string Clipboard
    {
        get => window.Clipboard;
        set => window.Clipboard = value;
    }

    /// <summary>The fingers on the screen in the order in which they came; valid within the frame.</summary>
    public ReadOnlySpan<Touch> Touches => fingers.Touches;

    /// <summary>In pixels of the picture, from its lower left corner.</summary>
    public Vector2 MousePlace => fingers.MousePlace;

    /// <summary>The left button went down in this frame.</summary>
    public bool MouseDown => MousePhase == TouchPhase.Began;

    public bool MouseHeld => MousePhase is TouchPhase.Began or TouchPhase.Moved or TouchPhase.Stationary;

    public bool MouseUp => MousePhase is TouchPhase.Ended or TouchPhase.Canceled;

    /// <summary>Notches that the wheel turned in this frame, upwards positive.</summary>
    public float Wheel { get; private set; }

    /// <summary>
    /// The characters typed in this frame, while text is entered: backspace, tab and Enter come as \b, \t and \r, Ctrl+V as the
    /// clipboard's text. A backspace and a paste are always alone.
    /// </summary>
    public string Typed => keyboard.Typed;

    /// <summary>What an input method is composing, to be shown where it will be typed.</summary>
    public string Composed => keyboard.Composed;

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

    /// <summary>The key went down in this frame. Held, it does so again and again, unless it steers the game.</summary>
    public bool WentDown(Key key) => keyboard.WentDown(key);

    /// <summary>The keys that steer the game are up while text is entered.</summary>
    public bool IsHeld(Key key) => keyboard.IsHeld(key);

    public bool WentUp(Key key) => keyboard.WentUp(key);

    /// <summary>Takes an event into the next frame's picture.</summary>
    internal void Take(in WindowEvent happened) => waiting.Enqueue(happened);

    /// <summary>Makes the picture of the new frame from the events taken since the last one.</summary>
    internal void BeginFrame()
    {
        Wheel = 0;
        fingers.BeginFrame();
        keyboard.BeginFrame();
        while (waiting.TryPeek(out var next) && Show(next)) waiting.Dequeue();
    }

    /// <summary>False leaves the event, and all behind it, for the next frame.</summary>
    bool Show(in WindowEvent happened)
    {
        var place = new Vector2(happened.X, happened.Y);
        switch (happened.Kind)
        {
            case WindowEventKind.PointerMoved: return fingers.Move(happened.Finger, place);
            case WindowEventKind.PointerPressed: return fingers.Press(happened.Finger, place);
            case WindowEventKind.PointerReleased: return fingers.Release(happened.Finger, place);
            case WindowEventKind.KeyPressed: return keyboard.Press(happened.Key, repeated: false);
            case WindowEventKind.KeyRepeated: return keyboard.Press(happened.Key, repeated: true);
            case WindowEventKind.KeyReleased: return keyboard.Release(happened.Key);
            case WindowEventKind.TextTyped: return keyboard.Type(happened.Text);
            case WindowEventKind.Unfocused: return fingers.CancelAll() && keyboard.ReleaseAll();
            case WindowEventKind.TextComposed: keyboard.Composed = happened.Text; break;
            case WindowEventKind.Wheel: Wheel += happened.Y; break;
        }
        return true;
    }
}
