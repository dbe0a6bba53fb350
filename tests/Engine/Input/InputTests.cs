/*
 * Turns short event scripts into window events, steps the app and compares a text description of
 * its input with the expected one, frame by frame. Do applies one word of a script to the window,
 * and DescribeState prints what the frame reports, in a fixed order that the expected strings must
 * follow. Events pushed together may be spread over several app frames, so a case can list more
 * states than its script has frames.
 */
using System.Globalization;

namespace Vorn.Engine.Tests;

/// <summary>
/// Compares window events with the input state of each frame. In the event scripts, "+" is a press, "~" a move and "-" a release,
/// with a finger and position or a key; "*" is a key repeat and "|" starts the next frame.
/// </summary>
public sealed class InputTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// In "0+5,6 0-5,6" the press and the release arrive together, yet give Began, then Ended, then
    /// an empty frame. Moves merge instead: "0~7,8 0~9,9" gives one Moved at 9,9. A release after
    /// "leave" reports nothing, as the touch is already canceled.
    /// </summary>
    [Theory]
    // Touches: each frame reports one phase, and a long frame loses no events.
    [InlineData("0+5,6 | | 0~5,6 | 0~7,8 0~9,9 | 0-9,9",
        "0 Began 5,6 | 0 Stationary 5,6 | 0 Stationary 5,6 | 0 Moved 9,9 | 0 Ended 9,9 | ")]
    [InlineData("0+5,6 0-5,6", "0 Began 5,6 | 0 Ended 5,6 | ")]
    [InlineData("0+5,6 0~7,8 0-7,8 0+1,1", "0 Began 5,6 | 0 Moved 7,8 | 0 Ended 7,8 | 0 Began 1,1")]
    [InlineData("0+1,1 1+2,2 | 1~3,3 | 0-1,1 | 1-3,3",
        "0 Began 1,1, 1 Began 2,2 | 0 Stationary 1,1, 1 Moved 3,3 | 0 Ended 1,1, 1 Stationary 3,3 | 1 Ended 3,3 | ")]
    [InlineData("0+5,6 | 0~6,6 leave 0-6,6 | 0+1,1", "0 Began 5,6 | 0 Moved 6,6 | 0 Canceled 6,6 | 0 Began 1,1")]
    [InlineData("0+5,6 leave", "0 Began 5,6 | 0 Canceled 5,6 | ")]
    [InlineData("0-5,6 | 0~7,8", " | ")]
    [InlineData("wheel wheel | ", "wheel 2 | ")]
    // Keys.
    [InlineData("+W | *W | -W", "W down held | W held | W up | ")]
    [InlineData("+LeftArrow | *LeftArrow *LeftArrow", "LeftArrow down held | LeftArrow down held | LeftArrow held")]
    [InlineData("+W -W +W", "W down held | W up | W down held")]
    [InlineData("+W +D | leave -W", "W down held, D down held | W up, D up | ")]
    // Typed text, which needs an active text input.
    [InlineData("'ab' +Enter", "Enter down held")]
    [InlineData("enter 'ab' '你' +Enter +Tab", "Enter down held, typed ab你\\r | Enter held, typed \\t")]
    [InlineData("enter +Backspace | *Backspace *Backspace | | -Backspace",
        "Backspace down held, typed \\b | Backspace down held, typed \\b | Backspace held | Backspace up")]
    [InlineData("enter 'ab' +Backspace 'c'", "typed ab | Backspace down held, typed \\b | Backspace held, typed c")]
    [InlineData("enter 'a' +LeftControl +V 'b'",
        "LeftControl down held, typed a | V down held, LeftControl held, typed copied | V held, LeftControl held, typed b")]
    [InlineData("enter +RightControl +Backspace +Enter +Escape",
        "Backspace down held, Enter down held, Escape down held, RightControl down held")]
    // During text input, game keys read as released, even those held earlier.
    [InlineData("+W | enter | +D1 '1' +F5 | done | -W +D1", "W down held | W up | typed 1 |  | D1 down held")]
    // During IME composition, the IME consumes the keys.
    [InlineData("enter <ni> | +Backspace <n> | -Backspace +Enter <> '你' | +Enter",
        "composed ni | composed n | typed 你 | Enter down held, typed \\r")]
    [InlineData("enter <ni> | leave", "composed ni | ")]
    [InlineData("enter <ni> | done | ", "composed ni |  | ")]
    public void Each_frame_reports_its_input_events(string done, string shown)
    {
        stage.Window.Clipboard = "copied";
        // No word can hold a space or "|", since both are separators. Empty entries in the
        // expected states are kept because they mean a frame that reports nothing.
        var frames = done.Split('|');
        var states = shown.Split('|', StringSplitOptions.TrimEntries);
        for (var i = 0; i < states.Length; i++)
        {
            // States beyond the last script frame are stepped without new events, which lets the
            // waiting ones come out.
            if (i < frames.Length) Array.ForEach(frames[i].Split(' ', StringSplitOptions.RemoveEmptyEntries), Do);
            stage.Step();
            // The index is in both tuples so that a failure names its frame.
            Assert.Equal((i, states[i]), (i, DescribeState()));
        }
    }

    [Fact]
    public void Mouse_is_finger_zero_and_has_a_position_while_not_pressed()
    {
        // A move without a press makes no touch but still sets the mouse position.
        Do("0~3,4");
        stage.Step();
        Assert.Equal((3, 4, false), (Mouse.MousePosition.X, Mouse.MousePosition.Y, Mouse.MouseHeld));
        Do("0+3,4");
        stage.Step();
        Assert.Equal((true, true, false), (Mouse.MouseDown, Mouse.MouseHeld, Mouse.MouseUp));
        stage.Step();
        Assert.Equal((false, true, false), (Mouse.MouseDown, Mouse.MouseHeld, Mouse.MouseUp));
        // Finger 1 goes down in the same frame, but the mouse keeps to finger 0 and ends at 5,6,
        // not 9,9.
        Do("1+9,9");
        Do("0-5,6");
        stage.Step();
        Assert.Equal((false, false, true), (Mouse.MouseDown, Mouse.MouseHeld, Mouse.MouseUp));
        Assert.Equal((5, 6), (Mouse.MousePosition.X, Mouse.MousePosition.Y));
    }

    Input Mouse => stage.App.Input;

    /// <summary>
    /// Whole words must be matched first: the second switch looks only at the first character and
    /// would send "enter" to Pointer. "enter" and "done" set the window's text input directly,
    /// while the other words push an event.
    /// </summary>
    void Do(string word)
    {
        switch (word)
        {
            case "enter": stage.Window.SetTextInput(new Rect(0, 0, 100, 20)); return;
            case "done": stage.Window.SetTextInput(null); return;
            case "leave": stage.Window.Push(new WindowEvent(WindowEventKind.Unfocused)); return;
            case "wheel": stage.Window.Push(new WindowEvent(WindowEventKind.Wheel, Y: 1)); return;
        }
        stage.Window.Push(word[0] switch
        {
            '\'' => new WindowEvent(WindowEventKind.TextTyped, Text: word[1..^1]),
            '<' => new WindowEvent(WindowEventKind.TextComposed, Text: word[1..^1]),
            '+' => new WindowEvent(WindowEventKind.KeyPressed, Key: Enum.Parse<Key>(word[1..])),
            '*' => new WindowEvent(WindowEventKind.KeyRepeated, Key: Enum.Parse<Key>(word[1..])),
            '-' => new WindowEvent(WindowEventKind.KeyReleased, Key: Enum.Parse<Key>(word[1..])),
            _ => Pointer(word),
        });
    }

    /// <summary>
    /// Splits a word into finger, kind and position: "1~3,3" becomes a PointerMoved at 3,3 for
    /// finger 1. The finger is a single digit.
    /// </summary>
    static WindowEvent Pointer(string word)
    {
        var kind = word[1] switch
        {
            '+' => WindowEventKind.PointerPressed,
            '-' => WindowEventKind.PointerReleased,
            _ => WindowEventKind.PointerMoved,
        };
        var point = word[2..].Split(',').Select(number => float.Parse(number, CultureInfo.InvariantCulture)).ToArray();
        return new WindowEvent(kind, point[0], point[1], word[0] - '0');
    }

    string DescribeState()
    {
        var input = stage.App.Input;
        var shown = new List<string>();
        foreach (var touch in input.Touches) shown.Add($"{touch.Finger} {touch.Phase} {touch.Position.X},{touch.Position.Y}");
        // Keys come out in the order of their enum values, not of their presses, so V stands
        // before LeftControl in the expected text.
        foreach (var key in Enum.GetValues<Key>())
        {
            // A repeat counts as down for LeftArrow and Backspace, while W merely stays held. Two
            // repeats in one frame count once.
            var state = input.WentDown(key) ? " down" : "";
            if (input.IsHeld(key)) state += " held";
            if (input.WentUp(key)) state += " up";
            if (state != "") shown.Add(key + state);
        }
        if (input.TypedText != "")
        {
            // Control characters are escaped so that the expected strings can show them as plain
            // text.
            shown.Add("typed " + input.TypedText.Replace("\b", "\\b").Replace("\t", "\\t").Replace("\r", "\\r"));
        }
        if (input.Composition != "") shown.Add("composed " + input.Composition);
        if (input.Wheel != 0) shown.Add($"wheel {input.Wheel}");
        return string.Join(", ", shown);
    }
}
