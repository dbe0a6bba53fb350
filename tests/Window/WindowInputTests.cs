/*
 * Drives the gallery through InputDriver and checks which sheet is shown and what the input fields
 * contain. Events take some frames to arrive, so each test alternates between sending input and
 * calling StepUntil on the expected state, which fails after a fixed number of frames. The local
 * Click helper also waits for focus, so that typing starts only when the field can receive it. The
 * display test needs no gallery and calls Desktop.Open directly.
 */
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Gallery;
using Vorn.Gallery.Sheets;
using Vorn.World.Tests;
using static SDL.SDL3;

namespace Vorn.Window.Tests;

/// <summary>Mouse and keyboard input, sent through a real X display.</summary>
[Collection(nameof(GalleryWindow))]
public sealed class WindowInputTests
{
    [Fact]
    public void Clicks_and_arrow_keys_switch_sheets()
    {
        using var gallery = new GalleryWindow("porcelain");
        gallery.Input.Click(600, SheetBrowser.Height - 80);
        gallery.StepUntil(() => gallery.Sheet is ImageSheet);
        gallery.Input.Press("Right");
        gallery.StepUntil(() => gallery.Sheet is MaskSheet);
        // The three presses are queued at once, so the sheets in between are passed without a
        // check.
        gallery.Input.Press("Left", "Left", "Left");
        gallery.StepUntil(() => gallery.Sheet is TextStressSheet);
        Assert.Empty(gallery.Lines);
    }

    [Fact]
    public void Input_field_receives_typed_text()
    {
        using var gallery = new GalleryWindow("letter");
        var letter = (InputFieldSheet)gallery.Sheet;
        Click(gallery, letter.Name);
        gallery.Input.Type("Tao Yuanming!");
        gallery.Input.Press("BackSpace");
        // The name without its exclamation mark: the typed text and the deletion must both have
        // arrived.
        gallery.StepUntil(() => letter.Name.Content == "Tao Yuanming");

        Click(gallery, letter.Password);
        gallery.Input.Type("Wei7");
        gallery.StepUntil(() => letter.Password.Content == "Wei7");

        Click(gallery, letter.Message);
        gallery.Input.Type("To the Peach Blossom Spring:");
        gallery.Input.Press("Return");
        gallery.StepUntil(() => letter.Message.Content.EndsWith('\n'));
        InputDriver.Compose("táo huā");
        gallery.StepUntil(() => gallery.App.Input.Composition != "");
        // Draws the field while a composition is pending, and fails if that logs anything.
        gallery.TakeScreenshot();
        // The composed syllables are held apart from the content until they are committed.
        Assert.Equal("To the Peach Blossom Spring:\n", letter.Message.Content);
        // Clears the composition first, so that only the committed characters follow the line
        // break.
        InputDriver.Compose("");
        InputDriver.Commit("桃花");
        gallery.StepUntil(() => letter.Message.Content.EndsWith("\n桃花", StringComparison.Ordinal));
        Assert.Empty(gallery.Lines);
    }

    [Fact]
    public void Missing_display_is_reported_to_the_user()
    {
        // Points the process at a display that should not exist; the 1 overwrites an existing
        // value.
        SDL_setenv_unsafe("DISPLAY", ":9999", 1);
        var failure = Assert.Throws<StartFailure>(() => Desktop.Open(new DesktopOptions("nowhere", Art.Folder)));
        Assert.Contains("no display", failure.Message);
    }

    static void Click(GalleryWindow gallery, InputField field)
    {
        var position = field.Transform.Position;
        // Converts from the sheet's upward y to the downward y of the click, and aims 300 pixels
        // right of and 30 above the field's position, inside the field.
        gallery.Input.Click((int)position.X + 300, SheetBrowser.Height - (int)position.Y - 30);
        gallery.StepUntil(() => field.Focused);
    }
}
