namespace Vorn.Engine;

/// <summary>Routes text input to the one focused input field.</summary>
sealed class TextEntry(IWindow window, ITouchKeyboards? keyboards)
{
    /// <summary>Text input stays on between two fields: stopping it resets the IME, which may still hold keys.</summary>
    bool isHandingOver;

    /// <summary>Null on devices with a physical keyboard.</summary>
    public ITouchKeyboards? Keyboards { get; } = keyboards;

    public InputField? Field { get; private set; }

    /// <param name="area">The field's bounds, in screen pixels.</param>
    public void Begin(InputField field, Rect area)
    {
        isHandingOver = true;
        try
        {
            if (Field != field) Field?.Deselect();
        }
        finally
        {
            isHandingOver = false;
        }
        Field = field;
        if (Keyboards == null) window.SetTextInput(area);
    }

    public void End()
    {
        Field = null;
        if (Keyboards == null && !isHandingOver) window.SetTextInput(null);
    }
}
