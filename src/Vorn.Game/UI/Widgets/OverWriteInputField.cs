using System.Collections.Immutable;
using System.Text;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The game's text input field. The caret always stays at the end of the text, and the length limit counts a full-width
/// (Chinese) character as two ASCII characters.
/// </summary>
public sealed class OverWriteInputField : InputField
{
    const int maxPasswordLength = 12;

    /// <summary>Some input methods send this control character instead of Enter.</summary>
    const int EndOfText = 3;

    const int Delete = 127;

    static readonly ImmutableArray<string> passwordContentArray =
        [.. Enumerable.Range(0, maxPasswordLength + 1).Select(static count => new string('*', count))];

    readonly AssetBinding<FontLab, Font> font = new();
    Text? m_PlaceHolderText;
    bool m_ShouldActivateNextUpdate, m_NameLimitState;

    // In full-width characters; 0 for no limit.
    int maxCount;
    Func<string, string?>? onKeypress;

    public static string clipboard
    {
        get => App.Current.Input.Clipboard;
        set => App.Current.Input.Clipboard = value;
    }

    /// <summary>Width of the text, in half-width characters, when it was last clamped.</summary>
    public int curByteCount { get; private set; }

    public bool isFocused => Focused;

    public bool isPassowrd => InputType == InputType.Password; // sic

    /// <summary>Called after Enter has ended the edit. EndEdit alone can't tell Enter from a tap elsewhere.</summary>
    internal BaseDelegate? Submitted { get; set; }

    internal BaseDelegate? Tabbed { get; set; }

    /// <summary>Always the end of the label, whose characters may differ from the field's content.</summary>
    protected override int CaretInLabel => Label!.Content.Length;

    Text? PlaceHolder => m_PlaceHolderText ??= Placeholder as Text ?? Object.GetAll<Text>().FirstOrDefault();

    /// <summary>Focuses the field in the next late update.</summary>
    public override void Activate()
    {
        if (!Interactable || !Running || !Label.Exists() || !Label.Font.Exists()) return;
        if (Focused && Keyboard is { Shown: false } hidden)
        {
            hidden.Shown = true;
            hidden.Text = Content;
        }
        m_ShouldActivateNextUpdate = true;
    }

    /// <summary>Removes the focus without raising EndEdit.</summary>
    public void DeActivate()
    {
        m_ShouldActivateNextUpdate = false;
        if (!Focused) return;
        EndEntry();
        UpdateLabel();
    }

    public void SetAsPassword(bool isPassword)
    {
        InputType = isPassword ? InputType.Password : InputType.Autocorrect;
        UpdateLabel();
    }

    public void SetMaxWordCount(int count)
    {
        maxCount = count;
        Limit = 2 * count;
    }

    /// <param name="state">If true, character widths come from <see cref="NameByteTable"/>.</param>
    public void SetNameLimitState(bool state) => m_NameLimitState = state;

    /// <summary>Sets the label that displays the text, and loads the main font if needed.</summary>
    public void SetComp(Text? tex)
    {
        Label = tex;
        if (tex is { Font: null } || PlaceHolder is { Font: null }) font.Request(UIAssetPaths.MainFont, OnFontBack);
    }

    /// <param name="func">Transforms the displayed text; the content is unchanged.</param>
    public void SetOnKeyPress(Func<string, string?>? func) => onKeypress = func;

    /// <param name="text">Null or empty hides the placeholder.</param>
    public void SetPlaceHolderText(string? text)
    {
        if (PlaceHolder is not { } holder) return;
        holder.Enabled = !string.IsNullOrEmpty(text);
        if (holder.Enabled) holder.Content = text!;
    }

    /// <param name="size">In screen pixels, not reference pixels.</param>
    public void SetPlaceHolderFontSize(int size)
    {
        if (PlaceHolder is { } holder) holder.Size = size;
    }

    /// <summary>Applies the description's style and text to the placeholder.</summary>
    internal void ReadPlaceholder(InputFieldCompData data)
    {
        if (Placeholder is not Text placeholder) return;
        placeholder.Anchor = (TextAnchor)data.preAlignment;
        placeholder.Size = ElementText.ScaleFontSize(data.preFontSize);
        placeholder.Color = data.preFontColor;
        placeholder.Content = ElementText.Localize(data.preTextId);
    }

    /// <summary>Refreshes the label, showing as much of the end of the text as fits.</summary>
    internal void ShowText() => UpdateLabel();

    public void Destroy()
    {
        if (font.IsLoaded && PlaceHolder.Exists()) PlaceHolder.Font = null;
        font.Release();
        m_PlaceHolderText = null;
        Label = null;
    }

    protected override void OnLateUpdate()
    {
        if (m_ShouldActivateNextUpdate)
        {
            m_ShouldActivateNextUpdate = false;
            if (!Focused) ActivateInputFieldInternal();
        }
        base.OnLateUpdate();
    }

