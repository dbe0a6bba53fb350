namespace Vorn.Engine;

public enum KeyboardType
{
    Default,
    Ascii,
    Numbers,
    Decimals,
    Phone,
    WebAddress,
    MailAddress,
}

public enum TouchKeyboardStatus
{
    Visible,
    Done,
    Canceled,
    LostFocus,
}

/// <param name="HidesText">The keyboard shows no line of its own with the text.</param>
public readonly record struct TouchKeyboardOptions(
    KeyboardType Type, bool Autocorrect = false, bool MultiLine = false, bool Secure = false, bool HidesText = false);

/// <summary>A keyboard on the screen that edits a text of its own; whoever opened it keeps the two texts alike.</summary>
public interface ITouchKeyboard
{
    string Text { get; set; }
    bool Shown { get; set; }
    TouchKeyboardStatus Status { get; }
}

/// <summary>Opens keyboards on the screen, on machines that have them.</summary>
public interface ITouchKeyboards
{
    ITouchKeyboard Open(string text, in TouchKeyboardOptions options);
}
