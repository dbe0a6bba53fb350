namespace Vorn.Engine;

/// <summary>The kind of content that an input field accepts.</summary>
public enum InputContent
{
    Standard,
    Autocorrected,
    Integer,
    Decimal,
    Alphanumeric,
    Name,
    MailAddress,
    Password,
    Pin,

    /// <summary>No preset; the field's other properties apply.</summary>
    Custom,
}

public enum InputType
{
    Standard,
    Autocorrect,
    Password,
}

public enum InputLines
{
    Single,

    /// <summary>The text wraps; Enter ends the edit.</summary>
    MultiSubmit,

    /// <summary>The text wraps; Enter begins a new line.</summary>
    MultiNewline,
}

/// <summary>The input type, keyboard and character filter for an <see cref="InputContent"/>.</summary>
/// <param name="Accepts">Whether a character may be inserted into a text at an index; null accepts all.</param>
sealed record InputRules(InputType Type, KeyboardType Keyboard, Func<string, int, char, bool>? Accepts)
{
    static readonly Dictionary<InputContent, InputRules> All = new()
    {
        [InputContent.Standard] = new(InputType.Standard, KeyboardType.Default, null),
        [InputContent.Autocorrected] = new(InputType.Autocorrect, KeyboardType.Default, null),
        [InputContent.Integer] = new(InputType.Standard, KeyboardType.Numbers, IsNumberPart),
        [InputContent.Decimal] = new(InputType.Standard, KeyboardType.Decimals, static (text, index, character) =>
            IsNumberPart(text, index, character) || (character == '.' && !text.Contains('.'))),
        [InputContent.Alphanumeric] = new(InputType.Standard, KeyboardType.Ascii, static (_, _, character) =>
            char.IsAsciiLetterOrDigit(character)),
        [InputContent.Name] = new(InputType.Standard, KeyboardType.Default, static (_, _, character) =>
            char.IsLetter(character) || character is ' ' or '\'' or '-'),
        [InputContent.MailAddress] = new(InputType.Standard, KeyboardType.MailAddress, static (text, _, character) =>
            char.IsAsciiLetterOrDigit(character) || ".-_+".Contains(character) || (character == '@' && !text.Contains('@'))),
        [InputContent.Password] = new(InputType.Password, KeyboardType.Default, null),
        [InputContent.Pin] = new(InputType.Password, KeyboardType.Numbers, static (_, _, character) =>
            char.IsAsciiDigit(character)),
    };

    /// <summary>Returns null for <see cref="InputContent.Custom"/>.</summary>
    public static InputRules? Of(InputContent content) => All.GetValueOrDefault(content);

    static bool IsNumberPart(string text, int index, char character) =>
        char.IsAsciiDigit(character) || (character == '-' && index == 0 && !text.StartsWith('-'));
}
