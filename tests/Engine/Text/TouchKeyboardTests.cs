/*
 * Checks that an InputField and a touch keyboard exchange text while the field is being edited.
 * The nested Keyboard is handed to the App as its keyboard service and returns itself from Open,
 * so the test can type into it and read what the field wrote back. Changes are picked up when the
 * app steps.
 */
namespace Vorn.Engine.Tests;

public sealed class TouchKeyboardTests : IDisposable
{
    readonly Keyboard keyboard = new();
    readonly App app;

    public TouchKeyboardTests() => app = new App(new AppSetup { TouchKeyboards = keyboard });

    public void Dispose() => app.Dispose();

    sealed class Keyboard : ITouchKeyboards, ITouchKeyboard
    {
        public TouchKeyboardOptions Options { get; private set; }
        public string Text { get; set; } = "";
        public bool Shown { get; set; }
        public TouchKeyboardStatus Status { get; set; }

        public ITouchKeyboard Open(string text, in TouchKeyboardOptions options)
        {
            Text = text;
            Options = options;
            Shown = true;
            return this;
        }
    }

    [Fact]
    public void Touch_keyboard_and_field_stay_in_sync_until_editing_ends()
    {
        var ended = "";
        var label = app.World.Create("label").Add<Text>();
        label.Font = Font.BuiltIn;
        var field = label.Object.Add<InputField>();
        field.Label = label;
        field.Content = "ab";
        field.Limit = 4;
        field.ContentType = InputContent.Pin;
        field.EndEdit += text => ended = text;
        // Label, limit and content type are set first, because activation opens the keyboard with
        // the content and options of that moment.
        field.Activate();
        Assert.Equal("ab", keyboard.Text);
        Assert.Equal(new TouchKeyboardOptions(KeyboardType.Numbers, Secure: true), keyboard.Options);

        // The limit of 4 cuts "123456" to "1234", which is also written back to the keyboard. The
        // label shows one asterisk per character.
        keyboard.Text = "123456";
        app.Step();
        Assert.Equal(("1234", "1234", "****"), (field.Content, keyboard.Text, label.Content));
        // Done ends editing on the next step: the event receives the final text and the field
        // loses focus.
        keyboard.Status = TouchKeyboardStatus.Done;
        app.Step();
        Assert.Equal(("1234", false), (ended, field.Focused));
    }
}
