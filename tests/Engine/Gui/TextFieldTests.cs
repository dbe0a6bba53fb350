/*
 * Drives two immediate-mode text fields with taps, keys and typed text. The draw callback passes
 * each field its current string and stores the one returned, so edits show up in name and
 * password, and a test can also set these before a step. Whether a field has the keyboard is read
 * from the window's TextArea, which is null once it is released.
 */
namespace Vorn.Engine.Tests;

public sealed class TextFieldTests : IDisposable
{
    readonly GuiStage stage = new();
    string name = "ab", password = "";

    public TextFieldTests()
    {
        stage.Draw = gui =>
        {
            name = gui.TextField(new Rect(100, 100, 200, 40), name);
            password = gui.TextField(new Rect(100, 200, 200, 40), password, password: true);
        };
        stage.Step();
    }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Typing_inserts_at_the_tapped_position_of_the_tapped_field()
    {
        // No field has the keyboard yet, so this text must vanish.
        stage.Type("lost");
        stage.Tap(290, 120);
        // Window y runs upwards: the field's lower edge, 140 from the top, is at 1280 - 140 =
        // 1140.
        Assert.Equal(new Rect(100, 1280 - 140, 200, 40), stage.Window.TextArea);
        stage.Type("c中");
        // A second draw pass in the same frame must not insert the typed text again.
        stage.Gui.RunPass(GuiPass.Draw);
        stage.Press(Key.LeftArrow);
        stage.Type("😀");
        Assert.Equal("abc😀中", name);
        // The first Backspace removes the whole emoji, which is two UTF-16 units, and the second
        // removes the c.
        stage.Press(Key.Backspace);
        stage.Press(Key.Backspace);
        Assert.Equal("ab中", name);
        // This puts the caret before the a, so Backspace finds nothing to delete. The line break
        // typed after x is dropped.
        stage.Tap(109, 120);
        stage.Press(Key.Backspace);
        stage.Type("x\n");
        Assert.Equal("xab中", name);
        stage.Tap(110, 220);
        stage.Type("pw");
        Assert.Equal(("xab中", "pw"), (name, password));
        // Tab goes from the last field round to the first and puts the caret at the end of the
        // text.
        foreach (var letter in (string[])["1", "2"])
        {
            stage.Press(Key.Tab);
            stage.Type(letter);
        }
        Assert.Equal(("xab中1", "pw2"), (name, password));
        stage.Press(Key.Enter);
        Assert.Null(stage.Window.TextArea);
    }

    [Fact]
    public void Field_releases_the_keyboard_on_a_press_elsewhere_or_when_no_longer_drawn()
    {
        stage.Tap(110, 120);
        stage.Tap(600, 600);
        Assert.Null(stage.Window.TextArea);
        stage.Tap(110, 120);
        stage.Draw = static _ => { };
        stage.Step();
        Assert.Null(stage.Window.TextArea);
    }

    [Fact]
    public void Field_does_not_release_a_keyboard_that_another_field_took()
    {
        stage.Tap(110, 120);
        var others = new Rect(1, 2, 3, 4);
        stage.Window.SetTextInput(others);
        // The field must neither take the keyboard back nor clear the other area.
        stage.Step(2);
        stage.Type("not here");
        Assert.Equal(("ab", others), (name, stage.Window.TextArea));
    }

    [Fact]
    public void IME_composition_shows_at_the_caret_and_enters_the_text_only_when_committed()
    {
        stage.Tap(290, 120);
        var before = stage.Quads.Count;
        stage.Window.Push(new WindowEvent(WindowEventKind.TextComposed, Text: "zhong"));
        stage.Step();
        // Five glyphs and the underline.
        Assert.Equal(before + 6, stage.Quads.Count);
        Assert.Equal("ab", name);
        stage.Window.Push(new WindowEvent(WindowEventKind.TextComposed));
        stage.Type("中");
        Assert.Equal("ab中", name);
    }

    [Fact]
    public void Password_looks_the_same_whatever_its_characters()
    {
        password = "***";
        stage.Step();
        // A quad keeps its corners in an array, which compares by reference, so Area and Uv are
        // compared instead.
        var masked = stage.Quads.ConvertAll(quad => (quad.Area, quad.Uv));
        password = "a中b";
        stage.Step();
        Assert.Equal(masked, stage.Quads.ConvertAll(quad => (quad.Area, quad.Uv)));
    }

    [Fact]
    public void Long_text_scrolls_to_keep_the_caret_visible()
    {
        name = new string('m', 100);
        stage.Tap(290, 120);
        stage.Type(new string('n', 30));
        // The field spans 100 to 300 and keeps 8 pixels free on each side.
        Assert.All(Glyphs(), glyph => Assert.InRange(glyph.Area.X, 108, 292));
        Assert.All(Glyphs(), glyph => Assert.InRange(glyph.Area.Right, 108, 292));
        Assert.InRange(Glyphs().Count, 18, 20);
        // A clipped glyph has its UVs cropped instead of being squeezed.
        Assert.All(Glyphs(), glyph => Assert.Equal(Font.BuiltIn.Atlas.Width, glyph.Area.Width / glyph.Uv.Width, 0.1f));
        Assert.True(Glyphs()[0].Area.Width < Glyphs()[1].Area.Width);
        name = "ab";
        stage.Step();
        Assert.Equal(108, Glyphs()[0].Area.X);

        List<GuiStage.Quad> Glyphs() => stage.Quads.FindAll(quad => quad.Texture == Font.BuiltIn.Atlas);
    }
}
