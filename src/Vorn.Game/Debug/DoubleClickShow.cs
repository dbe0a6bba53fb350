using Vorn.Engine;

namespace Vorn.Core;

/// <summary>An on-screen button that toggles the log viewer when double-clicked.</summary>
public sealed class DoubleClickShow : Component
{
    const float DoubleClickSeconds = 0.5f;

    public bool ButtonClicked { get; private set; }

    /// <summary>The time of the last click, in seconds of game time.</summary>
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
        if (App.Clock.Time - ResetTime > DoubleClickSeconds) ButtonClicked = false;
    }
}
