namespace Vorn.Engine;

/// <summary>Leads what is typed to one field at a time.</summary>
sealed class TextEntry(IWindow window, ITouchKeyboards? keyboards)
{
    /// <summary>Null where keys are typed on a real keyboard.</summary>
    public ITouchKeyboards? Keyboards { get; } = keyboards;

    public InputField? Field { get; private set; }

    /// <param name="area">Of the field, in pixels of the picture.</param>
    public void Begin(InputField field, Rect area)
    {
        if (Field != field) Field?.Deselect();
        Field = field;
        if (Keyboards == null) window.EnterText(area);
    }

    public void End()
    {
        Field = null;
        if (Keyboards == null) window.EnterText(null);
    }
}
