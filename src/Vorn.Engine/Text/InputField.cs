using System.Numerics;
using System.Text;

namespace Vorn.Engine;

/// <summary>
/// An editable text field with a caret, a selection and scrolling. Subclasses can override each step: focusing, handling
/// typed input, and display.
/// </summary>
public partial class InputField : Component
{
    string content = "";
    int caret, selected;
    InputContent contentType;
    InputLines lines;
    Text? label;

    /// <summary>Raised when the text changes, whether by typing or from code.</summary>
    public event Action<string>? ValueChanged;

    /// <summary>Raised when editing ends.</summary>
    public event Action<string>? EndEdit;

    /// <summary>Truncated to <see cref="Limit"/> when set.</summary>
    public string Content
    {
        get => content;
        set
        {
            var fitting = Fit(value ?? "");
            if (fitting == content) return;
            Store(fitting);
            ValueChanged?.Invoke(content);
            UpdateLabel();
        }
    }

    /// <summary>Displays the visible part of the text. Its markup is disabled, because users type plain text.</summary>
    [Saved]
    public Text? Label
    {
        get => label;
        set
        {
            if (marks.Exists()) marks.Object.Destroy();
            marks = null;
            label = value;
            SetUpLabel();
        }
    }

    /// <summary>Visible while the text is empty.</summary>
    [Saved] public Graphic? Placeholder { get; set; }

    /// <summary>The field's background graphic.</summary>
    [Saved] public Graphic? Target { get; set; }

    /// <summary>Maximum text length; 0 for unlimited.</summary>
    [Saved] public int Limit { get; set; }

    [Saved]
    public InputLines Lines
    {
        get => lines;
        set
        {
            lines = value;
            SetUpLabel();
        }
    }

    /// <summary>Sets the input type, the keyboard type and which characters are accepted.</summary>
    [Saved]
    public InputContent ContentType
    {
        get => contentType;
        set
        {
            contentType = value;
            if (InputRules.Of(value) is { } rules) (InputType, KeyboardType) = (rules.Type, rules.Keyboard);
        }
    }

    [Saved] public InputType InputType { get; set; }

    [Saved] public KeyboardType KeyboardType { get; set; }

    [Saved] public bool Interactable { get; set; } = true;

    /// <summary>Can be focused, but not changed by typing.</summary>
    [Saved] public bool ReadOnly { get; set; }

    /// <summary>Hides the on-screen keyboard's own input line.</summary>
    [Saved] public bool HidesKeyboardText { get; set; }

    /// <summary>Maps (text, index, typed character) to the character to insert; '\0' rejects it.</summary>
    public Func<string, int, char, char>? Validation { get; set; }

    /// <summary>The insertion index, which is also the moving end of the selection.</summary>
    public int Caret { get => caret; set => caret = Math.Clamp(value, 0, content.Length); }

    /// <summary>The selection anchor; equal to the caret when nothing is selected.</summary>
    public int SelectionStart { get => selected; set => selected = Math.Clamp(value, 0, content.Length); }

    public bool Focused => App.TextEntry.Field == this;

    protected bool MultiLine => lines != InputLines.Single;

    /// <summary>The open on-screen keyboard; null with a physical keyboard.</summary>
    protected ITouchKeyboard? Keyboard { get; private set; }

    protected bool HasTouchKeyboard => App.TextEntry.Keyboards != null;

    /// <summary>Takes the focus.</summary>
    public virtual void Activate()
    {
        if (!Interactable || !Running || !label.Exists() || !label.Font.Exists()) return;
        BeginEntry();
        MoveToEnd();
        UpdateLabel();
    }

    /// <summary>Ends the edit.</summary>
    public virtual void Deselect()
    {
        if (!Focused) return;
        EndEntry();
        selected = caret;
        UpdateLabel();
        EndEdit?.Invoke(content);
    }

    /// <summary>Like the Rune overload; a lone surrogate is ignored.</summary>
    public void Append(char character)
    {
        if (Rune.TryCreate(character, out var rune)) Append(rune);
    }

    /// <summary>Inserts a typed character at the caret if it is valid and within the limit.</summary>
    public virtual void Append(Rune character)
    {
        if (ReadOnly) return;
        var (from, to) = Selection;
        // Validators take a single char, so they see characters outside the BMP as U+FFFD.
        var candidate = character.IsBmp ? (char)character.Value : (char)Rune.ReplacementChar.Value;
        var valid = Validate(content, from, candidate);
        if (valid == '\0') return;
        var text = valid == candidate ? character.ToString() : valid.ToString();
        if (Limit <= 0 || content.Length - (to - from) + text.Length <= Limit) Replace(from, to, text);
    }

    public void MoveToEnd() => caret = selected = content.Length;

    protected internal override void OnCreated() => SetUpLabel();

    protected internal override void OnUpdate()
    {
        FollowPointer();
        if (!Focused) return;
        MoveWithKeys();
        if (App.Input.TypedText != "") HandleTyped(App.Input.TypedText);
    }

    protected internal override void OnLateUpdate()
    {
        if (Focused && Keyboard != null) SyncWithKeyboard(Keyboard);
        UpdateMarks();
    }

    protected internal override void OnDisabled()
    {
        if (Focused) EndEntry();
    }

    /// <summary>Routes text input to this field, opening the on-screen keyboard if there is one.</summary>
    protected void BeginEntry()
    {
        var area = Transform.MakeRect().Area;
        var (min, max) = (Transform.ToWorldPoint(new Vector3(area.Min, 0)), Transform.ToWorldPoint(new Vector3(area.Max, 0)));
        App.TextEntry.Begin(this, Rect.Between(min.Xy(), max.Xy()));
        var secure = InputType == InputType.Password;
        Keyboard = App.TextEntry.Keyboards?.Open(content, new TouchKeyboardOptions(
            KeyboardType, InputType == InputType.Autocorrect, MultiLine, secure, HidesKeyboardText));
    }

    /// <summary>Releases text input without raising <see cref="EndEdit"/>.</summary>
    protected void EndEntry()
    {
        if (Focused) App.TextEntry.End();
        Keyboard = null;
        marks?.Clear();
    }

    /// <summary>Handles the characters typed in one frame, including control characters.</summary>
    protected virtual void HandleTyped(string typed)
    {
        foreach (var character in typed.Replace("\r\n", "\n", StringComparison.Ordinal).EnumerateRunes())
        {
            switch (character.Value)
            {
                case '\b':
                    Backspace();
                    break;
                case '\r' when lines != InputLines.MultiNewline:
                    Deselect();
                    return;
                case '\r':
                    Append('\n');
                    break;
                // A single-line field keeps only the first line of pasted text.
                case '\n' when !MultiLine:
                    return;
                case '\t' when !MultiLine:
                    break;
                default:
                    Append(character);
                    break;
            }
        }
    }

    /// <summary>Returns the character to insert for a typed one; '\0' rejects it.</summary>
    protected virtual char Validate(string text, int index, char character)
    {
        if (Validation != null) return Validation(text, index, character);
        var accepts = InputRules.Of(contentType)?.Accepts;
        return accepts == null || accepts(text, index, character) ? character : '\0';
    }

    /// <summary>Sets the text without raising <see cref="ValueChanged"/>.</summary>
    protected void Store(string text)
    {
        content = text;
        (Caret, SelectionStart) = (caret, selected);
    }
}
