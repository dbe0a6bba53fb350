/*
 * Drains SDL's event queue into a list of window events, once per call of Poll. Translate picks
 * the event kind; mouse and touch input then meet in PointerEvent, which converts the position to
 * frame pixels and detects double clicks, while keys go through a lookup table. Finger slots, the
 * double click state and the minimised flag persist between polls, so one instance must see all
 * polls of its window.
 */
using System.Numerics;
using SDL;
using static SDL.SDL_EventType;
using static SDL.SDL_Scancode;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

/// <summary>Translates SDL events into <see cref="WindowEvent"/>s.</summary>
/// <param name="toFrame">Converts a window position in points to frame pixels.</param>
sealed unsafe class SdlEvents(SDL_Window* window, Func<float, float, Vector2> toFrame, TimeProvider time)
{
    // Mapped by scancode, so the physical positions are the same in every keyboard layout. V is mapped by keycode instead,
    // because Ctrl+V follows the letter.
    static readonly Dictionary<SDL_Scancode, Key> Keys = new()
    {
        [SDL_SCANCODE_1] = Key.D1,
        [SDL_SCANCODE_2] = Key.D2,
        [SDL_SCANCODE_3] = Key.D3,
        [SDL_SCANCODE_4] = Key.D4,
        [SDL_SCANCODE_5] = Key.D5,
        [SDL_SCANCODE_6] = Key.D6,
        [SDL_SCANCODE_7] = Key.D7,
        [SDL_SCANCODE_8] = Key.D8,
        [SDL_SCANCODE_W] = Key.W,
        [SDL_SCANCODE_A] = Key.A,
        [SDL_SCANCODE_S] = Key.S,
        [SDL_SCANCODE_D] = Key.D,
        [SDL_SCANCODE_F5] = Key.F5,
        [SDL_SCANCODE_TAB] = Key.Tab,
        [SDL_SCANCODE_BACKSPACE] = Key.Backspace,
        [SDL_SCANCODE_RETURN] = Key.Enter,
        [SDL_SCANCODE_KP_ENTER] = Key.Enter,
        [SDL_SCANCODE_ESCAPE] = Key.Escape,
        [SDL_SCANCODE_LCTRL] = Key.LeftControl,
        [SDL_SCANCODE_RCTRL] = Key.RightControl,
        [SDL_SCANCODE_LEFT] = Key.LeftArrow,
        [SDL_SCANCODE_RIGHT] = Key.RightArrow,
        [SDL_SCANCODE_UP] = Key.UpArrow,
        [SDL_SCANCODE_DOWN] = Key.DownArrow,
    };

    /// <summary>
    /// Marks a free slot in the finger list.
    /// </summary>
    const SDL_FingerID NoFinger = 0;

    // A finger's number is its index in this list.
    readonly List<SDL_FingerID> fingers = [];
    readonly DoubleClickDetector doubleClicks = new(time);
    /// <summary>
    /// The state last reported to the caller, so that only changes produce an event.
    /// </summary>
    bool minimised;

