using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Draws the tutorial's pointer: up to three effects over an element, and a text box beside it.</summary>
sealed class GuidePointer
{
    const int FingerEffect = 2084, CircleEffect = 2085, ShrinkEffect = 3010;

    EffectRes? fingerFxGo, circleFxGo, shrinkFxGo;
    GuideTextView? guideTextView;
    // A pointer on the icon bar, whose icon may still be sliding.
    GuideShowInfo? m_tmpGuideShowInfo;

    /// <summary>The pointer's sorting order, just above its panel; null while there is no pointer.</summary>
    public int? Order { get; private set; }

    /// <summary>Returns false if the element doesn't exist. Effects that are not requested are left unchanged.</summary>
    public bool Show(GuideShowInfo? info)
    {
        if (info is not { Panel: { } panel, Element: { } element }) return false;
        var (position, order) = (element.GetPosition(true), panel.PanelOrder + 1);
        if (info.hasFinger) Place(ref fingerFxGo, FingerEffect, position, order);
        if (info.hasCircle) Place(ref circleFxGo, CircleEffect, position, order);
        if (info.hasShrink) Place(ref shrinkFxGo, ShrinkEffect, position, order);
        if (info.textId == 0) guideTextView?.Hide();
        else if (guideTextView == null) guideTextView = new GuideTextView(order, element, info.textId, info.textDir);
        else guideTextView.Show(order, element, info.textId, info.textDir);
        Order = order;
        m_tmpGuideShowInfo = panel.CustomId == GuideLogicManager.MAIN_ICON_PANEL ? info : null;
        return true;
    }

    /// <summary>Moves a pointer on the icon bar to where its icon has come to rest.</summary>
    public void Update()
    {
        if (m_tmpGuideShowInfo == null || !MainIconManager.Instance.IsUpdateLeftFrameZero()) return;
        Show(m_tmpGuideShowInfo);
        m_tmpGuideShowInfo = null;
    }

    public void Clear()
    {
        Stop(ref fingerFxGo);
        Stop(ref circleFxGo);
        Stop(ref shrinkFxGo);
        guideTextView?.Hide();
        Order = null;
        m_tmpGuideShowInfo = null;
    }

    public void DestroyTextBox()
    {
        guideTextView?.Destroy();
        guideTextView = null;
    }

    static void Place(ref EffectRes? effect, int id, Vector3 position, int order)
    {
        effect ??= EffectManager.Instance.CreateUIEffect2(id, sortingOrder: order);
        effect?.SetPosition(position.X, position.Y);
        effect?.SetUIFXDepth(order);
    }

    static void Stop(ref EffectRes? effect)
    {
        if (effect != null) EffectManager.Instance.StopEffect(effect);
        effect = null;
    }
}
