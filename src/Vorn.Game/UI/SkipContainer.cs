using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The skip button, shown on top of all other UI.</summary>
public sealed class SkipContainer
{
    const string skipID = "guide_skip_the_boot", Button = "skip_img";

    UICompInstance? hudComp;
    BaseDelegate<bool>? onSkipBtnPress;
    bool isShow;

    /// <param name="onPress">Called with true when the player taps the button.</param>
    public void ShowSkipButton(BaseDelegate<bool>? onPress)
    {
        isShow = true;
        onSkipBtnPress = onPress;
        UICompInstanceManager.Instance.RequestRes(skipID, UILoaded, needSelfCanvas: true);
    }

    public void HideSkipButton()
    {
        isShow = false;
        onSkipBtnPress = null;
        UICompInstanceManager.Instance.DestroyUIPanel(hudComp);
        hudComp = null;
    }

    public void Destroy() => HideSkipButton();

    public void UILoaded(string name, UICompInstance panel, int? index)
    {
        // The button was hidden while its panel was loading.
        if (!isShow)
        {
            panel.Recycle();
            return;
        }
        hudComp = panel;
        panel.Show();
        panel.RegistButtonTrigger(Button, Config.guideTriggerLevel, null, OnRelease: OnRelease);
    }

    public void OnRelease(string btnID, Vector2 pos) => onSkipBtnPress?.Invoke(true);
}
