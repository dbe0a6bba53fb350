using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Touch input; the left mouse button counts as a finger. The wheel scrolls a list, or otherwise zooms.</summary>
public sealed class TouchInput : AbstractInput
{
    /// <summary>Turning the wheel up zooms in; five notches cover the camera's whole range.</summary>
    const float ZoomPerNotch = -2;

    // The immediate GUI is drawn over all panels, so it captures any touch that starts on it.
    readonly HashSet<int> guiFingers = [];

    public override void Init() { }

    public override void CheckClick()
    {
        foreach (var touch in App.Current.Input.Touches)
        {
            if (touch.Phase == TouchPhase.Began && App.Current.Gui.HitTest(touch.Position)) guiFingers.Add(touch.Finger);
            if (touch.IsFinished ? guiFingers.Remove(touch.Finger) : guiFingers.Contains(touch.Finger)) continue;
            switch (touch.Phase)
            {
                case TouchPhase.Began:
                    uiSelection.OnPress(touch.Position, touch.Finger, touch.IsDoubleClick);
                    NotificationManager.Instance.PostMessage(ENotificationInfo.OnFingerPress, touch.Position);
                    break;
                case TouchPhase.Moved or TouchPhase.Stationary:
                    uiSelection.OnMove(touch.Position, touch.Finger);
                    break;
                default:
                    uiSelection.OnRelease(touch.Position, touch.Finger);
                    NotificationManager.Instance.PostMessage(ENotificationInfo.OnFingerRelease, touch.Position);
                    break;
            }
        }
        HandleWheel(App.Current.Input);
    }

    public override void Destroy() { }

    void HandleWheel(Input input)
    {
        if (input.Wheel == 0 || App.Current.Gui.HitTest(input.MousePosition)) return;
        if (!uiSelection.OnWheel(input.MousePosition, input.Wheel))
        {
            PlayerIToAController.Instance.Zoom(input.Wheel * ZoomPerNotch);
        }
    }
}
