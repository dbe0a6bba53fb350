/*
 * Checks that SkipContainer's button reports taps only while it is shown, including when it is
 * hidden before its panel has loaded. Both tests drive the container directly and watch the panel
 * through UICompInstanceManager.
 */
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class SkipContainerTests : IDisposable
{
    readonly PanelStage stage = new();
    readonly SkipContainer skip = new();
    int taps;

    public SkipContainerTests() =>
        stage.Install("guide_skip_the_boot", PanelStage.Element("image_1", "skip_img", PanelStage.Image));

    static UICompInstance? Panel => UICompInstanceManager.Instance.GetUsingUIPanel("guide_skip_the_boot");

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_tap_skips_until_the_button_is_hidden()
    {
        skip.ShowSkipButton(_ => taps++);
        // Showing only starts the load, so a tap sent before the panel reaches Normal could miss
        // it.
        stage.Stage.StepUntil(static () => Panel?.Status == UICompInstance.PanelStatus.Normal);
        Tap();
        Assert.Equal(1, taps);
        skip.HideSkipButton();
        Tap();
        Assert.Equal((1, null), (taps, Panel));
    }

    [Fact]
    public void Button_hidden_while_loading_never_appears()
    {
        skip.ShowSkipButton(_ => taps++);
        skip.HideSkipButton();
        stage.Stage.StepUntil(static () => Panel == null);
        Tap();
        // A "+" in the notices would mean that a panel had been shown at some point, even briefly.
        Assert.Equal((0, false), (taps, stage.Notices.Contains('+')));
    }

    void Tap()
    {
        stage.Stage.Step(frames: 2);
        stage.Press(360, 640);
        stage.Release(360, 640);
    }
}
