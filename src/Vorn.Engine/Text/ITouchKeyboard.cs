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

/// <param name="HidesText">Hides the keyboard's own input line.</param>
public readonly record struct TouchKeyboardOptions(
    KeyboardType Type, bool Autocorrect = false, bool MultiLine = false, bool Secure = false, bool HidesText = false);

/// <summary>An on-screen keyboard with its own copy of the text, which the caller must keep in sync.</summary>
public interface ITouchKeyboard
{
    string Text { get; set; }
    bool Shown { get; set; }
    TouchKeyboardStatus Status { get; }
}

/// <summary>Opens on-screen keyboards on devices that have them.</summary>
public interface ITouchKeyboards
{
    ITouchKeyboard Open(string text, in TouchKeyboardOptions options);
}