    public void Poll(List<WindowEvent> output)
    {
        // Must precede the loop: presses found there are stamped with the time taken here.
        doubleClicks.BeginPoll();
        SDL_Event next;
        while (SDL_PollEvent(&next))
        {
            if (Translate(next) is { } translated) output.Add(translated);
        }
        // Poll the flag: SDL also sends "restored" when a maximised window is restored.
        var isMinimised = (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0;
        // Because the flag is compared after the queue is drained, the event comes last in the
        // output, and at most one is added per poll.
        if (isMinimised == minimised) return;
        minimised = isMinimised;
        output.Add(new WindowEvent(minimised ? WindowEventKind.Minimised : WindowEventKind.Restored));
    }

    /// <summary>
    /// The mouse is always finger 0, a number that the first touch shares. Other mouse buttons fail
    /// the guards and end at null, like unknown events. A cancelled touch counts as a release, so
    /// that its pointer doesn't stay pressed.
    /// </summary>
    WindowEvent? Translate(in SDL_Event e) => e.Type switch
    {
        SDL_EVENT_MOUSE_MOTION => PointerEvent(WindowEventKind.PointerMoved, 0, e.motion.x, e.motion.y),
        SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.button == SDL_BUTTON_LEFT =>
            PointerEvent(WindowEventKind.PointerPressed, 0, e.button.x, e.button.y),
        SDL_EVENT_MOUSE_BUTTON_UP when e.button.button == SDL_BUTTON_LEFT =>
            PointerEvent(WindowEventKind.PointerReleased, 0, e.button.x, e.button.y),
        SDL_EVENT_MOUSE_WHEEL => new WindowEvent(WindowEventKind.Wheel, Y: e.wheel.y),
        SDL_EVENT_FINGER_DOWN => TouchEvent(WindowEventKind.PointerPressed, e.tfinger),
        SDL_EVENT_FINGER_MOTION => TouchEvent(WindowEventKind.PointerMoved, e.tfinger),
        SDL_EVENT_FINGER_UP or SDL_EVENT_FINGER_CANCELED =>
            TouchEvent(WindowEventKind.PointerReleased, e.tfinger),
        SDL_EVENT_KEY_DOWN => KeyEvent(e.key.repeat ? WindowEventKind.KeyRepeated : WindowEventKind.KeyPressed, e.key),
        SDL_EVENT_KEY_UP => KeyEvent(WindowEventKind.KeyReleased, e.key),
        SDL_EVENT_TEXT_INPUT => new WindowEvent(WindowEventKind.TextTyped, Text: e.text.GetText() ?? ""),
        SDL_EVENT_TEXT_EDITING => new WindowEvent(WindowEventKind.TextComposed, Text: e.edit.GetText() ?? ""),
        SDL_EVENT_WINDOW_FOCUS_GAINED => new WindowEvent(WindowEventKind.Focused),
        SDL_EVENT_WINDOW_FOCUS_LOST => new WindowEvent(WindowEventKind.Unfocused),
        SDL_EVENT_QUIT => new WindowEvent(WindowEventKind.CloseRequested),
        _ => null,
    };

    /// <summary>
    /// Takes a window position in points, for mouse and touch alike.
    /// </summary>
    WindowEvent PointerEvent(WindowEventKind kind, int finger, float x, float y)
    {
        var position = toFrame(x, y);
        // The detector records each position it is asked about as a press, so the kind is checked
        // first: a release that got through would pair with its own press. It gets points, the
        // unit of its distance limit, not frame pixels.
        var isDoubleClick = kind == WindowEventKind.PointerPressed && doubleClicks.IsDoubleClick(new Vector2(x, y));
        return new WindowEvent(kind, position.X, position.Y, finger, IsDoubleClick: isDoubleClick);
    }

    /// <summary>
    /// Gives each touch a small number that stays the same until it is lifted. If fingers A and B
    /// hold slots 0 and 1 and A lifts, a new finger C gets 0 while B keeps 1.
    /// </summary>
    WindowEvent TouchEvent(WindowEventKind kind, in SDL_TouchFingerEvent e)
    {
        var finger = fingers.IndexOf(e.fingerID);
        // Reuse the lowest free slot before growing the list, which therefore never gets longer
        // than the largest number of touches held at once.
        if (finger < 0) finger = fingers.IndexOf(NoFinger);
        if (finger < 0)
        {
            finger = fingers.Count;
            fingers.Add(NoFinger);
        }
        // A release frees the slot, but the event below still carries its number.
        fingers[finger] = kind == WindowEventKind.PointerReleased ? NoFinger : e.fingerID;
        // SDL reports touch positions normalized to the window size.
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        return PointerEvent(kind, finger, e.x * width, e.y * height);
    }

    /// <summary>
    /// Returns null for a key without a mapping, which Poll then drops.
    /// </summary>
    static WindowEvent? KeyEvent(WindowEventKind kind, in SDL_KeyboardEvent e)
    {
        // The letter is tested first, so V wins even where a layout puts it on a mapped position.
        // A missing scancode yields the enum's default value, which has to be Key.None for the
        // next line to drop it.
        var key = e.key == SDL_Keycode.SDLK_V ? Key.V : Keys.GetValueOrDefault(e.scancode);
        return key == Key.None ? null : new WindowEvent(kind, Key: key);
    }
}
