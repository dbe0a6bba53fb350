using Vorn.Core;

namespace Vorn.UI;

/// <summary>The icon bar's fold state, and the button that shows it by its angle and its red dot.</summary>
sealed class FoldSwitch
{
    const float FoldedAngle = -45;

    /// <summary>The constant that holds the ticks for which the bar stays unfolded on a map where it starts folded.</summary>
    const int ShowDurationConstId = 8001;

    UIComponent? elemImgRightSwitch, elemBtnRightSwitch;
    int SwitchBtnRotateLeftFrame, switchHideTime;
    float switchBtnCurRotate;

    /// <summary>True while the bar is unfolded.</summary>
    public bool switchRight { get; private set; }

    public void Attach(UICompInstance panel, int redCount)
    {
        elemImgRightSwitch = panel.GetElement(MainIconManager.IMG_RIGHT_SWITCH);
        elemBtnRightSwitch = panel.GetElement(MainIconManager.BTN_RIGHT_SWITCH);
        // The state is older than the panel.
        Set(switchRight, redCount);
    }

    public void Detach() => elemImgRightSwitch = elemBtnRightSwitch = null;

    /// <param name="redCount">The sum of the icons' red dots. The folded switch shows a dot in their place.</param>
    public void Set(bool isUnfolded, int redCount)
    {
        switchRight = isUnfolded;
        SwitchBtnRotateLeftFrame = MainIconManager.UPDATE_FRAME_COUNT;
        if (!isUnfolded && redCount > 0) elemBtnRightSwitch?.ShowPoint(0);
        else elemBtnRightSwitch?.HidePoint();
    }

    public void RestartCountDown() => switchHideTime = ConstText.Int(ShowDurationConstId) ?? 0;

    /// <summary>Counts one tick. Returns true if the bar has been unfolded for long enough.</summary>
    public bool CountDownToFold() => switchRight && --switchHideTime < 0;

    public void UpdateSwitchRotate()
    {
        if (SwitchBtnRotateLeftFrame == 0) return;
        switchBtnCurRotate += ((switchRight ? 0 : FoldedAngle) - switchBtnCurRotate) / SwitchBtnRotateLeftFrame--;
        elemImgRightSwitch?.SetRotation(null, null, switchBtnCurRotate);
    }
}
