/*
 * Drives input fields as a user would and checks the stored content, the part the label shows and
 * the events raised. Text reaches a field either directly through the Field subclass or as window
 * events, which take effect when the stage steps. Add creates a focused field over a small label,
 * so widths are easy to count: 10 pixels for a Latin letter and 20 for a Chinese character. Value
 * changes and ends of editing from every field go to one list, in order.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class InputFieldTests : IDisposable
{
    readonly Stage stage = new();
    readonly List<string> events = [];

    public void Dispose() => stage.Dispose();

    sealed class Field : InputField
    {
        /// <summary>
        /// Opens the typing handler to tests, so characters can be entered without window events or
        /// a step.
        /// </summary>
        public void Enter(string typed) => HandleTyped(typed);
    }

    /// <summary>A 50 x 50 pixel field: 5 Latin letters or 2 Chinese characters wide, 2 lines high.</summary>
    Field Add(InputLines lines = InputLines.Single)
    {
        var label = stage.World.Create("label").Add<Text>();
        label.Font = Font.BuiltIn;
        label.Size = 20;
        label.Transform.Rect!.SizeDelta = new Vector2(50);
        var field = label.Object.Add<Field>();
        field.Label = label;
        field.Lines = lines;
        field.ValueChanged += text => events.Add(text);
        field.EndEdit += text => events.Add($"end {text}");
        // Activating a field takes the focus from the one before it, so a second call to Add adds
        // an "end" event for the first field.
        field.Activate();
        return field;
    }

    /// <summary>
    /// Backspace removes the character before it, including both halves of a surrogate pair, and
    /// does nothing at the start. A single-line field drops tabs and whatever follows a line break;
    /// a multiline one keeps tabs and turns \r and \r\n into one \n. The number and mail types drop
    /// a repeated sign, point or @.
    /// </summary>
    [Theory]
    [InlineData(InputContent.Standard, InputLines.Single, "ab\bc\td", "acd")]
    [InlineData(InputContent.Standard, InputLines.Single, "a\nb", "a")]
    [InlineData(InputContent.Standard, InputLines.Single, "a\r\nb", "a")]
    [InlineData(InputContent.Standard, InputLines.MultiNewline, "a\rb\r\nc\td", "a\nb\nc\td")]
    [InlineData(InputContent.Standard, InputLines.Single, "\b勇\U0001F600\b者", "勇者")]
    [InlineData(InputContent.Integer, InputLines.Single, "-1-2.3a", "-123")]
    [InlineData(InputContent.Decimal, InputLines.Single, "1.5.2", "1.52")]
    [InlineData(InputContent.Alphanumeric, InputLines.Single, "a 1勇_", "a1")]
    [InlineData(InputContent.MailAddress, InputLines.Single, "a.b@c@d e", "a.b@cde")]
    public void Typed_characters_are_filtered_by_the_field_settings(
        InputContent content, InputLines lines, string typed, string taken)
    {
        var field = Add(lines);
        field.ContentType = content;
        field.Enter(typed);
        Assert.Equal(taken, field.Content);
        Assert.True(field.Focused);
    }

    [Fact]
    public void Length_limit_applies_to_every_setter_and_splits_no_surrogate_pair()
    {
        var field = Add();
        field.Limit = 3;
        // The limit counts UTF-16 units. After "ab" the emoji needs two and one is left, so it is
        // skipped whole; "c" still fits and "d" does not.
        field.Enter("ab\U0001F600cd");
        Assert.Equal("abc", field.Content);
        field.Content = "ab\U0001F600";
        // Cutting at three units would leave half of the emoji, so the setter cuts before it.
        Assert.Equal("ab", field.Content);
        field.Caret = 0;
        // Selects the "a" between the two positions. Replacing it with a two-unit emoji gives
        // exactly three units, so the removal has to be counted before the limit is applied.
        field.SelectionStart = 1;
        field.Enter("\U0001F600");
        Assert.Equal("\U0001F600b", field.Content);
        field.ReadOnly = true;
        field.Enter("\bx");
        Assert.Equal("\U0001F600b", field.Content);
        // The validator's return value replaces the typed character, so "x" is stored as "!".
        field.Validation = (_, _, _) => '!';
        field.ReadOnly = false;
        field.Content = "";
        field.Enter("x");
        // Typing raises one event per character taken, and replacing a selection raises one in
        // total. Skipped characters and input to the read-only field raise none.
        Assert.Equal(["a", "ab", "abc", "ab", "\U0001F600b", "", "!"], events);
    }

    [Fact]
    public void A_long_text_scrolls_with_the_caret()
    {
        var field = Add();
        field.Enter("abcdefgh");
        // Five letters fit, so the view moves right until the caret after "h" is visible.
        Assert.Equal("defgh", field.Label!.Content);
        field.Enter("\b\b\b\b");
        Assert.Equal("abcd", field.Label.Content);
        field.Enter("\b\b\b\b\U0001F600\U0001F600\U0001F600\U0001F600\U0001F600\U0001F600");
        Assert.Equal("\U0001F600\U0001F600\U0001F600\U0001F600\U0001F600", field.Label.Content);
        field.Enter("\b\b");
        // Four emoji are left, which puts the caret at 8, beyond the end of this six-character
        // text. The view has to follow the new end.
        field.Content = "勇者大陆欢迎";
        Assert.Equal("欢迎", field.Label.Content);
        // Return ends the edit of a single-line field, and without a caret to follow the label
        // goes back to the start.
        field.Enter("\r");
        Assert.Equal("勇者", field.Label.Content);
        field.InputType = InputType.Password;
        field.Content = "secret";
        Assert.Equal("*****", field.Label.Content);
        // The last event is the change to "secret", so the end of the edit is the one before it.
        Assert.Equal("end 勇者大陆欢迎", events[^2]);
    }

    [Fact]
    public void Multiline_text_scrolls_line_by_line()
    {
        var field = Add(InputLines.MultiNewline);
        field.Enter("勇者大陆abcde\r1");
        // The text wraps into 勇者, 大陆, abcde and 1, of which two lines fit. The caret in the last
        // line decides which two.
        Assert.Equal("abcde\n1", field.Label!.Content);
        field.Enter("\b\b");
        Assert.Equal("大陆abcde", field.Label.Content);
        field.Deselect();
        Assert.Equal("勇者大陆", field.Label.Content);
    }

    [Fact]
    public void One_field_at_a_time_has_the_focus()
    {
        var (first, second) = (Add(), Add());
        Assert.Equal(["end "], events);
        Assert.False(first.Focused);
        // The window is told where text is being entered, as the field's rectangle around the
        // origin, and gets null once no field is being edited.
        Assert.Equal(new Rect(-25, -25, 50, 50), stage.Window.TextArea);
        second.Enter("a\r");
        Assert.Equal(["end ", "a", "end a"], events);
        Assert.Null(stage.Window.TextArea);

        second.Activate();
        second.Object.Active = false;
        Assert.Null(stage.Window.TextArea);
        // A field on an inactive object cannot take the focus.
        second.Activate();
        Assert.False(second.Focused);
    }

    [Fact]
    public void Keys_go_to_the_focused_field_and_IME_composition_shows_before_commit()
    {
        var field = Add();
        var placeholder = stage.World.Create("placeholder").Add<Text>();
        field.Placeholder = placeholder;
        Push(WindowEventKind.TextTyped, "ab");
        Assert.Equal(("ab", "ab", false), (field.Content, field.Label!.Content, placeholder.Enabled));
        // Pushed without a step of its own, so the key and the composition below arrive in one
        // frame. The caret must move first for "yo" to appear between the letters.
        stage.Window.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: Key.LeftArrow));
        Push(WindowEventKind.TextComposed, "yo");
        // Composed text shows in the label but stays out of the content until it is typed.
        Assert.Equal(("ab", "ayob"), (field.Content, field.Label.Content));
        Push(WindowEventKind.TextComposed, "");
        Push(WindowEventKind.TextTyped, "勇");
        Assert.Equal(("a勇b", "a勇b"), (field.Content, field.Label.Content));

        void Push(WindowEventKind kind, string text)
        {
            stage.Window.Push(new WindowEvent(kind, Text: text));
            stage.Step();
        }
    }

    /// <summary>
    /// The field covers 0 to 50 on both axes with y pointing up, and a press picks the nearest gap
    /// between letters. In the first case x = 21 gives gap 2 and x = 33 gap 3, so "c" is selected
    /// and X replaces it. In the last case the drag runs from after "a" in the upper line to after
    /// "c" in the lower one.
    /// </summary>
    [Theory]
    [InlineData(InputLines.Single, "abcdefgh", 21, 45, 33, 5, "abXdefgh")]
    [InlineData(InputLines.Single, "abcdefgh", 49, 45, 1, 45, "Xfgh")]
    [InlineData(InputLines.MultiNewline, "ab\ncd\nef", 45, 10, 45, 10, "ab\ncdX\nef")]
    [InlineData(InputLines.MultiNewline, "ab\ncd\nef", 12, 40, 12, 10, "aXd\nef")]
    public void Pointer_moves_the_caret_and_selects(
        InputLines lines, string text, float fromX, float fromY, float toX, float toY, string after)
    {
        var field = Add(lines);
        field.Transform.Position = new Vector3(25, 25, 0);
        // Add leaves the field focused; dropping the focus makes the press below do the activating
        // and keeps the view at the start of the text.
        field.Deselect();
        field.Content = text;
        stage.Window.Push(new WindowEvent(WindowEventKind.PointerPressed, fromX, fromY));
        stage.Step();
        stage.Window.Push(new WindowEvent(WindowEventKind.PointerMoved, toX, toY));
        stage.Step();
        stage.Window.Push(new WindowEvent(WindowEventKind.PointerReleased, toX, toY));
        stage.Window.Push(new WindowEvent(WindowEventKind.TextTyped, Text: "X"));
        stage.Step();
        Assert.Equal(after, field.Content);

        stage.Window.Push(new WindowEvent(WindowEventKind.PointerPressed, 60, 60));
        stage.Step();
        Assert.False(field.Focused);
    }

    [Fact]
    public void Text_and_presses_of_one_long_frame_take_effect_in_their_order()
    {
        // The field created last holds the focus, so the variable named first is the one that
        // starts out focused.
        var (second, first) = (Add(), Add());
        second.Transform.Position = new Vector3(100, 0, 0);
        foreach (var (text, x) in new[] { ("one", 100), ("two", 200) })
        {
            stage.Window.Push(new WindowEvent(WindowEventKind.TextTyped, Text: text));
            stage.Window.Push(new WindowEvent(WindowEventKind.PointerPressed, x, 0));
            stage.Window.Push(new WindowEvent(WindowEventKind.PointerReleased, x, 0));
        }
        // "one" was typed before the press on the second field and must stay in the first, however
        // the queue is spread over these frames. The press at x = 200 hits nothing and takes the
        // focus away.
        for (var frame = 0; frame < 5; frame++) stage.Step();
        Assert.Equal(("one", "two", false), (first.Content, second.Content, second.Focused));
    }

    [Fact]
    public void Graphic_on_top_of_a_field_blocks_presses()
    {
        var field = Add();
        Canvas[] canvases = [stage.World.Create("back").Add<Canvas>(), stage.World.Create("front").Add<Canvas>()];
        canvases[1].SortingOrder = 1;
        field.Transform.SetParent(canvases[0].Transform);
        field.Transform.Position = new Vector3(25, 25, 0);
        var cover = stage.World.Create("cover", canvases[1].Transform).Add<Image>();
        cover.Transform.Position = new Vector3(10, 25, 0);
        cover.Transform.Rect!.SizeDelta = new Vector2(20, 50);
        stage.Step();
        // The cover spans x from 0 to 20, so it hides the field at 15 but not at 35. The field
        // starts out focused, so the press on the cover also has to take that focus away.
        Assert.Equal((false, true), (Focuses(x: 15), Focuses(x: 35)));
        canvases[1].Enabled = false;
        Assert.True(Focuses(x: 15));

        bool Focuses(float x)
        {
            stage.Window.Push(new WindowEvent(WindowEventKind.PointerPressed, x, 25));
            stage.Window.Push(new WindowEvent(WindowEventKind.PointerReleased, x, 25));
            stage.Step();
            stage.Step();
            return field.Focused;
        }
    }
}
