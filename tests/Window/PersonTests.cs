/*
 * Sends clicks and keys to the gallery in a Visit and waits for the sheets and input fields to
 * respond. Input arrives some frames after it is sent, so each action is followed by StepUntil on
 * the state it should cause, before the next step relies on it. Text composition is pushed into
 * SDL's event queue by Compose. The last test opens no gallery and checks the error for a missing
 * display.
 */
using System.Runtime.InteropServices;
using SDL;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Gallery;
using Vorn.Gallery.Sheets;
using Vorn.World.Tests;
using static SDL.SDL3;

namespace Vorn.Window.Tests;

/// <summary>What a person does with mouse and keyboard, by way of the display.</summary>
[Collection(nameof(Visit))]
public sealed class PersonTests
{
    [Fact]
    public void Clicks_and_arrow_keys_lead_from_sheet_to_sheet()
    {
        using var visit = new Visit("porcelain");
        visit.Person.Click(600, Hall.Height - 80);
        visit.StepUntil(() => visit.Sheet is Patterns);
        visit.Person.Press("Right");
        visit.StepUntil(() => visit.Sheet is Gate);
        // Sent together without waiting in between; only the sheet reached after all three is
        // checked.
        visit.Person.Press("Left", "Left", "Left");
        visit.StepUntil(() => visit.Sheet is Abacus);
        Assert.Empty(visit.Lines);
    }

    [Fact]
    public void A_field_takes_what_is_typed()
    {
        using var visit = new Visit("letter");
        var letter = (Letter)visit.Sheet;
        Click(visit, letter.Name);
        visit.Person.Type("Tao Yuanming!");
        // Removes the exclamation mark, which proves that editing keys work as well as text.
        visit.Person.Press("BackSpace");
        visit.StepUntil(() => letter.Name.Content == "Tao Yuanming");

        Click(visit, letter.Password);
        visit.Person.Type("Wei7");
        visit.StepUntil(() => letter.Password.Content == "Wei7");

        Click(visit, letter.Message);
        visit.Person.Type("To the Peach Blossom Spring:");
        visit.Person.Press("Return");
        visit.StepUntil(() => letter.Message.Content.EndsWith('\n'));
        Compose("táo huā");
        visit.StepUntil(() => visit.App.Input.Composed != "");
        visit.Take();
        // Text still being composed shows in Input.Composed but must not enter the field's
        // content.
        Assert.Equal("To the Peach Blossom Spring:\n", letter.Message.Content);
        // An empty composition ends the pending one before the final characters are committed.
        Compose("");
        Person.Commit("桃花");
        visit.StepUntil(() => letter.Message.Content.EndsWith("\n桃花", StringComparison.Ordinal));
        Assert.Empty(visit.Lines);
    }

    [Fact]
    public void Without_a_display_a_person_is_told_so()
    {
        // The final 1 lets the value replace a DISPLAY that is already set.
        SDL_setenv_unsafe("DISPLAY", ":9999", 1);
        var failure = Assert.Throws<StartFailure>(() => Desktop.Open(new DesktopOptions("nowhere", Art.Folder)));
        Assert.Contains("no display", failure.Message);
    }

    static void Click(Visit visit, InputField field)
    {
        var place = field.Transform.Position;
        // Clicks count y from the top and the sheet from the bottom. A field at y = 500 is clicked
        // at Hall.Height - 530, which is 30 pixels above its position.
        visit.Person.Click((int)place.X + 300, Hall.Height - (int)place.Y - 30);
        visit.StepUntil(() => field.Focused);
    }

    /// <summary>As an input method does while a person still chooses among the characters.</summary>
    static unsafe void Compose(string text)
    {
        var editing = new SDL_TextEditingEvent { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = Keep(text) };
        var e = new SDL_Event { edit = editing };
        // The event is only queued here; the app sees it in a later step, so callers must keep
        // stepping.
        Assert.True(SDL_PushEvent(&e));
    }

    // SDL reads it later; the few bytes are never given back.
    static unsafe byte* Keep(string text) => (byte*)Marshal.StringToCoTaskMemUTF8(text);
}
