using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A button on the screen that opens and closes the log viewer when it is clicked twice in half a second.</summary>
public sealed class DoubleClickShow : Component
{
    const float LongestPause = 0.5f;

    public bool ButtonClicked { get; private set; }

    /// <summary>When it was last clicked, in seconds of game time.</summary>
    public float ResetTime { get; private set; }

    protected override void OnGui()
    {
        if (!App.Gui.Button(new Rect((App.Screen.Width / 2f) - 40, 10, 60, 30), "双击")) return;
        ResetTime = App.Clock.Time;
        if (ButtonClicked) ReporterExpand.ShowOrHide();
        ButtonClicked = !ButtonClicked;
    }

    protected override void OnFixedUpdate()
    {
        if (App.Clock.Time - ResetTime > LongestPause) ButtonClicked = false;
    }
}
