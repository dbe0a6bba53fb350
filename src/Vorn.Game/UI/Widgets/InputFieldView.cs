using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>A field that players type into. It loses the focus when it is hidden, and its text when it is put away.</summary>
public sealed class InputFieldView : UIComponent
{
    /// <summary>For the scripts alone.</summary>
    [ForScripts]
    public bool isLock { get; set; }

    /// <summary>Kept for whoever asks; nothing here calls it.</summary>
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
        // A template may bring along what shows the text; else scripts name a text of the panel.
        if (m_OverrideInputField is { Label: { } label } field) field.SetComp(label);
        return isRead;
    }

    public override void Recycle()
    {
        base.Recycle();
        SetInputActive(false);
        ClearText();
    }

    public override void Hide()
    {
        base.Hide();
        SetInputActive(false);
    }

    public override void Destroy()
    {
        m_OverrideInputField?.Destroy();
        base.Destroy();
    }

    /// <summary>Gives the field the focus, or takes it away.</summary>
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
    public void SetAsPassword(bool ispassword) => m_OverrideInputField?.SetAsPassword(ispassword);

    /// <param name="count">In Chinese characters; each is as long as two letters.</param>
    [ForScripts]
    public void SetMaxLength(int count) => m_OverrideInputField?.SetMaxWordCount(count);

    [ForScripts]
    public void SetNameLimitState(bool state) => m_OverrideInputField?.SetNameLimitState(state);

    /// <summary>Has a text of the panel show what is typed.</summary>
    [ForScripts]
    public void SetTextComp(TextView? tv)
    {
        if (tv != null) m_OverrideInputField?.SetComp(tv.TextGraphic);
    }

    [ForScripts]
    public void SetOnKeyPress(Func<string, string?>? func) => m_OverrideInputField?.SetOnKeyPress(func);

    [ForScripts]
    public Text? GetInputText() => m_OverrideInputField?.Label;

    [ForScripts]
    public string? GetInputTextContent() => m_OverrideInputField?.Content;

    [ForScripts]
    public void SetCompleteCallBack(BaseDelegate<string>? callback) => completeCallback = callback;

    /// <param name="lineType">The number of one of <see cref="InputLines"/>.</param>
    [ForScripts]
    public void SetLineType(int lineType)
    {
        if (m_OverrideInputField is { } field) field.Lines = (InputLines)lineType;
    }

    /// <param name="type">The number of one of <see cref="InputContent"/>.</param>
    [ForScripts]
    public void SetContentType(int type)
    {
        if (m_OverrideInputField is { } field) field.ContentType = (InputContent)type;
    }

    /// <summary>Adds one that is told of each change.</summary>
    [ForScripts]
    public void SetOnValueChagne(BaseDelegate<string>? callback) // sic
    {
        if (callback != null && m_OverrideInputField is { } field) field.ValueChanged += callback.Invoke;
    }

    /// <summary>Adds one that is told when an edit is over.</summary>
    [ForScripts]
    public void SetOnEndEdit(BaseDelegate<string>? callback)
    {
        if (callback != null && m_OverrideInputField is { } field) field.EndEdit += callback.Invoke;
    }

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
}
