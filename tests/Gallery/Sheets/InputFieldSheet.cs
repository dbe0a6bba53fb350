/*
 * Shows three input fields that differ only in content type and line mode. Build makes them all
 * through Put and publishes them as properties, which are null until then.
 */
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>Single-line, password and multi-line input fields.</summary>
sealed class InputFieldSheet : Sheet
{
    InputField[] fields = [];

    public InputField Name { get; private set; } = null!;

    public InputField Password { get; private set; } = null!;

    public InputField Message { get; private set; } = null!;

    /// <summary>
    /// The array is empty before Build, so this is false until a field exists and has the focus.
    /// </summary>
    public override bool UsesArrowKeys => Array.Exists(fields, static input => input.Focused);

    public override void Build(Transform area)
    {
        Name = Put(area, "名字", "your name", new Rect(0, 830, 620, 76));
        Password = Put(area, "口令", "your password", new Rect(0, 690, 620, 76));
        Message = Put(area, "书信", "write a letter", new Rect(0, 250, 620, 376));
        Password.ContentType = InputContent.Password;
        Message.Lines = InputLines.MultiNewline;
        fields = [Name, Password, Message];
    }

    static InputField Put(Transform area, string title, string hint, Rect bounds)
    {
        area.PutText(bounds with { X = 14, Y = bounds.Top + 4, Height = 34 }, 24, title);
        var frame = area.PutImage(title, bounds, Art.Common("panel"), ImageType.Sliced);
        // Leaves 30 at each side and 22 above and below, so a field 620 by 76 has 560 by 32 for
        // its text.
        var inside = new Rect(30, 22, bounds.Width - 60, bounds.Height - 44);
        var placeholder = frame.Transform.PutText(inside, 26, hint);
        placeholder.Color = Palette.WetInk.WithAlpha(0.6f);
        var field = frame.Object.Add<InputField>();
        field.Target = frame;
        field.Placeholder = placeholder;
        // Shares its area with the placeholder, so typed text appears just where the hint was.
        field.Label = frame.Transform.PutText(inside, 26, "");
        return field;
    }
}
