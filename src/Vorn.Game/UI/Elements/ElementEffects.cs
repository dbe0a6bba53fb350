using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The effects on an element: one standalone effect that follows the element's position, and "dynamic" effects that are attached
/// to the element and clipped to the panel's area.
/// </summary>
sealed class ElementEffects
{
    readonly List<EffectRes> dynEffectList = [];
    EffectRes? effectRes;

    static EffectManager Manager => EffectManager.Instance;

    /// <summary>Replaces the standalone effect, unless the effect with this id is already playing.</summary>
    /// <param name="id">Below 1 only stops the current effect.</param>
    public void SetStandalone(int id, Vector2 position, Vector3 scale, int order)
    {
        if (effectRes?.ID == id) return;
        StopStandalone();
        if (id < 1) return;
        effectRes = Manager.CreateUIEffect3(id, position.X, position.Y, order);
        effectRes?.SetScale(scale);
    }

    public void MoveStandalone(Vector3 position) => effectRes?.SetPosition(position);

    /// <summary>Replaces the set of dynamic effects. Listed effects that are already playing continue.</summary>
    /// <param name="order">Null uses the sorting order from the effect table.</param>
    public void SetDynamic(int[] ids, Transform parent, Rect clipArea, int? order)
    {
        foreach (var effect in dynEffectList.FindAll(effect => !ids.Contains(effect.ID)))
        {
            Manager.StopEffect(effect);
            dynEffectList.Remove(effect);
        }
        foreach (var id in ids)
        {
            if (dynEffectList.Find(effect => effect.ID == id) is { } running) running.SetArea(clipArea);
            else if (Manager.CreateDynamicUIEffect(parent, clipArea, id, order) is { } created) dynEffectList.Add(created);
        }
    }

    public void SetClipArea(Rect? area)
    {
        foreach (var effect in dynEffectList) effect.SetArea(area);
    }

    public void SetOrder(int order)
    {
        effectRes?.SetUIFXDepth(order);
        foreach (var effect in dynEffectList) effect.SetUIFXDepth(order);
    }

    public void SetVisible(bool isVisible)
    {
        foreach (var effect in dynEffectList) effect.SetShow(isVisible);
        effectRes?.SetShow(isVisible);
    }

    public void StopDynamic()
    {
        foreach (var effect in dynEffectList) Manager.StopEffect(effect);
        dynEffectList.Clear();
    }

    public void StopAll()
    {
        StopDynamic();
        StopStandalone();
    }

    void StopStandalone()
    {
        Manager.StopEffect(effectRes);
        effectRes = null;
    }
}
