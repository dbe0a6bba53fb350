/*
 * Drives a text input field through window events and checks its stored text, its visible label
 * and its callbacks. The constructor opens a panel with one field, records every ChatClampString
 * message in clamped and focuses the field, so each test starts ready to type. Type and Hit queue
 * events and then step the stage, because the field reacts only when a frame runs. What the label
 * shows can differ from the stored text, which is why many tests compare both.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class InputFieldTests : IDisposable
{
    readonly WidgetStage stage = new();
    readonly List<object?> clamped = [];
    readonly InputFieldView view;

    public InputFieldTests()
    {
        view = stage.Open<InputFieldView>(
            "inputfield_1", "\"inputFieldCompData\": { \"isInited\": true, \"preFontSize\": 20 }");
        // Subscribed before any typing, so that clamped holds all texts posted during a test, in
        // order.
        NotificationManager.Instance.AddMessage(ENotificationInfo.ChatClampString, (_, text) => clamped.Add(text));
        Focus();
    }

    public void Dispose() => stage.Dispose();

    Text Label => view.GetInputText()!;

    void Focus()
    {
        // Activation takes effect in the next frame, so the focus can be checked only after a
        // step.
        view.SetInputActive(true);
        stage.Stage.Step();
        Assert.True(view.inputFieldCom!.isFocused);
    }

    void Type(string text)
    {
        // The whole string arrives as one event, as with a paste or an input method, yet the field
        // still reports its characters one at a time.
        stage.Window.Push(new WindowEvent(WindowEventKind.TextTyped, Text: text));
        stage.Stage.Step();
    }

    void Hit(Key key)
    {
        stage.Window.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: key));
        stage.Window.Push(new WindowEvent(WindowEventKind.KeyReleased, Key: key));
        stage.Stage.Step(frames: 2);
    }

    /// <summary>Single-line field: pasted text is cut at the first tab or line break.</summary>
    [Theory]
    [InlineData(0, "ab\tcd", "ab", "")]
    [InlineData(6, "勇者斗恶龙啊嗯", "勇者斗恶龙啊", "勇者斗恶龙啊")]
    [InlineData(6, "abcdefghijklm", "abcdefghijkl", "abcdefghijkl")]
    [InlineData(6, "勇者ab", "勇者ab", "勇者ab")]
    public void Typed_text_is_limited_by_its_width(int limit, string typed, string taken, string posted)
    {
        // Zero means that no limit is set. A limit of 6 admits six Chinese characters or twelve
        // letters, and a message is posted only when the limit cuts something off: the cut at a
        // tab in the first case posts nothing.
        if (limit > 0) view.SetMaxLength(limit);
        Type(typed);
        Assert.Equal(taken, view.GetInputTextContent());
        Assert.Equal(posted, string.Join(' ', clamped));
    }

    [Fact]
    public void Backspace_deletes_the_last_character_regardless_of_tap_position()
    {
        var changes = new List<string>();
        view.SetOnValueChagne(changes.Add);
        Type("ab\U0001F600");
        stage.Tap(321, 640);
        Hit(Key.LeftArrow);
        Hit(Key.Backspace);
        // The emoji is a surrogate pair of two chars, and one Backspace must remove both. The tap
        // and the left arrow before it do not move the place of deletion.
        Assert.Equal(("ab", "ab"), (view.GetInputTextContent(), Label.Content));
        Type("c");
        Assert.Equal("abc", view.GetInputTextContent());
        Assert.Equal(["ab"], clamped);
        // Typing reports each added character, but Backspace does not appear here: it posts the
        // remaining text to clamped instead.
        Assert.Equal(["a", "ab", "ab\U0001F600", "abc"], changes);
        for (var i = 0; i < 5; i++) Hit(Key.Backspace);
        Assert.Equal("", view.GetInputTextContent());
        // One message came from the first Backspace and three from deleting abc. The last two
        // presses find the field empty and post nothing.
        Assert.Equal(4, clamped.Count);
        Assert.True(view.Object.GetAll<Text>()[0].Enabled);
    }

    /// <summary>The field fits eight letters or four Chinese characters.</summary>
    [Fact]
    public void Long_text_shows_its_end_and_a_password_as_many_asterisks()
    {
        Type("abcdefghij");
        Assert.Equal("cdefghij", Label.Content);
        Type("勇");
        // The Chinese character is as wide as two letters, so two more letters leave at the front.
        Assert.Equal("efghij勇", Label.Content);
        Hit(Key.Backspace);
        view.SetAsPassword(true);
        Assert.Equal("********", Label.Content);
        // The label is widened so that its width no longer limits the asterisks. Sixteen
        // characters are stored by then, yet twelve asterisks appear, which shows a separate upper
        // bound.
        Label.Transform.Rect!.SizeDelta *= 10;
        Type("klmnop");
        Assert.Equal("************", Label.Content);
        view.SetAsPassword(false);
        // The key press callback changes only what the label shows; the stored text keeps its
        // lower case.
        view.SetOnKeyPress(static text => text.ToUpperInvariant());
        Type("q");
        Assert.Equal(("ABCDEFGHIJKLMNOPQ", "abcdefghijklmnopq"), (Label.Content, view.GetInputTextContent()));
    }

    [Fact]
    public void Multiline_text_shows_its_last_lines()
    {
        view.SetLineType((int)InputLines.MultiNewline);
        Type("勇者斗恶龙");
        Hit(Key.Enter);
        Type("ab");
        // Four Chinese characters fill a line, so the fifth wraps. With the typed line break that
        // makes three lines, of which the label has room for the last two.
        Assert.Equal("龙\nab", Label.Content);
        Assert.Equal("勇者斗恶龙\nab", view.GetInputTextContent());
    }

    [Fact]
    public void Paste_keeps_the_clipboard_and_Enter_ends_editing()
    {
        var ended = new List<string>();
        view.SetOnEndEdit(ended.Add);
        OverWriteInputField.clipboard = "秘密";
        // Control is queued without a step, so it is already down when Hit runs the frames that
        // handle V.
        stage.Window.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: Key.LeftControl));
        Hit(Key.V);
        stage.Window.Push(new WindowEvent(WindowEventKind.KeyReleased, Key: Key.LeftControl));
        stage.Window.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: Key.RightArrow));
        // With Control released, the V key alone adds nothing, since characters come from
        // TextTyped events.
        Hit(Key.V);
        Type("v");
        Hit(Key.Enter);
        Assert.Equal(("秘密v", "秘密"), (view.GetInputTextContent(), OverWriteInputField.clipboard));
        Assert.Equal(["秘密v"], ended);
        // Enter has ended editing, so this text must not arrive.
        Type("w");
        Assert.Equal("秘密v", view.GetInputTextContent());
    }

    [Fact]
    public void Only_Enter_submits_and_recycling_drops_the_key_callbacks()
    {
        var keys = new List<string>();
        view.SetOnSubmit(() => keys.Add("enter"));
        view.SetOnTab(() => keys.Add("tab"));
        Hit(Key.Tab);
        Hit(Key.Enter);
        // Enter took the focus away. Focusing again lets the tap elsewhere and the recycling end
        // an active edit, neither of which may count as a submit.
        Focus();
        stage.Tap(10, 10);
        view.Recycle();
        Assert.Equal(["tab", "enter"], keys);
        Assert.True(view.inputFieldCom is { Submitted: null, Tabbed: null });
    }

    [Fact]
    public void Hidden_field_loses_focus_and_recycled_field_clears_its_text()
    {
        view.SetMaxLength(2);
        view.SetText("abcdef");
        Assert.Equal(("abcd", "abcd"), (view.GetInputTextContent(), Label.Content));
        view.SetInputActive(true);
        // Hiding comes before the next step, so the activation just requested must not win over
        // it.
        view.Hide();
        stage.Stage.Step();
        Assert.False(view.inputFieldCom!.isFocused);
        view.Recycle();
        Assert.Equal("", view.GetInputTextContent());
        view.Destroy();
        Assert.Equal(0, FontLab.Instance.GetResLoader("ui/fnt/fnt_main.bndl")!.RefCount);
        Assert.Null(view.GetInputTextContent());
        // Setting the text of a destroyed view must do nothing rather than throw.
        view.SetText("gone");
    }

    /// <summary>A closed panel stays in position with its canvas disabled, and a focused field takes the walking keys.</summary>
    [Fact]
    public void Field_of_a_hidden_panel_has_no_focus_and_ignores_taps()
    {
        view.UiPanel!.Hide();
        stage.Stage.Step();
        Assert.False(view.inputFieldCom!.isFocused);
        stage.Tap(321, 640);
        stage.Stage.Step();
        Assert.False(view.inputFieldCom.isFocused);
        view.UiPanel.Show();
        stage.Tap(321, 640);
        stage.Stage.Step();
        Assert.True(view.inputFieldCom.isFocused);
    }

    [Fact]
    public void Field_destroyed_while_the_font_loads_releases_only_its_own_reference()
    {
        const string Font = "ui/fnt/fnt_main.bndl";
        // Drops the reference taken by the field from the constructor, so the count below starts
        // from this test's own request.
        FontLab.Instance.RemoveResRefDirectly(Font);
        FontLab.Instance.RequestRes(Font, null);
        var field = stage.App.World.Create("field").Add<OverWriteInputField>();
        field.SetComp(stage.App.World.Create("label").Add<Text>());
        Assert.Equal(2, FontLab.Instance.GetResLoader(Font)!.RefCount);
        // No frame has run since the request, so the font is still loading. Its completion must
        // neither restore nor release a reference for the destroyed field: the count goes from 2
        // to 1 and stays there.
        field.Destroy();
        stage.Stage.Step(frames: 3);
        Assert.Equal(1, FontLab.Instance.GetResLoader(Font)!.RefCount);
    }
}
