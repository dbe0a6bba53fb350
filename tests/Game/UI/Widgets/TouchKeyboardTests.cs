/*
 * Checks how an OverWriteInputField shares text and focus with an on-screen keyboard. The nested
 * Keyboard is both the service the stage gets and the keyboard that Open returns, so a test can
 * type and close it by setting Text and Status. The constructor builds a field for three
 * characters and collects what EndEdit sends in ended. Each case then activates the field, steps
 * the stage, changes the keyboard and steps again before comparing both sides.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>Text input on devices with an on-screen keyboard.</summary>
public sealed class TouchKeyboardTests : IDisposable
{
    readonly Keyboard keyboard = new();
    readonly GameStage stage;
    readonly OverWriteInputField view;
    readonly List<string> ended = [];

    public TouchKeyboardTests()
    {
        stage = new GameStage(setup => setup with { TouchKeyboards = keyboard });
        var label = stage.App.World.Create("label").Add<Text>();
        label.Font = Font.BuiltIn;
        view = label.Object.Add<OverWriteInputField>();
        view.SetComp(label);
        view.SetMaxWordCount(3);
        view.EndEdit += ended.Add;
    }

    public void Dispose() => stage.Dispose();

    /// <summary>The field fits three Chinese characters. A line break submits a field of the submitting kind.</summary>
    [Theory]
    [InlineData(InputLines.Single, "勇者ab斗", TouchKeyboardStatus.Visible, "勇者ab", true, "")]
    [InlineData(InputLines.Single, "勇者", TouchKeyboardStatus.Canceled, "勇者", true, "")]
    [InlineData(InputLines.Single, "勇者", TouchKeyboardStatus.LostFocus, "勇者", false, "勇者")]
    [InlineData(InputLines.Single, "勇者", TouchKeyboardStatus.Done, "勇者", false, "勇者")]
    [InlineData(InputLines.MultiSubmit, "勇\n者", TouchKeyboardStatus.Visible, "勇", false, "勇")]
    [InlineData(InputLines.MultiNewline, "勇\r者", TouchKeyboardStatus.Visible, "勇\n者", true, "")]
    public void Field_mirrors_the_keyboard_text(
        InputLines lines, string typed, TouchKeyboardStatus status, string taken, bool goesOn, string sent)
    {
        view.Lines = lines;
        view.Activate();
        stage.Step();
        Assert.True(view.isFocused);
        // This must follow the first step, because Open replaces Text with the field's own text.
        keyboard.Text = typed;
        keyboard.Status = status;
        stage.Step();
        // Both sides must hold the shortened text. In "勇者ab斗" the two Latin letters count as one
        // character, so "勇者ab" fills the limit of three and 斗 is dropped.
        Assert.Equal((taken, taken, goesOn), (view.Content, keyboard.Text, view.isFocused));
        // Joining the texts also exposes a double submission: "勇者" sent twice would read "勇者勇者".
        Assert.Equal(sent, string.Concat(ended));
    }

    sealed class Keyboard : ITouchKeyboards, ITouchKeyboard
    {
        public string Text { get; set; } = "";

        public bool Shown { get; set; }

        public TouchKeyboardStatus Status { get; set; }

        public ITouchKeyboard Open(string text, in TouchKeyboardOptions options)
        {
            Text = text;
            Shown = true;
            return this;
        }
    }
}