    protected override void UpdateLabel()
    {
        if (!Label.Exists() || !Label.Font.Exists()) return;
        var shown = Content + Composed;
        if (onKeypress != null) shown = onKeypress(shown) ?? "";
        if (PlaceHolder.Exists()) PlaceHolder.Enabled = shown == "";
        if (shown != "")
        {
            Layout.Populate(shown, Label.SettingsFor(Label.Transform.Rect!.Size) with { Truncate = false });
            SetDrawRangeToContainCaretPosition(Math.Max(0, shown.Length - (Content.Length - Caret)));
            shown = shown[DrawStart..DrawEnd];
        }
        Label.Content = isPassowrd ? passwordContentArray[Math.Min(shown.Length, maxPasswordLength)] : shown;
        Rebuild();
    }

    /// <summary>Disabled: Backspace always deletes the last character, so the caret must stay at the end.</summary>
    protected override void SelectTo(int index, bool keepStart) { }

    protected override void HandleTyped(string typed)
    {
        KeyPressed(typed);
        if (maxCount > 0)
        {
            Clamp();
            PostClamped();
        }
        UpdateLabel();
    }

    protected override void Backspace()
    {
        if (Caret <= 0 || ReadOnly) return;
        var last = char.IsLowSurrogate(Content[^1]) && Content.Length > 1 ? 2 : 1;
        Store(Content[..^last]);
        MoveToEnd();
        PostClamped();
    }

    /// <summary>Copies the on-screen keyboard's text into the field, applying validation and the length limit.</summary>
    protected override void SyncWithKeyboard(ITouchKeyboard keyboard)
    {
        if (keyboard.Status == TouchKeyboardStatus.Done)
        {
            if (!ReadOnly) Content = keyboard.Text;
        }
        else if (keyboard.Text != Content)
        {
            if (!ReadOnly && !CopyValidCharacters(keyboard)) return;
            if (keyboard.Text != Content) keyboard.Text = Content;
        }
        UpdateLabel();
        if (keyboard.Status is TouchKeyboardStatus.Done or TouchKeyboardStatus.LostFocus) Deselect();
    }

    void ActivateInputFieldInternal()
    {
        BeginEntry();
        MoveToEnd();
        UpdateLabel();
    }

    void SetDrawRangeToContainCaretPosition(int caretPos)
    {
        var (start, end) = new DrawRange(DrawStart, DrawEnd).Containing(caretPos, Layout, MultiLine);
        DrawStart = start;
        DrawEnd = end;
    }

    void KeyPressed(string typed)
    {
        if (!Label.Exists()) return;
        if (App.Input.WentDown(Key.Backspace))
        {
            Backspace();
            return;
        }
        foreach (var character in typed.Replace("\r\n", "\n", StringComparison.Ordinal).EnumerateRunes())
        {
            var isEnter = character.Value is '\r' or EndOfText;
            if (!MultiLine && (isEnter || character.Value is '\t' or '\n'))
            {
                if (isEnter) Submit();
                else if (character.Value == '\t') Tabbed?.Invoke();
                return;
            }
            var toAppend = isEnter ? new Rune('\n') : character;
            if (IsValidChar(toAppend)) Append(toAppend);
        }
    }

    void Submit()
    {
        Deselect();
        Submitted?.Invoke();
    }

    bool IsValidChar(Rune character) =>
        character.Value is '\t' or '\n' || (character.Value != Delete && Label?.Font?.Has(character) == true);

    void Clamp()
    {
        var (text, byteCount) = TextTool.ClampString(Content, maxCount, m_NameLimitState);
        curByteCount = byteCount;
        Content = text ?? "";
    }

    void PostClamped() => NotificationManager.Instance.PostMessage(ENotificationInfo.ChatClampString, Content);

    /// <summary>Copies the valid characters of the on-screen keyboard's text.</summary>
    /// <returns>False if a line break submitted the text and ended the edit.</returns>
    bool CopyValidCharacters(ITouchKeyboard keyboard)
    {
        var text = new StringBuilder();
        foreach (var character in keyboard.Text)
        {
            var typed = character is '\r' or (char)EndOfText ? '\n' : character;
            var valid = Validate(text.ToString(), text.Length, typed);
            if (Lines == InputLines.MultiSubmit && valid == '\n')
            {
                Content = keyboard.Text = text.ToString();
                Deselect();
                return false;
            }
            if (valid != '\0') text.Append(valid);
        }
        Content = text.ToString();
        if (Limit > 0) Clamp();
        MoveToEnd();
        return true;
    }

    void OnFontBack(string name, object? obj)
    {
        if (obj is not Font loaded) return;
        if (PlaceHolder is { Font: null } holder) holder.Font = loaded;
        if (Label is { Font: null } label) label.Font = loaded;
        UpdateLabel();
    }
}
