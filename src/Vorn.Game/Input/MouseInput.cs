/*
 * Polls the mouse and passes its state on as one finger's release, move and press events.
 * CheckClick relies on the dispatcher that Update stores just before calling it, so it must be
 * reached through Update.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Mouse-only input, including the wheel. An alternative to <see cref="TouchInput"/>.</summary>
public sealed class MouseInput : AbstractInput
{
    const float ZoomPerNotch = 0.5f;

    /// <summary>The finger id reported for the left button.</summary>
    const int Finger = 0;

    public override void Init() { }

    public override void CheckClick()
    {
        var input = App.Current.Input;
        // Release is handled before press, so when both fall in one poll, the old touch ends
        // before the new one begins under the same finger id.
        if (input.MouseUp)
        {
            uiSelection.OnRelease(input.MousePosition, Finger);
            NotificationManager.Instance.PostMessage(ENotificationInfo.OnFingerRelease, input.MousePosition);
        }
        if (input.MouseHeld) uiSelection.OnMove(input.MousePosition, Finger);
        if (input.MouseDown)
        {
            uiSelection.OnPress(input.MousePosition, Finger);
            NotificationManager.Instance.PostMessage(ENotificationInfo.OnFingerPress, input.MousePosition);
        }
        // Goes straight to the player controller, not through the dispatcher. The sign is kept: a
        // wheel value of -2 gives a zoom of -1.
        if (input.Wheel != 0) PlayerIToAController.Instance.Zoom(input.Wheel * ZoomPerNotch);
    }

    public override void Destroy() { }
}
