using System.Numerics;
using System.Text;

namespace Vorn.Engine;

/// <summary>
/// An editable text field with a caret, a selection and scrolling. Subclasses can override each step: focusing, handling
/// typed input, and display.
/// </summary>
public class InputField : Component
{
    // Seconds that the caret stays on, and then off.
    const float BlinkInterval = 0.5f;

    /// <summary>The label also lays out the IME composition.</summary>
    const int MaxLength = TextGenerator.MaxLength / 2;

    static readonly Color32 SelectionColor = new(80, 140, 255, 110);

    readonly EditBuffer buffer = new();
    readonly InputViewport viewport = new();
    InputContent contentType;
    InputLines lines;
    Text? label;
    InputMarks? marks;
    string shownComposed = "";
    bool caretVisible, dragging;
    float changeTime;

    /// <summary>Raised when the text changes, whether by typing or from code.</summary>
    public event Action<string>? ValueChanged;

    /// <summary>Raised when editing ends.</summary>
    public event Action<string>? EndEdit;

    /// <summary>Truncated to <see cref="Limit"/>.</summary>
    public string Content
    {
        get => buffer.Text;
        set
        {
            var fitting = Fit(value ?? "");
            if (fitting == Content) return;
            Store(fitting);
            ValueChanged?.Invoke(Content);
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

    /// <summary>Maximum text length; 0 for as much as a label can lay out.</summary>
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
            if (InputRules.Of(value) is { } rules)
            {
                InputType = rules.Type;
                KeyboardType = rules.Keyboard;
            }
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

    /// <inheritdoc cref="EditBuffer.Caret"/>
    public int Caret { get => buffer.Caret; set => buffer.Caret = value; }

    /// <inheritdoc cref="EditBuffer.Anchor"/>
    public int SelectionStart { get => buffer.Anchor; set => buffer.Anchor = value; }

    public bool Focused => App.TextEntry.Field == this;

    protected bool MultiLine => lines != InputLines.Single;

    /// <summary>The open on-screen keyboard; null with a physical keyboard.</summary>
    protected ITouchKeyboard? Keyboard { get; private set; }

    /// <summary>Index of the first character that the label shows.</summary>
    protected int DrawStart { get => viewport.Start; set => viewport.Start = value; }

    /// <summary>Index after the last character that the label shows.</summary>
    protected int DrawEnd { get => viewport.End; set => viewport.End = value; }

    /// <summary>Scratch layout that uses the label's settings.</summary>
    protected TextGenerator Layout => viewport.Layout;

    /// <summary>The current IME composition string; empty when not focused.</summary>
    protected string Composed => Focused ? App.Input.Composition : "";

    /// <summary>Caret index relative to the label's text.</summary>
    protected virtual int CaretInLabel => Caret + Composed.Length - DrawStart;

    int EffectiveLimit => Limit > 0 ? Math.Min(Limit, MaxLength) : MaxLength;

    bool CaretIsOn => (int)((App.Clock.Time - changeTime) / BlinkInterval) % 2 == 0;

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
        buffer.Anchor = Caret;
        UpdateLabel();
        EndEdit?.Invoke(Content);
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
        var (from, to) = buffer.Selection;
        // Validators take a single char, so they see characters outside the BMP as U+FFFD.
        var candidate = character.IsBmp ? (char)character.Value : (char)Rune.ReplacementChar.Value;
        var valid = Validate(Content, from, candidate);
        if (valid == '\0') return;
        var text = valid == candidate ? character.ToString() : valid.ToString();
        if (Content.Length - (to - from) + text.Length <= EffectiveLimit) Replace(from, to, text);
    }

    public void MoveToEnd() => buffer.MoveCaret(Content.Length);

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
        Keyboard = App.TextEntry.Keyboards?.Open(Content, new TouchKeyboardOptions(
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
    protected void Store(string text) => buffer.Text = text;

    /// <summary>Removes the selection, or else the character before the caret.</summary>
    protected virtual void Backspace()
    {
        if (ReadOnly) return;
        var (from, to) = buffer.Selection;
        Replace(from == to ? buffer.Previous : from, to, "");
    }

    /// <summary>Syncs the field with the on-screen keyboard's text and status.</summary>
    protected virtual void SyncWithKeyboard(ITouchKeyboard keyboard)
    {
        if (keyboard.Text != Content)
        {
            if (!ReadOnly) Content = keyboard.Text;
            // Write back, because Limit may have truncated the text.
            keyboard.Text = Content;
            MoveToEnd();
            UpdateLabel();
        }
        if (keyboard.Status != TouchKeyboardStatus.Visible) Deselect();
    }

    /// <summary>Moves the caret to an index.</summary>
    /// <param name="keepStart">Keeps the selection anchor, extending the selection.</param>
    protected virtual void SelectTo(int index, bool keepStart)
    {
        if (buffer.MoveCaret(index, keepAnchor: keepStart)) UpdateLabel();
    }

    /// <summary>Fills the label with as much of the text around the caret as fits.</summary>
    protected virtual void UpdateLabel()
    {
        if (!label.Exists()) return;
        var shown = Content.Insert(Caret, Composed);
        if (InputType == InputType.Password) shown = new string('*', shown.Length);
        if (Placeholder.Exists()) Placeholder.Enabled = shown == "";
        label.Content = viewport.ScrollTo(Focused ? Caret + Composed.Length : 0, shown, label, MultiLine);
        changeTime = App.Clock.Time;
        Rebuild();
    }

    /// <summary>Rebuilds the caret and selection geometry.</summary>
    protected virtual void Rebuild()
    {
        if (!Focused || !label.Exists() || !label.Font.Exists())
        {
            marks?.Clear();
            return;
        }
        if (!marks.Exists()) marks = InputMarks.Create(label, viewport);
        marks.Clear();
        viewport.LayOut(label);
        var (from, to) = buffer.Selection;
        if (Composed == "") marks.AddRange(from, to, SelectionColor);
        else marks.AddRange(Caret, Caret + Composed.Length, label.Color, thickness: 1);
        caretVisible = CaretIsOn;
        if (caretVisible) marks.AddCaret(CaretInLabel);
    }

    /// <summary>A press on the field focuses it and sets the caret, a drag selects, a press elsewhere ends the edit.</summary>
    void FollowPointer()
    {
        var input = App.Input;
        if (input.MouseDown) Press(input.MousePosition);
        else if (!input.MouseHeld) dragging = false;
        else if (dragging && Focused) SelectTo(IndexAt(input.MousePosition), keepStart: true);
    }

    void Press(Vector2 point)
    {
        dragging = Interactable && Transform.MakeRect().Area.Contains(Transform.ToLocalPoint(new Vector3(point, 0)).Xy())
            && !App.Gui.HitTest(point) && !App.Canvases.IsObscured(Transform, point);
        if (!dragging)
        {
            Deselect();
            return;
        }
        // Activate scrolls to the end, so resolve the press against the text that was visible first.
        var (start, index) = (DrawStart, IndexAt(point));
        if (!Focused) Activate();
        if (!Focused) return;
        DrawStart = start;
        SelectTo(index, keepStart: false);
    }

    void MoveWithKeys()
    {
        if (App.Input.WentDown(Key.LeftArrow)) SelectTo(buffer.Previous, keepStart: false);
        if (App.Input.WentDown(Key.RightArrow)) SelectTo(buffer.Next, keepStart: false);
    }

    void Replace(int from, int to, string text)
    {
        if (from == to && text == "") return;
        buffer.Replace(from, to, text);
        ValueChanged?.Invoke(Content);
        UpdateLabel();
    }

    /// <summary>Returns the caret index for a screen position.</summary>
    int IndexAt(Vector2 point) =>
        label.Exists() && label.Font.Exists() ? Math.Min(viewport.IndexAt(point, label), Content.Length) : Content.Length;

    string Fit(string text)
    {
        if (!MultiLine) text = text.ReplaceLineEndings("");
        var limit = EffectiveLimit;
        if (text.Length <= limit) return text;
        return text[..(char.IsHighSurrogate(text[limit - 1]) ? limit - 1 : limit)];
    }

    void UpdateMarks()
    {
        if (!Focused) return;
        if (shownComposed != Composed)
        {
            shownComposed = Composed;
            UpdateLabel();
        }
        else if (caretVisible != CaretIsOn)
        {
            Rebuild();
        }
    }

    void SetUpLabel()
    {
        if (!label.Exists()) return;
        label.Markup = false;
        label.Wrap = MultiLine;
        if (Object is { ActiveInHierarchy: true }) UpdateLabel();
    }
}
