using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// Effects on an element: one that follows its place, and others that hang on it and end where the panel's area ends.
/// </summary>
public partial class UIComponent
{
    readonly List<EffectRes> dynEffectList = [];
    EffectRes? effectRes;

    /// <summary>Just above the panel; none leaves it to the table of effects.</summary>
    int? EffectOrder => UiPanel is { PanelOrder: > 0 and var order } ? order + 1 : null;

    public virtual void EffectActive() => ShowEffects(true);

    public virtual void EffectDeactive() => ShowEffects(false);

    /// <summary>Shows these effects and no others of this kind. Those that run already go on.</summary>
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
            var made = EffectManager.Instance.CreateDynamicUIEffect(Transform, UiPanel.PanelArea, id, EffectOrder);
            if (made != null) dynEffectList.Add(made);
        }
    }

    public void UpdateDynDfffectArea() // sic
    {
        foreach (var effect in dynEffectList) effect.SetArea(UiPanel?.PanelArea);
    }

    /// <summary>Shows an effect at the element's place, instead of the one there.</summary>
    /// <param name="effectId">Below 1 for none.</param>
    public void CreateEffect(int effectId)
    {
        if (effectRes?.ID == effectId) return;
        StopSingleEffect();
        if (effectId < 1) return;
        var place = GetPosition(false);
        effectRes = EffectManager.Instance.CreateUIEffect3(effectId, place.X, place.Y, (UiPanel?.PanelOrder ?? 0) + 1);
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
