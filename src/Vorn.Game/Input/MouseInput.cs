using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The mouse by itself, with its wheel. It could take the place of <see cref="TouchInput"/>.</summary>
public sealed class MouseInput : AbstractInput
{
    const float ZoomOfNotch = 0.5f;

    /// <summary>Its left button counts as this finger.</summary>
    const int Finger = 0;

    public override void Init() { }

    public override void CheckClick()
    {
        var input = App.Current.Input;
        if (input.MouseUp)
        {
            uiSelection.OnRelease(input.MousePlace, Finger);
            NotificationManager.Instance.PostMessage(ENotificationInfo.OnFingerRelease, input.MousePlace);
        }
        if (input.MouseHeld) uiSelection.OnMove(input.MousePlace, Finger);
        if (input.MouseDown)
        {
            uiSelection.OnPress(input.MousePlace, Finger);
            NotificationManager.Instance.PostMessage(ENotificationInfo.OnFingerPress, input.MousePlace);
        }
        if (input.Wheel != 0) PlayerIToAController.Instance.Zoom(input.Wheel * ZoomOfNotch);
    }

    public override void Destroy() { }
}
