using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>A text input element. Hiding it removes the focus; recycling also resets text, callbacks and settings.</summary>
public sealed class InputFieldView : UIComponent
{
    // The listeners that scripts have added.
    Action<string>? valueChanged, endEdit;

    // The template's settings, which scripts may change.
    (int Limit, InputLines Lines, InputContent Content, InputType Input)? template;

    /// <summary>Stored only; used by scripts.</summary>
    [ForScripts]
    public bool isLock { get; set; }

    /// <summary>Stored only; this class never invokes it.</summary>
    public BaseDelegate<string>? completeCallback { get; private set; }

    [ForScripts]
    public OverWriteInputField? inputFieldCom
    {
        get => inputFieldComp;
        set => inputFieldComp = value;
    }

    OverWriteInputField? m_OverrideInputField => inputFieldComp.Exists() ? inputFieldComp : null;

    public override bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        var isRead = base.ReadElemData(elemData, useAnchorPosition);
        // The template may include a label. Otherwise scripts assign one with SetTextComp.
        if (m_OverrideInputField is { Label: { } label } field) field.SetComp(label);
        if (m_OverrideInputField is { } read) template ??= (read.Limit, read.Lines, read.ContentType, read.InputType);
        return isRead;
    }

    public override void Recycle()
    {
        base.Recycle();
        SetInputActive(false);
        if (m_OverrideInputField is { } field) Reset(field);
        isLock = false;
        completeCallback = null;
    }

    public override void Hide()
    {
        base.Hide();
        SetInputActive(false);
    }

    public override void OnActuallyHide()
    {
        base.OnActuallyHide();
        SetInputActive(false);
    }

    public override void Destroy()
    {
        m_OverrideInputField?.Destroy();
        base.Destroy();
    }

    /// <summary>Focuses or unfocuses the field.</summary>
    [ForScripts]
    public void SetInputActive(bool active)
    {
        m_OverrideInputField?.DeActivate();
        if (active) m_OverrideInputField?.Activate();
    }

    [ForScripts]
    public void ClearText()
    {
        if (m_OverrideInputField is { } field) field.Content = "";
    }

    [ForScripts]
    public void SetAsPassword(bool isPassword) => m_OverrideInputField?.SetAsPassword(isPassword);

    /// <param name="count">In full-width characters; each counts as two ASCII characters.</param>
    [ForScripts]
    public void SetMaxLength(int count) => m_OverrideInputField?.SetMaxWordCount(count);

    [ForScripts]
    public void SetNameLimitState(bool state) => m_OverrideInputField?.SetNameLimitState(state);

    /// <summary>Uses a text element of the panel as the field's label.</summary>
    [ForScripts]
    public void SetTextComp(TextView? tv)
    {
        if (tv != null) m_OverrideInputField?.SetComp(tv.textComp);
    }

    [ForScripts]
    public void SetOnKeyPress(Func<string, string?>? func) => m_OverrideInputField?.SetOnKeyPress(func);

    [ForScripts]
    public Text? GetInputText() => m_OverrideInputField?.Label;

    [ForScripts]
    public string? GetInputTextContent() => m_OverrideInputField?.Content;

    [ForScripts]
    public void SetCompleteCallBack(BaseDelegate<string>? callback) => completeCallback = callback;

    /// <param name="lineType">An <see cref="InputLines"/> value.</param>
    [ForScripts]
    public void SetLineType(int lineType)
    {
        if (m_OverrideInputField is { } field) field.Lines = (InputLines)lineType;
    }

    /// <param name="type">An <see cref="InputContent"/> value.</param>
    [ForScripts]
    public void SetContentType(int type)
    {
        if (m_OverrideInputField is { } field) field.ContentType = (InputContent)type;
    }

    /// <summary>Adds a listener for text changes; earlier listeners are kept.</summary>
    [ForScripts]
    public void SetOnValueChagne(BaseDelegate<string>? callback) // sic
    {
        if (callback == null || m_OverrideInputField is not { } field) return;
        Action<string> listener = callback.Invoke;
        field.ValueChanged += listener;
        valueChanged += listener;
    }

    /// <summary>Adds a listener for the end of editing; earlier listeners are kept.</summary>
    [ForScripts]
    public void SetOnEndEdit(BaseDelegate<string>? callback)
    {
        if (callback == null || m_OverrideInputField is not { } field) return;
        Action<string> listener = callback.Invoke;
        field.EndEdit += listener;
        endEdit += listener;
    }

    /// <summary>Sets the callback for Enter in a single-line field, replacing the previous one.</summary>
    [ForScripts]
    internal void SetOnSubmit(BaseDelegate? callback) => m_OverrideInputField?.Submitted = callback;

    /// <summary>Sets the callback for Tab in a single-line field, replacing the previous one.</summary>
    [ForScripts]
    internal void SetOnTab(BaseDelegate? callback) => m_OverrideInputField?.Tabbed = callback;

    [ForScripts]
    public void SetPlaceHolderText(string? text) => m_OverrideInputField?.SetPlaceHolderText(text);

    [ForScripts]
    public void SetPlaceHolderFontSize(int size) => m_OverrideInputField?.SetPlaceHolderFontSize(size);

    [ForScripts]
    public override void SetText(string? str)
    {
        if (m_OverrideInputField is not { } field) return;
        field.Content = str ?? "";
        field.MoveToEnd();
        field.ShowText();
    }

    void Reset(OverWriteInputField field)
    {
        field.ValueChanged -= valueChanged;
        field.EndEdit -= endEdit;
        valueChanged = null;
        endEdit = null;
        field.Submitted = null;
        field.Tabbed = null;
        field.SetOnKeyPress(null);
        field.SetNameLimitState(false);
        field.SetMaxWordCount(0);
        if (template is var (limit, lines, content, input))
        {
            field.Limit = limit;
            field.Lines = lines;
            field.ContentType = content;
            field.InputType = input;
        }
        field.Content = "";
    }
}
