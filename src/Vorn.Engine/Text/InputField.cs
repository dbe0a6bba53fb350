using System.Numerics;
using System.Text;

namespace Vorn.Engine;

/// <summary>
/// A field that a person types into, with a caret, a selection and a text that scrolls with them. Those who derive from it
/// may replace each step: taking the focus, taking what was typed, and showing it.
/// </summary>
public partial class InputField : Component
{
    string content = "";
    int caret, selected;
    InputContent contentType;
    InputLines lines;
    Text? label;

    /// <summary>It was changed, by whomever.</summary>
    public event Action<string>? ValueChanged;

    /// <summary>An edit is over.</summary>
    public event Action<string>? EndEdit;

    /// <summary>Cut to the <see cref="Limit"/> when it is set.</summary>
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

    /// <summary>Shows the text, or a part of it. Its markup is switched off: a person types plain text.</summary>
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

    /// <summary>Seen while there is no text.</summary>
    [Saved] public Graphic? Placeholder { get; set; }

    /// <summary>The picture of the field itself.</summary>
    [Saved] public Graphic? Target { get; set; }

    /// <summary>The most characters that it takes; 0 for any number.</summary>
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

    /// <summary>Chooses the type, the keyboard and the characters that are taken.</summary>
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

    /// <summary>A keyboard on the screen shows no line of its own with the text.</summary>
    [Saved] public bool HidesKeyboardText { get; set; }

    /// <summary>Given the text, a place in it and what was typed there, answers what to put there; '\0' for nothing.</summary>
    public Func<string, int, char, char>? Validation { get; set; }

    /// <summary>Between which characters the next one is put: the end of the selection that moves.</summary>
    public int Caret { get => caret; set => caret = Math.Clamp(value, 0, content.Length); }

    /// <summary>The other end of the selection; where the caret is when nothing is selected.</summary>
    public int SelectionStart { get => selected; set => selected = Math.Clamp(value, 0, content.Length); }

    /// <summary>What is typed goes here.</summary>
    public bool Focused => App.TextEntry.Field == this;

    protected bool MultiLine => lines != InputLines.Single;

    /// <summary>Null where a real keyboard is used.</summary>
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

    /// <summary>As for whole characters; half of one is never valid.</summary>
    public void Append(char character)
    {
        if (Rune.TryCreate(character, out var whole)) Append(whole);
    }

    /// <summary>Puts a typed character at the caret if it is valid and there is room.</summary>
    public virtual void Append(Rune character)
    {
        if (ReadOnly) return;
        var (from, to) = Selection;
        // Rules read single chars; what takes two of them they see as unreadable.
        var read = character.IsBmp ? (char)character.Value : (char)Rune.ReplacementChar.Value;
        var valid = Validate(content, from, read);
        if (valid == '\0') return;
        var text = valid == read ? character.ToString() : valid.ToString();
        if (Limit <= 0 || content.Length - (to - from) + text.Length <= Limit) Replace(from, to, text);
    }

    public void MoveToEnd() => caret = selected = content.Length;

    protected internal override void OnCreated() => SetUpLabel();

    protected internal override void OnUpdate()
    {
        FollowPointer();
        if (!Focused) return;
        MoveWithKeys();
        if (App.Input.Typed != "") TakeTyped(App.Input.Typed);
    }

    protected internal override void OnLateUpdate()
    {
        if (Focused && Keyboard != null) TakeFrom(Keyboard);
        UpdateMarks();
    }

    protected internal override void OnDisabled()
    {
        if (Focused) EndEntry();
    }

    /// <summary>Has typed text, or a keyboard on the screen, lead here.</summary>
    protected void BeginEntry()
    {
        var area = Transform.MakeRect().Area;
        var (min, max) = (Transform.ToWorldPoint(new Vector3(area.Min, 0)), Transform.ToWorldPoint(new Vector3(area.Max, 0)));
        App.TextEntry.Begin(this, Rect.Between(min.Xy(), max.Xy()));
        var secure = InputType == InputType.Password;
        Keyboard = App.TextEntry.Keyboards?.Open(content, new TouchKeyboardOptions(
            KeyboardType, InputType == InputType.Autocorrect, MultiLine, secure, HidesKeyboardText));
    }

    /// <summary>Gives the keys free again. Nobody is told that the edit is over.</summary>
    protected void EndEntry()
    {
        if (Focused) App.TextEntry.End();
        Keyboard = null;
        marks?.Clear();
    }

    /// <summary>Takes the characters typed in one frame, control characters included.</summary>
    protected virtual void TakeTyped(string typed)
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
                // Of what is pasted, a single line takes the first.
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

    /// <summary>What is put into the text when a character is typed; '\0' for nothing.</summary>
    protected virtual char Validate(string text, int place, char character)
    {
        if (Validation != null) return Validation(text, place, character);
        var accepts = InputRules.Of(contentType)?.Accepts;
        return accepts == null || accepts(text, place, character) ? character : '\0';
    }

    /// <summary>Sets the text without telling anyone.</summary>
    protected void Store(string text)
    {
        content = text;
        (Caret, SelectionStart) = (caret, selected);
    }
}
