/*
 * Checks the short-lived lines the game puts on screen: tips, experience lines and item popups.
 * The constructor installs panels with a single text element, and the tests post through the
 * singleton managers. Wait then moves the stage in fixed frames, so results don't depend on real
 * time. Shown reads the outcome from the UI tree instead of asking the managers.
 */
using Vorn.Core;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class NoticeTests : IDisposable
{
    readonly PanelStage panels = new();

    public NoticeTests()
    {
        panels.Install("msgfloattip", PanelStage.Element("text_1", "text", PanelStage.Text));
        panels.Install("attr_show_text", PanelStage.Element("text_1", "text", PanelStage.Text));
        panels.Install("exptext", PanelStage.Element("text_1", "showexptext", PanelStage.Text));
        panels.Install("bagadd", PanelStage.Element("text_1", "name_txt", PanelStage.Text));
    }

    public void Dispose() => panels.Dispose();

    [Theory]
    [InlineData(ENotificationInfo.showfloattip, 690)]
    [InlineData(ENotificationInfo.showAttrtip, 632)]
    public void Tips_stack_up_to_four_with_the_newest_lowest(ENotificationInfo message, int lowest)
    {
        foreach (var text in "abcdef") NotificationManager.Instance.PostMessage(message, $"{text}");

        Wait(1.8);
        // Six tips were posted, so "a" and "b" have made way. Neighbours are 50 apart, which puts
        // the oldest survivor 3 * 50 above the lowest line.
        Assert.Equal([("c", lowest + 150), ("d", lowest + 100), ("e", lowest + 50), ("f", lowest)], Shown());
        Wait(2.2);
        Assert.Empty(Shown());
    }

    [Fact]
    public void Experience_lines_start_a_second_apart_and_a_full_queue_drops_its_oldest()
    {
        HUDManager.Instance.OnEnter();
        for (var i = 1; i <= 14; i++) ScreenTextManager.Instance.Show(EScreenTextType.EExp, $"{i}");

        Wait(2.5);
        // Lines start at about 0, 1 and 2 seconds, so three are up after 2.5. The first is "2"
        // because fourteen lines overfilled the queue and "1" was dropped.
        Assert.Equal("2 3 4", Texts());
        ScreenTextManager.Instance.ClearScreenText();
        Wait(1);
        // Clearing discards the waiting lines only: "5" never starts, while "3" and "4" run out
        // their time.
        Assert.Equal("3 4", Texts());
        Wait(2);
        Assert.Empty(Shown());
    }

    [Fact]
    public void Item_popups_survive_their_panel_loading_and_leave_from_the_top()
    {
        ItemAddManager.Instance.ShowOne(null, "a", "", "");
        Wait(0.9);
        Assert.Equal("a", Texts());

        foreach (var name in "bcdefghij") ItemAddManager.Instance.ShowOne(null, $"{name}", "", "");
        Wait(1.1);
        Assert.Equal("d e f g h i j", Texts());
        // Without the constants, the slide takes a second and the life is one frame.
        panels.Stage.StepUntil(() => Shown().Count == 6);
        Assert.Equal([("e", 640 + (7 * 81)), ("f", 640 + (6 * 81))], Shown()[..2]);
        Wait(1);
        Assert.Empty(Shown());
    }

    [Fact]
    public void Language_change_leaves_no_item_popup_without_its_text()
    {
        MultiLanguageManager.Instance.Init();
        ItemAddManager.Instance.ShowOne(null, "a", "", "");
        Wait(0.9);
        Assert.Equal("a", Texts());
        NotificationManager.Instance.PostMessage(ENotificationInfo.ChangeLanguage, 1);
        // No frame passes after the message, so the popup must be gone as soon as the post
        // returns.
        Assert.Empty(Shown());
    }

    void Wait(double seconds)
    {
        // The division can land just beside a whole number, and rounding prevents an extra frame:
        // 1.8 seconds is exactly 90 steps.
        for (var i = 0; i < Math.Round(seconds / 0.02); i++) panels.Stage.Step(0.02);
    }

    static string Texts() => string.Join(' ', Shown().Select(static line => line.Text));

    /// <summary>The visible lines from top to bottom.</summary>
    static List<(string Text, int Y)> Shown() => [.. UIRoot.Instance.Object.GetAll<TextView>()
        .Where(static view => view.IsActuallyShowing)
        .Select(static view => (Text: view.GetTextContent(), Y: (int)MathF.Round(view.Transform.Position.Y)))
        .OrderByDescending(static line => line.Y)];
}
