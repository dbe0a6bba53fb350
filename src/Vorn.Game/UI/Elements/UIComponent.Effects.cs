using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// Effects on an element: one standalone effect that follows its position, and "dynamic" effects that are attached to the
/// element and clipped to the panel's area.
/// </summary>
public partial class UIComponent
{
    readonly List<EffectRes> dynEffectList = [];
    EffectRes? effectRes;

    /// <summary>Sorting order just above the panel; null uses the order from the effect table.</summary>
    int? EffectOrder => UiPanel is { PanelOrder: > 0 and var order } ? order + 1 : null;

    public virtual void EffectActive() => ShowEffects(true);

    public virtual void EffectDeactive() => ShowEffects(false);

    /// <summary>Replaces the set of dynamic effects. Listed effects that are already playing continue.</summary>
    public void CreateDynamicUIEffect(int[]? idArray)
    {
        if (idArray == null || UiPanel == null || !GetComponentRectTransform()) return;
        foreach (var effect in dynEffectList.FindAll(effect => !idArray.Contains(effect.ID)))
        {
            EffectManager.Instance.StopEffect(effect);
            dynEffectList.Remove(effect);
        }
        foreach (var id in idArray)
        {
            if (dynEffectList.Find(effect => effect.ID == id) is { } running)
            {
                running.SetArea(UiPanel.PanelArea);
                continue;
            }
            var created = EffectManager.Instance.CreateDynamicUIEffect(Transform, UiPanel.PanelArea, id, EffectOrder);
            if (created != null) dynEffectList.Add(created);
        }
    }

    public void UpdateDynDfffectArea() // sic
    {
        foreach (var effect in dynEffectList) effect.SetArea(UiPanel?.PanelArea);
    }

    /// <summary>Replaces the standalone effect at the element's position.</summary>
    /// <param name="effectId">Below 1 only removes the current effect.</param>
    public void CreateEffect(int effectId)
    {
        if (effectRes?.ID == effectId) return;
        StopSingleEffect();
        if (effectId < 1) return;
        var position = GetPosition(false);
        effectRes = EffectManager.Instance.CreateUIEffect3(effectId, position.X, position.Y, (UiPanel?.PanelOrder ?? 0) + 1);
        effectRes?.SetScale(Transform.LocalScale * UIRoot.ScaleFactorBaseOn720);
    }

    public void SetCompEffectOrder(int order)
    {
        effectRes?.SetUIFXDepth(order);
        foreach (var effect in dynEffectList) effect.SetUIFXDepth(order);
    }

    public void ClearEffect()
    {
        foreach (var effect in dynEffectList) EffectManager.Instance.StopEffect(effect);
        dynEffectList.Clear();
    }

    void StopSingleEffect()
    {
        EffectManager.Instance.StopEffect(effectRes);
        effectRes = null;
    }

    void ShowEffects(bool toShow)
    {
        foreach (var effect in dynEffectList) effect.SetShow(toShow);
        effectRes?.SetShow(toShow);
    }
}
