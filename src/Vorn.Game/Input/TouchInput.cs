using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The fingers on the screen; the mouse's left button is one of them. Its wheel scrolls lists, and else zooms.</summary>
public sealed class TouchInput : AbstractInput
{
    const float ZoomOfNotch = 0.5f;

    // What the immediate GUI shows lies over all panels, and a finger that came down on it is its own.
    readonly HashSet<int> guiFingers = [];

    public override void Init() { }

    public override void CheckClick()
    {
        foreach (var touch in App.Current.Input.Touches.ToArray())
        {
            if (touch.Phase == TouchPhase.Began && App.Current.Gui.Takes(touch.Place)) guiFingers.Add(touch.Finger);
            if (touch.Over ? guiFingers.Remove(touch.Finger) : guiFingers.Contains(touch.Finger)) continue;
            switch (touch.Phase)
            {
                case TouchPhase.Began:
                    uiSelection.OnPress(touch.Place, touch.Finger);
                    NotificationManager.Instance.PostMessage(ENotificationInfo.OnFingerPress, touch.Place);
                    break;
                case TouchPhase.Moved or TouchPhase.Stationary:
                    uiSelection.OnMove(touch.Place, touch.Finger);
                    break;
                default:
                    uiSelection.OnRelease(touch.Place, touch.Finger);
                    NotificationManager.Instance.PostMessage(ENotificationInfo.OnFingerRelease, touch.Place);
                    break;
            }
        }
        TurnWheel(App.Current.Input);
    }

    public override void Destroy() { }

    void TurnWheel(Input input)
    {
        if (input.Wheel == 0 || App.Current.Gui.Takes(input.MousePlace)) return;
        if (!uiSelection.OnWheel(input.MousePlace, input.Wheel)) PlayerIToAController.Instance.Zoom(input.Wheel * ZoomOfNotch);
    }
}
